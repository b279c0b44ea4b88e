#pragma once

#include <cstdint>
#include <string>

struct Type;

// Where a reference looks whether its object still lives. Slots are used again but never given back
// to the system: a reference may be asked at any time, also when its App or its thread has ended.
struct LifeSlot {
  class Object* object = nullptr;
  uint32_t life = 1;         // goes up whenever an object ends
  LifeSlot* link = nullptr;  // the next free slot; while the object is copied, that of its copy
};

// What references can point to: scene objects, their components, and assets.
class Object {
 public:
  Object() { BeginLife(); }
  virtual ~Object() { EndLife(); }
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  static const Type type;
  virtual const Type& GetType() const { return type; }
  virtual std::string Name() const;  // for people: logs and errors

  bool Alive() const { return slot_; }

 protected:
  void BeginLife();
  void EndLife();  // from here on every reference reads as missing

  // A new life for the same object. Until DropFormerLife, references that are copied onto
  // themselves move along; after it, all others read as missing.
  void MoveLife();
  void DropFormerLife();

 private:
  friend class AnyRef;
  friend class SceneObject;
  LifeSlot* slot_ = nullptr;
};
