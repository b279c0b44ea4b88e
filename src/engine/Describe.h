#pragma once

#include <concepts>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Math.h"
#include "engine/Ref.h"

// What content may set and call, by name. A type describes itself once:
//
//   class SleepyFrog : public Component {   // in the header
//     COMPONENT(SleepyFrog, Component)
//
//   DESCRIBE(SleepyFrog, cardsToWake, speech, OnCardTaken)   // in the .cpp
//
// and that one list serves content files, clip events, bindings, copying and writing. Plain structs
// that content fills have RECORD(Name) in their body, enumerations NAMES(Type, values…) below them.

class Event;
class Reader;  // one value of a content file
class Writer;

// How values of one C++ type are read, written and copied.
struct ValueKind {
  void (*read)(Reader&, void* to);
  void (*write)(Writer&, const void* from);
  void (*copy)(const void* from, void* to);
  bool (*isUnset)(const void* value);  // it is a reference, to nothing
};

// What an operation is called with: the event that calls it, or a constant from content.
struct Call {
  Event* event = nullptr;
  std::string_view constant;
};

// A field (kind, at) or an operation (call).
struct Entry {
  std::string_view name;
  const ValueKind* kind = nullptr;
  void* (*at)(void* self) = nullptr;
  void (*call)(void* self, const Call& call) = nullptr;
  const Type* event = nullptr;  // the event that the operation wants to be handed, if any
  bool (*accepts)(std::string_view constant) = nullptr;  // it wants a constant of this form
};

struct Type {
  using Make = Object* (*)();
  using Load = Object* (*)(const std::string& name);

  Type(std::string_view name, const Type* base, std::span<const Entry> entries, Make make = nullptr,
      std::string_view folder = {}, Load load = nullptr);

  bool Is(const Type& other) const;
  const Entry* Find(std::string_view entry) const;  // also of its bases
  static const Type* ByName(std::string_view name);
  static std::span<const Type* const> All();

  // The references that are needed and that content has not set, by name.
  std::vector<std::string_view> FindUnset(void* object) const;

  std::string_view name;
  const Type* base;
  std::span<const Entry> entries;
  Make make;                // none for an abstract type
  std::string_view folder;  // of assets: where content keeps them
  Load load;                // of assets that are made from something else than a content file
};

struct Optional {
  Optional(const Type& type, std::string_view references);  // see OPTIONAL below
};

// ---- Values. A type of its own joins with overloads of Read, Write and, if need be, Copy.

[[noreturn]] void Fail(const Reader&, const std::string& what);  // names file, object and field
std::string ReadText(Reader&);
bool IsText(const Reader&);
bool IsList(const Reader&);
size_t ListSize(Reader&);
void ReadItem(Reader&, size_t index, void* to, void (*read)(Reader&, void* to));
std::vector<std::string> Keys(Reader&);
void ReadMember(Reader&, const std::string& key, void* to, void (*read)(Reader&, void* to));
void ReadFields(Reader&, void* to, const Type& type);
void ReadReference(Reader&, AnyRef& to, const Type& wanted);
std::unique_ptr<Object> ReadOwned(Reader&, const Type& wanted);  // { "TypeName": { fields } }

void WriteItem(Writer&, const void* from, void (*write)(Writer&, const void* from));  // to a list
void WriteMember(
    Writer&, const std::string& key, const void* from, void (*write)(Writer&, const void* from));
void StartList(Writer&);
void StartObject(Writer&);  // for one that may stay empty
void WriteFields(Writer&, const void* from, const Type& type);
void WriteReference(Writer&, const AnyRef& from);
void WriteOwned(Writer&, const Object* from);
std::unique_ptr<Object> CopyOwned(const Object* from);

void Read(Reader&, bool&);
void Read(Reader&, int&);
void Read(Reader&, int64_t&);
void Read(Reader&, float&);
void Read(Reader&, double&);
void Read(Reader&, std::string&);
void Read(Reader&, Vec2&);  // [x, y]
void Read(Reader&, Vec3&);  // [x, y, z], or [x, y]
void Read(Reader&, Vec4&);
void Read(Reader&, Color&);  // "#3E2A45" or "#3E2A4580"
void Read(Reader&, Rect&);   // [x, y, width, height]
void Write(Writer&, bool);
void Write(Writer&, int);
void Write(Writer&, int64_t);
void Write(Writer&, float);
void Write(Writer&, double);
void Write(Writer&, const std::string&);
void Write(Writer&, Vec2);
void Write(Writer&, Vec3);
void Write(Writer&, Vec4);
void Write(Writer&, Color);
void Write(Writer&, Rect);

template <class T>
concept NamedEnum = std::is_enum_v<T> && requires(T value) {
  EnumNames(value);
};
template <class T>
concept IsRecord = requires {
  typename T::IsRecord;
};

int ReadEnum(Reader&, std::string_view names);                // a name of the list, or its number
int FindName(std::string_view name, std::string_view names);  // its number, or -1
std::string NameAt(int number, std::string_view names);
void WriteEnum(Writer&, int value, std::string_view names);

template <NamedEnum T>
std::string NameOf(T value) {
  return NameAt(static_cast<int>(value), EnumNames(value));
}

template <class T>
requires std::is_enum_v<T>
void Read(Reader& reader, T& value) {
  if constexpr (NamedEnum<T>) {
    value = static_cast<T>(ReadEnum(reader, EnumNames(value)));
  } else {
    int number = 0;
    Read(reader, number);
    value = static_cast<T>(number);
  }
}
template <class T>
requires std::is_enum_v<T>
void Write(Writer& writer, T value) {
  if constexpr (NamedEnum<T>) {
    WriteEnum(writer, static_cast<int>(value), EnumNames(value));
  } else {
    Write(writer, static_cast<int>(value));
  }
}

template <IsRecord T>
void Read(Reader& reader, T& record) {
  ReadFields(reader, &record, T::type);
}
template <IsRecord T>
void Write(Writer& writer, const T& record) {
  WriteFields(writer, &record, T::type);
}

template <class T>
void Read(Reader& reader, Ref<T>& reference) {
  ReadReference(reader, reference, T::type);
}
template <class T>
void Write(Writer& writer, const Ref<T>& reference) {
  WriteReference(writer, reference);
}

template <std::derived_from<Object> T>
void Read(Reader& reader, std::unique_ptr<T>& object) {
  object.reset(static_cast<T*>(ReadOwned(reader, T::type).release()));
}
template <std::derived_from<Object> T>
void Write(Writer& writer, const std::unique_ptr<T>& object) {
  WriteOwned(writer, object.get());
}

template <class T>
void Read(Reader& reader, std::vector<T>& list) {
  list.clear();
  if (!IsList(reader)) return Read(reader, list.emplace_back());  // one alone needs no brackets
  list.resize(ListSize(reader));
  for (size_t i = 0; i < list.size(); ++i) {
    ReadItem(reader, i, &list[i], [](Reader& item, void* to) { Read(item, *static_cast<T*>(to)); });
  }
}
template <class T>
void Write(Writer& writer, const std::vector<T>& list) {
  StartList(writer);
  for (const T& item : list) {
    WriteItem(writer, &item,
        [](Writer& to, const void* from) { Write(to, *static_cast<const T*>(from)); });
  }
}

// What content may leave open.
template <class T>
void Read(Reader& reader, std::optional<T>& value) {
  Read(reader, value.emplace());
}
template <class T>
void Write(Writer& writer, const std::optional<T>& value) {
  if (value) Write(writer, *value);
}

template <class T, class Less>
void Read(Reader& reader, std::map<std::string, T, Less>& map) {
  map.clear();
  for (const std::string& key : Keys(reader)) {
    ReadMember(
        reader, key, &map[key], [](Reader& item, void* to) { Read(item, *static_cast<T*>(to)); });
  }
}
template <class T, class Less>
void Write(Writer& writer, const std::map<std::string, T, Less>& map) {
  StartObject(writer);
  for (const auto& [key, value] : map) {
    WriteMember(writer, key, &value,
        [](Writer& to, const void* from) { Write(to, *static_cast<const T*>(from)); });
  }
}

template <class T>
void Copy(const T& from, T& to) {
  to = from;
}
template <IsRecord T>
void Copy(const T& from, T& to);
template <class T>
void Copy(const Ref<T>& from, Ref<T>& to) {
  from.CopyTo(to);
}
template <std::derived_from<Object> T>
void Copy(const std::unique_ptr<T>& from, std::unique_ptr<T>& to) {
  to.reset(static_cast<T*>(CopyOwned(from.get()).release()));
}
template <class T>
void Copy(const std::optional<T>& from, std::optional<T>& to) {
  if (!from) return to.reset();
  T copy;  // `from` and `to` may be the same
  Copy(*from, copy);
  to = std::move(copy);
}
template <class T>
void Copy(const std::vector<T>& from, std::vector<T>& to) {
  to.resize(from.size());
  for (size_t i = 0; i < from.size(); ++i) Copy(from[i], to[i]);
}
template <class T, class Less>
void Copy(const std::map<std::string, T, Less>& from, std::map<std::string, T, Less>& to) {
  std::map<std::string, T, Less> copy;  // `from` and `to` may be the same
  for (const auto& [key, value] : from) Copy(value, copy[key]);
  to = std::move(copy);
}

void CopyFields(const void* from, void* to, const Type& type);
template <IsRecord T>
void Copy(const T& from, T& to) {
  CopyFields(&from, &to, T::type);
}

// ---- What the macros at the end are made of

namespace describe {

template <class T>
inline constexpr ValueKind kindOf{
    [](Reader& reader, void* to) { Read(reader, *static_cast<T*>(to)); },
    [](Writer& writer, const void* from) { Write(writer, *static_cast<const T*>(from)); },
    [](const void* from, void* to) { Copy(*static_cast<const T*>(from), *static_cast<T*>(to)); },
    [](const void* value) {
      if constexpr (std::derived_from<T, AnyRef>) return !*static_cast<const T*>(value);
      return false;
    }};

template <class Self>
Self& SelfOf(void* self) {
  if constexpr (std::derived_from<Self, Object>) {
    return static_cast<Self&>(*static_cast<Object*>(self));
  } else {
    return *static_cast<Self*>(self);
  }
}

// Constants of content, as an operation receives them: "Sound.Play(card_flip)".
bool Parse(std::string_view constant, int& value);
bool Parse(std::string_view constant, float& value);
bool Parse(std::string_view constant, bool& value);
bool Parse(std::string_view constant, std::string& value);
bool Parse(std::string_view constant, std::string_view& value);

template <auto member>
struct MemberOf;

template <class Owner, class T, T Owner::*member>
requires(!std::is_function_v<T>) struct MemberOf<member> {
  template <class Self>
  static constexpr Entry Describe(std::string_view name) {
    return {.name = name, .kind = &kindOf<T>, .at = [](void* self) -> void* {
              return &(SelfOf<Self>(self).*member);
            }};
  }
};

template <class Owner, void (Owner::*member)()>
struct MemberOf<member> {
  template <class Self>
  static constexpr Entry Describe(std::string_view name) {
    return {.name = name, .call = [](void* self, const Call&) { (SelfOf<Self>(self).*member)(); }};
  }
};

template <class Owner, std::derived_from<Event> E, void (Owner::*member)(E&)>
struct MemberOf<member> {
  template <class Self>
  static constexpr Entry Describe(std::string_view name) {
    return {.name = name,
        .call =
            [](void* self, const Call& call) {
              (SelfOf<Self>(self).*member)(static_cast<E&>(*call.event));
            },
        .event = &E::type};
  }
};

template <class Owner, class Argument, void (Owner::*member)(Argument)>
requires requires(std::decay_t<Argument>& value) { Parse(std::string_view(), value); }
struct MemberOf<member> {
  template <class Self>
  static constexpr Entry Describe(std::string_view name) {
    return {.name = name,
        .call =
            [](void* self, const Call& call) {
              std::decay_t<Argument> value{};
              Parse(call.constant, value);
              (SelfOf<Self>(self).*member)(value);
            },
        .accepts =
            [](std::string_view constant) {
              std::decay_t<Argument> value{};
              return Parse(constant, value);
            }};
  }
};

template <class T>
constexpr Type::Make MakerOf() {
  if constexpr (std::is_abstract_v<T> || !std::derived_from<T, Object>) {
    return nullptr;
  } else {
    return []() -> Object* { return new T; };
  }
}
template <class T>
constexpr std::string_view FolderOf() {
  if constexpr (requires { T::folder; }) return T::folder;
  return {};
}
template <class T>
constexpr Type::Load LoaderOf() {
  if constexpr (requires(const std::string& name) { T::Load(name); }) {
    return [](const std::string& name) -> Object* { return T::Load(name).release(); };
  } else {
    return nullptr;
  }
}

struct NoBase {
  static constexpr const Type* type = nullptr;
};

}  // namespace describe

#define DESCRIBE_PARENS ()
#define DESCRIBE_EXPAND(...) \
  DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(DESCRIBE_EXPAND4(__VA_ARGS__))))
#define DESCRIBE_EXPAND4(...) \
  DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(DESCRIBE_EXPAND3(__VA_ARGS__))))
#define DESCRIBE_EXPAND3(...) \
  DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(DESCRIBE_EXPAND2(__VA_ARGS__))))
#define DESCRIBE_EXPAND2(...) \
  DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(DESCRIBE_EXPAND1(__VA_ARGS__))))
#define DESCRIBE_EXPAND1(...) __VA_ARGS__
#define DESCRIBE_EACH(member, ...)                                     \
  describe::MemberOf<&Self::member>::template Describe<Self>(#member), \
      __VA_OPT__(DESCRIBE_AGAIN DESCRIBE_PARENS(__VA_ARGS__))
#define DESCRIBE_AGAIN() DESCRIBE_EACH
#define DESCRIBE_ENTRIES(...) __VA_OPT__(DESCRIBE_EXPAND(DESCRIBE_EACH(__VA_ARGS__)))

// In the body of a component or an asset. What follows it is private.
#define COMPONENT(Name, ...)                            \
 public:                                                \
  using Self = Name;                                    \
  using Super = __VA_ARGS__;                            \
  static const Type type;                               \
  const Type& GetType() const override { return type; } \
                                                        \
 private:

// In the body of a plain struct.
#define RECORD(Name)     \
  using Self = Name;     \
  using IsRecord = void; \
  static const Type type;

// In the .cpp of a component or an asset.
#define DESCRIBE(Name, ...)                                                                        \
  const Type Name::type = [] {                                                                     \
    static constexpr Entry entries[] = {DESCRIBE_ENTRIES(__VA_ARGS__) Entry{}};                    \
    return Type(#Name, &Super::type, {entries, std::size(entries) - 1}, describe::MakerOf<Name>(), \
        describe::FolderOf<Name>(), describe::LoaderOf<Name>());                                   \
  }();

// In the .cpp of a plain struct.
#define DESCRIBE_RECORD(Name, ...)                                              \
  const Type Name::type = [] {                                                  \
    static constexpr Entry entries[] = {DESCRIBE_ENTRIES(__VA_ARGS__) Entry{}}; \
    return Type(#Name, nullptr, {entries, std::size(entries) - 1});             \
  }();

// Below the DESCRIBE line of a type, the references that content may leave unset. It has to set all
// others: check-content says so.
#define OPTIONAL(Name, ...) static const Optional optionalOf##Name(Name::type, #__VA_ARGS__);

// Below an enumeration whose values count up from 0: content names them.
#define NAMES(Enum, ...) \
  constexpr std::string_view EnumNames(Enum) { return #__VA_ARGS__; }
