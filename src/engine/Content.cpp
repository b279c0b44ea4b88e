/*
 * Turns JSON texts into assets and trees of scene objects, and values back into JSON. Content::Get
 * finds or makes an asset, and Fill reads it: Texts puts templates within templates together into
 * one JSON, BuildTree makes the objects, and ReadFields fills their components through the entries
 * of each type. References to objects and bindings are collected as late calls, which run when the
 * whole tree exists. A Reader takes the current value, its place for messages and the shared lists
 * down through these steps.
 */
#include "engine/Content.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/App.h"
#include "engine/ForeignJson.h"
#include "engine/Log.h"

using Json = nlohmann::ordered_json;  // components keep the order in which they are written

const Type Asset::type("Asset", &Object::type, {}, nullptr, Asset::folder);
DESCRIBE(Template)
DESCRIBE(SceneTemplate)
DESCRIBE(Event)

// One value of a file, and whose it is.
class Reader {
 public:
  // A reference or binding waits until all objects of its tree are there.
  using Late = std::function<void()>;

  [[noreturn]] void Fail(const std::string& what) const {
    throw std::runtime_error(where + ": " + what);
  }

  // A text where a number belongs gives "Cannot convert string to a number" for foreign JSON, and
  // "needs a number, not" with the value itself for our own.
  [[noreturn]] void Refuse(const std::string& wanted) const {
    if (isForeign) Fail("Cannot convert " + std::string(json->type_name()) + " to " + wanted);
    Fail("needs " + wanted + ", not " + json->dump());
  }

  // The copy shares `late` and `unset` with its parent, so notes from any depth end up in the same
  // lists. Its place grows along the way, as by ".speeds" and then "[2]". It only points to the
  // value, so the JSON must outlive it.
  Reader Part(const Json& value, const std::string& name) const {
    Reader part = *this;
    part.json = &value;
    part.where += name;
    return part;
  }

  // Errors of the JSON library don't say where the value stands. They are caught here and replaced
  // by a message with the place and the wanted form.
  template <class T>
  void Get(T& value, const char* wanted) const {
    try {
      if (isForeign) {
        InOurForm<T>(*json).get_to(value);
      } else {
        json->get_to(value);
      }
    } catch (const Json::exception&) {
      Refuse(wanted);
    }
  }

  void ReadBinding(Binding& binding) const;

  template <class T>
  static Json InOurForm(const Json& value);  // of foreign JSON

  const Json* json = nullptr;
  std::string where;
  bool isForeign = false;         // see ForeignJson.h
  SceneObject* object = nullptr;  // the one whose component is read; none in an asset
  // Set only while the tree of a template is read. What uses it checks `object` first, or allows
  // for null as ReadFields does.
  std::vector<Late>* late = nullptr;
  std::vector<std::string>* unset = nullptr;  // notes needed references, while content is checked
};

// Holds one value. Each part gets a Writer of its own, whose JSON then moves into the parent's.
// One that nothing is written to stays null, and WriteReference and WriteOwned rely on that for
// "none".
class Writer {
 public:
  Json json;
};

// ---- Foreign JSON

template <class T>
Json Reader::InOurForm(const Json& value) {
  // A foreign text may come as another kind: null becomes "", true becomes "True", and 12 becomes
  // "12".
  if constexpr (std::is_same_v<T, std::string>) {
    if (value.is_null()) return "";
    if (value.is_boolean()) return value.get<bool>() ? "True" : "False";
    if (!value.is_string()) return value.dump();
  } else if constexpr (std::is_same_v<T, float>) {
    // The library would read true as 1 into a float. It refuses null, so the reader reports a
    // wrong kind instead.
    if (value.is_boolean()) return nullptr;
    float number = 0;
    // A text that isn't a number falls through unchanged and is then refused as a text.
    if (value.is_string() && describe::Parse(value.get<std::string>(), number)) return number;
  }
  return value;
}

// Any number without a fraction, or a text of one.
static std::optional<int64_t> ForeignWhole(const Json& value) {
  // 7.0, "7" and "1e3" give 7, 7 and 1000, while 7.5 gives nothing. Numbers written as whole ones
  // give nothing here either: the caller reads those in the usual way.
  double number = 0;
  if (value.is_number_float()) {
    number = value.get<double>();
  } else if (value.is_string()) {
    const std::string text = value.get<std::string>();
    const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number must reach to the end of the text, so "12px" is none.
    if (problem != std::errc() || end != text.data() + text.size()) return {};
  } else {
    return {};
  }
  constexpr double most = 1LL << 53;  // what a double holds without a gap
  // The comparison is negated so that NaN, which fails any comparison, is refused as well.
  if (!(std::abs(number) <= most) || number != std::trunc(number)) return {};
  return static_cast<int64_t>(number);
}

// Static objects in different source files are made in no fixed order. As a local static, the map
// exists as soon as the first of them registers.
static std::map<const Type*, std::string_view>& RequiredFields() {
  static std::map<const Type*, std::string_view> fields;  // complete before main begins
  return fields;
}

// Only a view of the names is stored, so their text must live as long as the program; a literal
// does.
Required::Required(const Type& record, std::string_view fields) {
  RequiredFields()[&record] = fields;
}

std::string_view Required::FieldsOf(const Type& record) {
  const auto found = RequiredFields().find(&record);
  return found == RequiredFields().end() ? std::string_view() : found->second;
}

// Goes through the fields of the type, not the keys of the JSON, so unknown keys are passed over.
// A missing field keeps the value it has, unless it is listed as required by the part of the type
// that declares it.
static void ReadForeignFields(Reader& reader, void* to, const Type& type) {
  const std::vector<std::string> keys = Keys(reader);
  for (const Type* part = &type; part; part = part->base) {
    for (const Entry& field : part->entries) {
      const std::string name(field.name);
      if (field.kind && std::ranges::count(keys, name)) {
        ReadMember(reader, name, field.at(to), field.kind->read);
      } else if (FindName(name, Required::FieldsOf(*part)) >= 0) {
        throw MissingField(
            "Class " + std::string(type.name) + " required field " + name + " cannot be defined.");
      }
    }
  }
}

// ---- Values

void Fail(const Reader& reader, const std::string& what) { reader.Fail(what); }

std::string ReadText(Reader& reader) {
  std::string text;
  reader.Get(text, "a text");
  return text;
}

bool IsText(const Reader& reader) { return reader.json->is_string(); }
// Any foreign value passes as a list, and ListSize decides: null and {} are empty ones, a number
// is refused.
bool IsList(const Reader& reader) { return reader.json->is_array() || reader.isForeign; }

static bool IsForeignAndEmpty(const Reader& reader) {
  return reader.isForeign && reader.json->empty();  // null, [] or {}
}

size_t ListSize(Reader& reader) {
  if (IsForeignAndEmpty(reader)) return 0;
  if (!reader.json->is_array()) reader.Refuse("a list");
  return reader.json->size();
}

void ReadItem(Reader& reader, size_t index, void* to, void (*read)(Reader&, void* to)) {
  Reader item = reader.Part((*reader.json)[index], "[" + std::to_string(index) + "]");
  read(item, to);
}

std::vector<std::string> Keys(Reader& reader) {
  if (IsForeignAndEmpty(reader)) return {};
  if (!reader.json->is_object()) reader.Refuse("an object");
  std::vector<std::string> keys;
  for (const auto& [key, value] : reader.json->items()) keys.push_back(key);
  return keys;
}

// The key must be there, since `at` throws otherwise. Both callers take it from Keys.
void ReadMember(Reader& reader, const std::string& key, void* to, void (*read)(Reader&, void* to)) {
  Reader member = reader.Part(reader.json->at(key), "." + key);
  read(member, to);
}

void ReadFields(Reader& reader, void* to, const Type& type) {
  if (reader.isForeign) {
    // Null leaves the record as it was, without looking for required fields. An empty object does
    // go through that check.
    if (!reader.json->is_null()) ReadForeignFields(reader, to, type);
    return;
  }
  for (const std::string& key : Keys(reader)) {
    const Entry* field = type.Find(key);
    // Our own content is read strictly: a misspelt key is an error here, where foreign JSON would
    // ignore it. Fields that aren't mentioned keep their defaults.
    if (!field || !field->kind) {
      reader.Fail("has no field '" + key + "' (" + std::string(type.name) + ")");
    }
    ReadMember(reader, key, field->at(to), field->kind->read);
  }
  if (!reader.unset) return;
  // References to scene objects are set by late calls, so before those have run they would all
  // seem unset. The note joins the same list after the fields have added theirs, and thus runs
  // after them.
  const auto note = [reader, to, &type] {
    for (const std::string_view name : type.FindUnset(to)) {
      reader.unset->push_back(reader.where + ": '" + std::string(name) + "' isn't set");
    }
  };
  reader.late ? reader.late->push_back(note) : note();
}

// Null gives no object. Otherwise the only key names the type to make, which may be any that
// derives from the wanted one, and its value holds the fields.
std::unique_ptr<Object> ReadOwned(Reader& reader, const Type& wanted) {
  if (reader.json->is_null()) return nullptr;
  const std::vector<std::string> keys = Keys(reader);
  const Type* type = keys.size() == 1 ? Type::ByName(keys[0]) : nullptr;
  if (!type || !type->make || !type->Is(wanted)) {
    reader.Fail("needs one kind of " + std::string(wanted.name) + ", like { \"Kind\": { … } }");
  }
  std::unique_ptr<Object> object(type->make());
  Reader fields = reader.Part(reader.json->begin().value(), "." + keys[0]);
  ReadFields(fields, object.get(), *type);
  return object;
}

// A template may refer to what is around it, which is there only once it is part of another one.
class OutsideReference : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

static bool LeadsOutside(const SceneObject& from, std::string_view path) {
  const SceneObject* object = &from;
  // Each round takes off "../", or a last ".." without a slash, for which the minimum is needed.
  // From a child of the root, "../../Pond" asks for the parent of the root, finds none and so
  // leads outside.
  for (; path.starts_with(".."); path.remove_prefix(std::min<size_t>(3, path.size()))) {
    object = object->Parent();
    if (!object) return true;
  }
  return false;
}

static void FailToFind(const Reader& reader, std::string_view type, const std::string& path) {
  const std::string what = "there is no " + std::string(type) + " at '" + path + "'";
  // An error of its own type lets Check tell a template that only fits into others from one with a
  // wrong path.
  if (LeadsOutside(*reader.object, path)) throw OutsideReference(reader.where + ": " + what);
  reader.Fail(what);
}

// A path starts at the object that holds the component; "" is that object itself.
static Object* Resolve(SceneObject& from, std::string_view path, const Type& wanted) {
  // If an object is wanted, the path alone decides. Otherwise the first component of the wanted
  // type, or of one derived from it, is taken, so the order of components matters where several
  // fit.
  const Ref object = from.At(path);
  if (!object || wanted.Is(SceneObject::type)) return object.Get();
  for (const auto& component : object->Components()) {
    if (component->GetType().Is(wanted)) return component.get();
  }
  return nullptr;
}

void ReadReference(Reader& reader, AnyRef& to, const Type& wanted) {
  to = {};
  if (reader.json->is_null()) return;
  const std::string name = ReadText(reader);
  if (wanted.Is(Asset::type)) {
    if (name.empty()) {
      // An empty name means no asset. In a list it is noted here, with its index in the message.
      const bool isInList = reader.where.ends_with(']');
      if (isInList && reader.unset) reader.unset->push_back(reader.where + ": is empty");
      return;
    }
    try {
      // This may load the asset, and those it refers to in turn. Circles end because Content::Get
      // knows an asset before it fills it.
      to = AnyRef(App::State<Content>().Get(name, wanted));
    } catch (const std::exception& error) {
      reader.Fail(error.what());
    }
    return;
  }
  if (!reader.object) reader.Fail("an asset can't refer to an object of a scene");
  // The late call keeps the address of the field, which therefore mustn't move until it has run: a
  // list must have its full size before its items are read. The reader is copied, as the one
  // passed in is gone by then.
  reader.late->push_back([&to, &wanted, name, reader] {
    Object* target = Resolve(*reader.object, name, wanted);
    if (!target) FailToFind(reader, wanted.name, name);
    to = AnyRef(*target);
  });
}

void Read(Reader& reader, bool& value) { reader.Get(value, "true or false"); }
void Read(Reader& reader, float& value) { reader.Get(value, "a number"); }
void Read(Reader& reader, double& value) { reader.Get(value, "a number"); }
void Read(Reader& reader, std::string& value) { reader.Get(value, "a text"); }

void Read(Reader& reader, int64_t& value) {
  // The library would cut 2.5 down to 2 without a word.
  if (!reader.json->is_number_integer()) reader.Refuse("a whole number");
  value = reader.json->get<int64_t>();
}

void Read(Reader& reader, int& value) {
  int64_t whole = 0;
  if (const auto foreign = reader.isForeign ? ForeignWhole(*reader.json) : std::nullopt) {
    whole = *foreign;
  } else {
    Read(reader, whole);
  }
  value = static_cast<int>(whole);
  // A number beyond the range of int changes in the cast and no longer equals the original:
  // 3000000000 would become -1294967296.
  if (value != whole) reader.Fail(std::to_string(whole) + " is too large");
}

// Writes to consecutive floats from `to` on, so the members of the value must lie side by side in
// the order of the list.
static void ReadNumbers(Reader& reader, float* to, size_t least, size_t most) {
  const size_t size = ListSize(reader);
  if (size < least || size > most) {
    reader.Fail("needs " + std::to_string(most) + " numbers, not " + reader.json->dump());
  }
  for (size_t i = 0; i < size; ++i) {
    ReadItem(reader, i, to + i,
        [](Reader& item, void* number) { Read(item, *static_cast<float*>(number)); });
  }
}

void Read(Reader& reader, Vec2& value) { ReadNumbers(reader, &value.x, 2, 2); }
// Two numbers are enough; z then keeps the value it had.
void Read(Reader& reader, Vec3& value) { ReadNumbers(reader, &value.x, 2, 3); }
void Read(Reader& reader, Vec4& value) { ReadNumbers(reader, &value.x, 4, 4); }
void Read(Reader& reader, Rect& value) { ReadNumbers(reader, &value.x, 4, 4); }

void Read(Reader& reader, Color& value) {
  const std::string text = ReadText(reader);
  // Checked in full before any digit is converted, because stoi would also accept a sign or a
  // space. The search starts behind the "#".
  const bool isHex = text.find_first_not_of("0123456789ABCDEFabcdef", 1) == text.npos;
  if (!text.starts_with('#') || !isHex || (text.size() != 7 && text.size() != 9)) {
    reader.Fail("needs a colour like \"#3E2A45\" or \"#3E2A4580\", not \"" + text + "\"");
  }
  const auto part = [&](size_t at) { return std::stoi(text.substr(at, 2), nullptr, 16) / 255.0f; };
  // "#3E2A4580" has 3E, or 62, as its red, which gives 62 / 255 = 0.243, and 80, or 128, as its
  // alpha, which gives 0.502. Six digits mean opaque.
  value = {part(1), part(3), part(5), text.size() == 9 ? part(7) : 1};
}

// The views point into `names` and are valid only as long as its text.
static std::vector<std::string_view> SplitNames(std::string_view names) {
  std::vector<std::string_view> list;
  while (!names.empty()) {
    const size_t end = std::min(names.find(','), names.size());
    list.push_back(names.substr(0, end));
    // After the last name the search finds nothing; the minimum then empties the rest, and the
    // loop ends.
    names.remove_prefix(std::min(names.find_first_not_of(", ", end), names.size()));
  }
  return list;
}

int FindName(std::string_view name, std::string_view names) {
  const std::vector<std::string_view> list = SplitNames(names);
  const auto found = std::ranges::find(list, name);
  return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

std::string NameAt(int number, std::string_view names) {
  // A number without a name makes `at` throw, also a negative one, which turns into a huge index.
  return std::string(SplitNames(names).at(number));
}

// Accepts a name or its number: of "Overlay, Camera", both "Camera" and 1 give 1. The values must
// therefore count up from 0 in the order of the names. An unknown name comes back as -1 and fails
// the same check as a number out of range.
int ReadEnum(Reader& reader, std::string_view names) {
  int value = 0;
  if (IsText(reader)) {
    value = FindName(ReadText(reader), names);
  } else {
    Read(reader, value);
  }
  if (value < 0 || value >= static_cast<int>(SplitNames(names).size())) {
    reader.Fail(reader.json->dump() + " is none of " + std::string(names));
  }
  return value;
}

// ---- Writing

void StartList(Writer& writer) { writer.json = Json::array(); }
// Without this, an object that gets no members would be written as null instead of {}.
void StartObject(Writer& writer) { writer.json = Json::object(); }

void WriteItem(Writer& writer, const void* from, void (*write)(Writer&, const void* from)) {
  Writer item;
  write(item, from);
  writer.json.push_back(std::move(item.json));
}

void WriteMember(
    Writer& writer, const std::string& key, const void* from, void (*write)(Writer&, const void*)) {
  Writer member;
  write(member, from);
  writer.json[key] = std::move(member.json);
}

void WriteFields(Writer& writer, const void* from, const Type& type) {
  writer.json = Json::object();
  std::vector<const Type*> parts;  // the base's fields come first
  // Each base is put in front of what derives from it, and the ordered JSON keeps that order.
  for (const Type* part = &type; part; part = part->base) parts.insert(parts.begin(), part);
  for (const Type* part : parts) {
    for (const Entry& field : part->entries) {
      if (!field.kind) continue;
      WriteMember(
          writer, std::string(field.name), field.at(const_cast<void*>(from)), field.kind->write);
    }
  }
}

void WriteReference(Writer& writer, const AnyRef& from) {
  const auto* asset = dynamic_cast<const Asset*>(from.GetObject());
  // Only an asset has a name by which it can be found again. An empty reference leaves null, which
  // ReadReference takes as none.
  if (from && !asset) {
    throw std::logic_error("A reference to " + from.GetObject()->Name() + " can't be written");
  }
  if (asset) writer.json = asset->name;
}

void WriteOwned(Writer& writer, const Object* from) {
  if (!from) return;
  Writer fields;
  WriteFields(fields, from, from->GetType());
  // The same form that ReadOwned expects: one key with the actual type, not the one the field was
  // declared with.
  writer.json[std::string(from->GetType().name)] = std::move(fields.json);
}

void Write(Writer& writer, bool value) { writer.json = value; }
void Write(Writer& writer, int value) { writer.json = value; }
void Write(Writer& writer, int64_t value) { writer.json = value; }
void Write(Writer& writer, float value) { writer.json = value; }
void Write(Writer& writer, double value) { writer.json = value; }
void Write(Writer& writer, const std::string& value) { writer.json = value; }
void Write(Writer& writer, Vec2 value) { writer.json = {value.x, value.y}; }
void Write(Writer& writer, Vec3 value) { writer.json = {value.x, value.y, value.z}; }
void Write(Writer& writer, Vec4 value) { writer.json = {value.x, value.y, value.z, value.w}; }
void Write(Writer& writer, Rect value) {
  writer.json = {value.x, value.y, value.width, value.height};
}

void Write(Writer& writer, Color value) {
  constexpr char digits[] = "0123456789ABCDEF";
  std::string text = "#";
  for (const float part : {value.r, value.g, value.b, value.a}) {
    // Adding 0.5 rounds to the nearest step, so a colour that was read is written with the same
    // digits, even if the float lies a little below. 0.5 becomes 128, or "80"; values outside of 0
    // to 1 are cut to the range.
    const int byte = static_cast<int>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f);
    text += digits[byte / 16];
    text += digits[byte % 16];
  }
  writer.json = text;
}

void WriteEnum(Writer& writer, int value, std::string_view names) {
  writer.json = NameAt(value, names);
}

static Json Parse(std::string_view text, const std::string& where) {
  // Of two equal keys one would be lost without a word.
  std::vector<std::set<std::string>> open;
  // One set of keys is open for each object around the current place, so a key may come again in
  // an object farther in or in the next one of a list. Returning true keeps the value.
  const auto refuseDoubleKeys = [&](int, Json::parse_event_t event, Json& key) {
    if (event == Json::parse_event_t::object_start) open.emplace_back();
    if (event == Json::parse_event_t::object_end) open.pop_back();
    if (event == Json::parse_event_t::key && !open.back().insert(key.get<std::string>()).second) {
      throw std::runtime_error(key.dump() + " is there twice");
    }
    return true;
  };
  try {
    constexpr bool throws = true, comments = true;
    return Json::parse(text, refuseDoubleKeys, throws, comments);
  } catch (const std::exception& error) {
    throw std::runtime_error(where + ": " + error.what());
  }
}

// An indent of -1 puts everything on one line.
std::string WriteJson(const void* value, void (*write)(Writer&, const void*), int indent) {
  Writer writer;
  write(writer, value);
  return writer.json.dump(indent);
}

// There is no scene object here, so a binding or a reference to an object of a scene fails, while
// references to assets work. The parsed JSON ends with the call; `read` mustn't keep anything that
// points to it.
void ReadJson(
    std::string_view text, const std::string& where, void* value, void (*read)(Reader&, void*)) {
  const Json json = Parse(text, where);
  Reader reader;
  reader.json = &json;
  reader.where = where;
  read(reader, value);
}

void ReadForeignJson(
    std::string_view text, const std::string& where, void* value, void (*read)(Reader&, void*)) {
  const Json json = Parse(text, where);
  Reader reader;
  reader.json = &json;
  reader.where = where;
  // Each reader made by Part inherits this, so it holds for the whole depth of the value.
  reader.isForeign = true;
  read(reader, value);
}

// ---- Bindings

void Reader::ReadBinding(Binding& binding) const {
  std::string text;
  Get(text, "an operation like \"Button.Press\"");
  binding.text_ = text;
  if (!object) Fail("an asset can't call an operation of a scene");
  late->push_back([&binding, text, reader = *this] {
    // In "Window/Ok:Button.Press(3)" the path is "Window/Ok", the type "Button", the operation
    // "Press" and the constant "3". The colon is sought backwards from the bracket, so one inside
    // the constant doesn't count, and the dot only behind the colon, so the path may contain "..".
    const size_t arguments = std::min(text.find('('), text.size());
    const size_t colon = text.rfind(':', arguments);
    const size_t typeStart = colon == text.npos ? 0 : colon + 1;
    const size_t dot = text.find('.', typeStart);
    // A missing dot is npos, which is larger than any position and so fails here too.
    if (dot >= arguments) reader.Fail("'" + text + "' needs the form Type.Operation");

    const std::string path = colon == text.npos ? "" : text.substr(0, colon);
    const std::string typeName = text.substr(typeStart, dot - typeStart);
    const std::string operation = text.substr(dot + 1, arguments - dot - 1);
    const Type* type = Type::ByName(typeName);
    if (!type) reader.Fail("there is no component type '" + typeName + "'");
    Object* target = Resolve(*reader.object, path, *type);
    if (!target) FailToFind(reader, typeName, path);

    // Sought in the actual type of the target, which may derive from the one named in the text.
    const Entry* entry = target->GetType().Find(operation);
    if (!entry || !entry->call) reader.Fail(typeName + " has no operation '" + operation + "'");
    if (arguments < text.size()) {
      binding.constant_ = text.substr(arguments + 1, text.rfind(')') - arguments - 1);
    }
    // An operation without `accepts` takes no constant, so there must be none.
    if (entry->accepts ? !entry->accepts(binding.constant_) : !binding.constant_.empty()) {
      reader.Fail("'" + text + "' has the wrong constant");
    }
    binding.target_ = static_cast<Component*>(target);
    binding.operation_ = entry;
  });
}

void Read(Reader& reader, Binding& binding) { reader.ReadBinding(binding); }
void Write(Writer& writer, const Binding& binding) { writer.json = binding.Text(); }

void Copy(const Binding& from, Binding& to) {
  const Binding copy = from;  // `from` and `to` may be the same
  to = copy;
  copy.target_.CopyTo(to.target_);
}

void Binding::operator()(Event* event) const {
  Component* target = target_.Get();
  // Without a target, because none was set or it is gone, a call does nothing.
  if (!target) return;
  Guarded(*target, [&] {
    // Thrown inside Guarded, so a missing or wrong event is handled like an error of the operation
    // itself.
    if (operation_->event && !(event && event->GetType().Is(*operation_->event))) {
      throw std::logic_error(text_ + " needs the event " + std::string(operation_->event->name));
    }
    operation_->call(static_cast<Object*>(target), {event, constant_});
  });
}

bool Binding::Accepts(const Type& event) const {
  // An unset binding fits any event, and so does an operation that needs none.
  return !operation_ || !operation_->event || event.Is(*operation_->event);
}

// ---- Templates

// The texts of content files, with the templates inside them put in place.
struct Content::Texts {
  const Json& Get(const std::string& path, const std::string& askedBy = {});
  std::optional<std::string> Find(const std::string& path) const;
  static std::unique_ptr<SceneObject> BuildTree(const Reader& reader, Layer parentLayer);

  std::map<std::string, std::string> fromMemory;
  // A map leaves its entries in place as it grows. Fill depends on this: it holds a reference to
  // one text while others are opened.
  std::map<std::string, Json> whole;
  std::set<std::string> parts;    // that are used inside others
  std::set<std::string> opening;  // those that are being put together right now
};

// A child, or one farther below by its path: "Window/Content". Null when there is none.
static Json* FindPart(Json& tree, const std::string& path) {
  // Goes down one name at a time, always into the first child with that name; a second one of the
  // same name isn't tried.
  const size_t end = std::min(path.find('/'), path.size());
  const std::string name = path.substr(0, end);
  if (name.empty() || !tree.contains("children")) return nullptr;
  for (Json& child : tree["children"]) {
    if (child.value("name", "") != name) continue;
    return end == path.size() ? &child : FindPart(child, path.substr(end + 1));
  }
  return nullptr;
}

// What is written beside "template" changes it: fields by name, children by name or path; null
// takes away.
static void Change(Json& base, const Json& changes, const std::string& where) {
  for (const auto& [key, value] : changes.items()) {
    // Null for "children" takes away all of them at once.
    if (value.is_null()) {
      base.erase(key);
    } else if (key == "children" && base.contains(key)) {
      for (const Json& child : value) {
        const std::string path = child.value("name", "");
        if (Json* former = FindPart(base, path)) {
          // The name given in the change may be a path like "Window/Content", which Change would
          // write over the child's real name.
          const Json name = (*former)["name"];
          Change(*former, child, where);
          (*former)["name"] = name;
        } else if (path.find('/') != path.npos) {
          // A plain name that isn't found means a new child, but a path can only mean one that
          // should exist.
          throw std::runtime_error(where + " has no '" + path + "'");
        } else {
          base[key].push_back(child);
        }
      }
    } else if (value.is_object() && base.contains(key) && base[key].is_object()) {
      // Objects are merged field by field, so a component keeps the fields that aren't mentioned.
      // Other values, lists included, are replaced as a whole.
      Change(base[key], value, where);
    } else {
      base[key] = value;
    }
  }
}

static Json PutTogether(auto& texts, const Json& json, const std::string& where) {
  if (!json.is_object()) throw std::runtime_error(where + ": needs an object, not " + json.dump());
  Json whole = json;
  if (const auto base = json.find("template"); base != json.end()) {
    const std::string path = "templates/" + base->template get<std::string>();
    whole = texts.Get(path, where);
    // Check later reads from this which templates are used inside others.
    texts.parts.insert(path);
    Json changes = json;
    // If it stayed, BuildTree would take "template" for the name of a component type and fail.
    changes.erase("template");
    Change(whole, changes, where + ": " + path);
  }
  const std::string place = where + "/" + whole.value("name", "");
  if (const auto children = whole.find("children"); children != whole.end()) {
    // Children that came with the base are finished and pass through unchanged. Those added by the
    // changes may name templates of their own, which are put in place now.
    for (Json& child : *children) child = PutTogether(texts, child, place);
  }
  return whole;
}

std::optional<std::string> Content::Texts::Find(const std::string& path) const {
  // A text from memory goes before a file with the same path.
  if (const auto text = fromMemory.find(path); text != fromMemory.end()) return text->second;
  return App::Current().files.Read(path + ".json");
}

const Json& Content::Texts::Get(const std::string& path, const std::string& askedBy) {
  if (const auto known = whole.find(path); known != whole.end()) return known->second;
  const auto text = Find(path);
  if (!text) {
    const std::string place = askedBy.empty() ? "" : askedBy + ": ";
    throw std::runtime_error(place + "There is no " + path + " in the content");
  }
  // A path that is still open has been reached again through its own parts, which would never end.
  if (!opening.insert(path).second) throw std::runtime_error(path + ": contains itself");
  // A shared_ptr calls its deleter even for null, so the path is closed on each way out, also when
  // something throws.
  const std::shared_ptr<void> open(nullptr, [&](void*) { opening.erase(path); });

  Json json = Parse(*text, path);
  if (path.starts_with("assets/")) return whole[path] = std::move(json);
  try {
    return whole[path] = PutTogether(*this, json, path);
  } catch (const Json::exception& error) {  // a name that is a number, and the like
    throw std::runtime_error(path + ": " + error.what());
  }
}

std::unique_ptr<SceneObject> Content::Texts::BuildTree(const Reader& reader, Layer parentLayer) {
  auto object = std::make_unique<SceneObject>();
  Reader here = reader;
  here.object = object.get();
  here.where += "/" + reader.json->value("name", "");
  // Set before the keys are read, so that a "layer" of its own can replace the inherited one.
  object->layer = parentLayer;

  for (const auto& [key, value] : reader.json->items()) {
    Reader part = here.Part(value, "." + key);
    if (key == "name") {
      Read(part, object->name);
    } else if (key == "tag") {
      Read(part, object->tag);
    } else if (key == "layer") {
      Read(part, object->layer);
    } else if (key == "active") {
      Read(part, object->active_);
    } else if (key == "position") {
      Read(part, object->position);
    } else if (key == "angles") {
      Vec3 angles{0};
      Read(part, angles);
      object->SetAngles(angles);
    } else if (key == "scale") {
      Read(part, object->scale);
    } else if (key == "children") {
      // Children wait until all other keys are read, since "layer" may be written after them and
      // they inherit it.
      continue;
    } else {
      const Type* type = Type::ByName(key);
      if (!type || !type->make || !type->Is(Component::type)) {
        here.Fail("an object has no '" + key + "', and there is no such component type");
      }
      part.where = here.where + ":" + key;
      // The cast settles which address passes through void*: that of the Object part, the same
      // that ReadOwned hands over.
      ReadFields(part, static_cast<Object*>(&object->Add(*type)), *type);
    }
  }

  if (const auto children = reader.json->find("children"); children != reader.json->end()) {
    for (const Json& child : *children) {
      object->Adopt(BuildTree(here.Part(child, ""), object->layer));
    }
  }
  return object;
}

// ---- Assets

Content::Content() : texts_(std::make_unique<Texts>()) {}
Content::~Content() = default;

// Must come before the path is first used: what has been put together or loaded from it doesn't
// change any more.
void Content::Add(const std::string& path, std::string text) {
  texts_->fromMemory[path] = std::move(text);
}

bool Content::Has(std::string_view name, const Type& wanted) {
  const std::string path = std::string(wanted.folder) + "/" + std::string(name);
  if (assets_.contains(path)) return true;
  if (!wanted.load) return texts_->Find(path).has_value();
  try {
    // The asset is really loaded and dropped again, so the question costs as much as loading it.
    // For types without a loader, it is enough that a text exists, whether or not it can be read.
    return std::unique_ptr<Object>(wanted.load(std::string(name))) != nullptr;
  } catch (const std::runtime_error&) {
    return false;  // there is none
  }
}

std::vector<Ref<Asset>> Content::Loaded() const {
  std::vector<Ref<Asset>> loaded;
  for (const auto& [path, asset] : assets_) loaded.push_back(*asset);
  return loaded;
}

Asset& Content::Get(std::string_view name, const Type& wanted) {
  const std::string path = std::string(wanted.folder) + "/" + std::string(name);
  auto known = assets_.find(path);
  if (known == assets_.end()) {
    std::unique_ptr<Object> made;
    if (wanted.load) {
      made.reset(wanted.load(std::string(name)));
    } else if (wanted.Is(Template::type)) {
      made.reset(wanted.make());
    } else {
      const Json& json = texts_->Get(path);
      const bool hasOneKey = json.is_object() && json.size() == 1;
      if (!hasOneKey) throw std::runtime_error(path + ": needs the form { \"AssetType\": { … } }");
      const std::string& key = json.begin().key();
      // The file decides the type. Whether that is the wanted one is asked only at the end, after
      // it has been filled.
      const Type* type = Type::ByName(key);
      if (!type || !type->make || !type->Is(Asset::type)) {
        throw std::runtime_error(path + ": there is no asset type '" + key + "'");
      }
      made.reset(type->make());
    }
    // It is known while it is filled: assets may refer to each other.
    known = assets_.emplace(path, static_cast<Asset*>(made.release())).first;
    known->second->name = name;
    try {
      Fill(*known->second, path);
    } catch (...) {
      // Half filled, it mustn't be found by the next call, which thus tries again and reports the
      // error again.
      assets_.erase(path);
      throw;
    }
  }
  Asset& asset = *known->second;
  // Asked on each call, since an asset that is already known may now be wanted as another type.
  if (!asset.GetType().Is(wanted)) {
    throw std::runtime_error(path + " is a " + std::string(asset.GetType().name) + ", not a " +
                             std::string(wanted.name));
  }
  return asset;
}

void Content::Fill(Asset& asset, const std::string& path) {
  const Type& type = asset.GetType();
  // Such a type was given its content by its own loader, so there are no fields to read.
  if (type.load) return asset.OnLoad();

  Reader reader;
  reader.where = path;
  reader.unset = unset_;
  const Json& json = texts_->Get(path);
  if (type.Is(Template::type)) {
    std::vector<Reader::Late> late;
    reader.json = &json;
    reader.late = &late;
    auto tree = Texts::BuildTree(reader, Layer::Default);
    // The tree is complete now, so paths may lead to objects written later in the file. A late
    // call mustn't add another one: that could move the list under this loop.
    for (const auto& resolve : late) resolve();
    tree->ForAll([&path](SceneObject& object) {
      for (const auto& component : object.Components()) {
        try {
          component->Validate();
        } catch (const std::exception& error) {
          throw std::runtime_error(path + "/" + component->Name() + ": " + error.what());
        }
      }
    });
    static_cast<Template&>(asset).tree = std::move(tree);
  } else {
    Reader fields = reader.Part(json.begin().value(), "." + json.begin().key());
    ReadFields(fields, static_cast<Object*>(&asset), type);
  }
  // Comes before Validate, which can thus also judge what OnLoad has prepared.
  asset.OnLoad();
  try {
    asset.Validate();
  } catch (const std::exception& error) {
    throw std::runtime_error(path + ": " + error.what());
  }
}

std::vector<std::string> Content::Check() {
  std::vector<std::string> wrong;
  // While this is set, Fill passes it on to its readers. Assets that were loaded before aren't
  // read again, so their unset references don't appear in the result.
  unset_ = &wrong;
  std::map<std::string, std::string> lonely;  // templates that only fit into others, and why
  const auto check = [&](const std::string& path, const Type& type) {
    try {
      Get(path.substr(type.folder.size() + 1), type);
    } catch (const OutsideReference& error) {
      lonely[path] = error.what();
    } catch (const std::exception& error) {
      wrong.push_back(error.what());
    }
  };
  for (const Type* type : {&Asset::type, &Template::type, &SceneTemplate::type}) {
    const std::string folder(type->folder);
    for (const auto& [path, text] : texts_->fromMemory) {
      if (path.starts_with(folder + "/")) check(path, *type);
    }
    for (const std::string& file : App::Current().files.List(folder, ".json")) {
      // Takes off the five characters of ".json".
      check(file.substr(0, file.size() - 5), *type);
    }
  }
  unset_ = nullptr;
  if (!wrong.empty()) return wrong;  // what can't be read may hold them
  for (const auto& [path, why] : lonely) {
    // A template that refers to its surroundings is fine as long as another one contains it;
    // alone, its reference can't be resolved.
    if (!texts_->parts.contains(path)) wrong.push_back(why);
  }
  return wrong;
}
