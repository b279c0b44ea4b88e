#pragma once

#include <stdexcept>
#include <type_traits>
#include <typeinfo>

#include "engine/Object.h"

// Thrown when an object is used that has ended, or that was never there.
class MissingReference : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

[[noreturn]] void ThrowMissing(const std::type_info& type);

class AnyRef {
 public:
  AnyRef() = default;
  explicit AnyRef(const Object& object) : slot_(object.slot_), life_(slot_ ? slot_->life : 0) {}

  Object* GetObject() const { return slot_ && slot_->life == life_ ? slot_->object : nullptr; }
  explicit operator bool() const { return GetObject(); }

  // While a tree is copied: a reference into that tree points into the copy, any other stays.
  void CopyTo(AnyRef& to) const;
  static void LinkCopy(const Object& from, const Object& copy) { from.slot_->link = copy.slot_; }
  static void UnlinkCopy(const Object& from) { from.slot_->link = nullptr; }

 protected:
  LifeSlot* slot_ = nullptr;
  uint32_t life_ = 0;
};

// Refers to an object without keeping it alive. It may be asked at any time, also after a restart;
// from the moment the object is destroyed it reads as missing, and using it throws.
template <class T>
class Ref : public AnyRef {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) {
    if (object) AnyRef::operator=(AnyRef(AsObject(*object)));
  }
  Ref(T& object) : AnyRef(AsObject(object)) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& other) : AnyRef(other) {}

  T* Get() const {
    if constexpr (std::is_base_of_v<Object, T>) {
      return static_cast<T*>(GetObject());
    } else {
      return dynamic_cast<T*>(GetObject());  // T is an interface
    }
  }

  T* operator->() const {
    if (T* object = Get()) return object;
    ThrowMissing(typeid(T));
  }
  T& operator*() const { return *operator->(); }

  friend bool operator==(const Ref& a, const Ref& b) { return a.GetObject() == b.GetObject(); }

 private:
  static const Object& AsObject(const T& object) {
    if constexpr (std::is_base_of_v<Object, T>) {
      return object;
    } else {
      return dynamic_cast<const Object&>(object);
    }
  }
};
