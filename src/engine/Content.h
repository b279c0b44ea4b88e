#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"

// What content makes once an App, when first asked for: it has identity, and is referred to, never
// copied. A field written at run time is seen by everybody who refers to it.
class Asset : public Object {
 public:
  static const Type type;
  using Self = Asset;
  static constexpr std::string_view folder = "assets";
  const Type& GetType() const override { return type; }
  std::string Name() const override { return name; }

  virtual void OnLoad() {}          // its fields are set
  virtual void Validate() const {}  // throws a sentence when content has left it unfit

  std::string name;  // without its folder: "events/LevelWon"
};

// A tree that never wakes; what plays are copies of it.
class Template : public Asset {
  COMPONENT(Template, Asset)

 public:
  static constexpr std::string_view folder = "templates";

  SceneObject& Instantiate(SceneObject* parent = nullptr) const {
    return tree->Instantiate(parent);
  }

  std::unique_ptr<SceneObject> tree;
};

// A template that is loaded beside others, not copied.
class SceneTemplate : public Template {
  COMPONENT(SceneTemplate, Template)

 public:
  static constexpr std::string_view folder = "scenes";
};

// What happened, handed to the operations that it calls. Subclasses carry more.
class Event : public Asset {
  COMPONENT(Event, Asset)
};

// An operation that content names: "../Pond:SleepyFrog.OnCardTaken", or with a constant
// "AnimationUtils.PlaySound(game_miss)". The part before the colon is a path from the object that
// holds the binding; without it, the operation is on that object itself.
class Binding {
 public:
  void operator()(Event* event = nullptr) const;  // does nothing once its target has gone
  bool Accepts(const Type& event) const;          // whether it can be called with such an event
  explicit operator bool() const { return operation_; }
  const std::string& Text() const { return text_; }

 private:
  friend class Reader;
  friend void Copy(const Binding& from, Binding& to);

  Ref<Component> target_;
  const Entry* operation_ = nullptr;
  std::string constant_;
  std::string text_;
};
void Read(Reader&, Binding&);
void Write(Writer&, const Binding&);
void Copy(const Binding& from, Binding& to);

// Finds assets by type and name. Files are JSON with comments; docs/engine.md shows their form.
class Content {
 public:
  Content();
  ~Content();

  template <class T>
  T& Get(std::string_view name) {  // throws a sentence when there is none, or it is unfit
    return static_cast<T&>(Get(name, T::type));
  }
  template <class T>
  bool Has(std::string_view name) {
    return Has(name, T::type);
  }
  Asset& Get(std::string_view name, const Type& wanted);
  bool Has(std::string_view name, const Type& wanted);
  std::vector<Ref<Asset>> Loaded() const;  // all that were asked for so far

  // Texts from memory instead of files, by folder and name: Add("templates/Card", "{ … }").
  void Add(const std::string& path, std::string text);

  // Reads everything there is and returns what is wrong, an entry each.
  std::vector<std::string> Check();

 private:
  struct Texts;

  void Fill(Asset& asset, const std::string& path);

  std::unique_ptr<Texts> texts_;
  std::map<std::string, std::unique_ptr<Asset>, std::less<>> assets_;  // by folder and name
  std::vector<std::string>* unset_ = nullptr;                          // during Check
};

// A described value as text of a content file, and back. Reading throws a sentence that names
// `where` and the field.
template <class T>
std::string ToJson(const T& value, int indent = -1);
template <class T>
void FromJson(std::string_view text, const std::string& where, T& value);

std::string WriteJson(const void* value, void (*write)(Writer&, const void*), int indent);
void ReadJson(
    std::string_view text, const std::string& where, void* value, void (*read)(Reader&, void*));

template <class T>
std::string ToJson(const T& value, int indent) {
  return WriteJson(
      &value, [](Writer& writer, const void* from) { Write(writer, *static_cast<const T*>(from)); },
      indent);
}
template <class T>
void FromJson(std::string_view text, const std::string& where, T& value) {
  ReadJson(
      text, where, &value, [](Reader& reader, void* to) { Read(reader, *static_cast<T*>(to)); });
}
