/*
 * Registers the described types and works on objects through their entries. A Type enters itself
 * in one shared list as it is constructed, and refuses a name that is taken; lookups by name,
 * checks for unset references and copying then read from that list or from the type itself.
 * Questions about an object go from its type up through the bases, so the nearest type answers
 * first. CopyOwned makes an object through its type and lets CopyFields fill it with the copy
 * function of each field's kind.
 */
#include "engine/Describe.h"

#include <charconv>
#include <stdexcept>

namespace {

struct TypeList {
  std::map<std::string_view, const Type*> byName;
  std::vector<const Type*> all;
  std::map<const Type*, std::string_view> optional;  // names of references
};

// A static in a function is made on first use. Types register from static initializers in several
// .cpp files, whose order among each other the language leaves open.
TypeList& Types() {
  static TypeList types;  // complete when main begins
  return types;
}

template <class T>
bool ParseNumber(std::string_view text, T& value) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The whole text has to be used up: "12px" gives false, though value is 12 by then.
  return error == std::errc() && end == text.data() + text.size();
}

}  // namespace

Type::Type(std::string_view name, const Type* base, std::span<const Entry> entries, Make make,
    std::string_view folder, Load load)
    : name(name), base(base), entries(entries), make(make), folder(folder), load(load) {
  if (!Types().byName.emplace(name, this).second) {
    throw std::logic_error("Two types are called " + std::string(name));
  }
  Types().all.push_back(this);
}

bool Type::Is(const Type& other) const {
  for (const Type* type = this; type; type = type->base) {
    if (type == &other) return true;
  }
  return false;
}

const Entry* Type::Find(std::string_view entry) const {
  for (const Type* type = this; type; type = type->base) {
    for (const Entry& candidate : type->entries) {
      if (candidate.name == entry) return &candidate;
    }
  }
  return nullptr;
}

const Type* Type::ByName(std::string_view name) {
  const auto type = Types().byName.find(name);
  return type == Types().byName.end() ? nullptr : type->second;
}

std::span<const Type* const> Type::All() { return Types().all; }

Optional::Optional(const Type& type, std::string_view references) {
  Types().optional[&type] = references;
}

std::vector<std::string_view> Type::FindUnset(void* object) const {
  std::vector<std::string_view> unset;
  for (const Type* part = this; part; part = part->base) {
    const auto optional = Types().optional.find(part);
    for (const Entry& field : part->entries) {
      if (!field.kind || !field.kind->isUnset(field.at(object))) continue;
      // Looked up for the part that declares the field: what a derived type lists as optional does
      // not excuse a reference of its base.
      const bool isNeeded =
          optional == Types().optional.end() || FindName(field.name, optional->second) < 0;
      if (isNeeded) unset.push_back(field.name);
    }
  }
  return unset;
}

// Where an object is copied onto itself, its references move along; these values hold none.
static bool HoldsNoReference(const ValueKind* kind) {
  using describe::kindOf;
  return kind == &kindOf<float> || kind == &kindOf<bool> || kind == &kindOf<int> ||
         kind == &kindOf<Vec3> || kind == &kindOf<Color> || kind == &kindOf<std::string> ||
         kind == &kindOf<Vec2>;
}

void CopyFields(const void* from, void* to, const Type& type) {
  for (const Type* part = &type; part; part = part->base) {
    for (const Entry& entry : part->entries) {
      // Operations have no kind, so nothing is copied for them.
      if (!entry.kind || (from == to && HoldsNoReference(entry.kind))) continue;
      entry.kind->copy(entry.at(const_cast<void*>(from)), entry.at(to));
    }
  }
}

std::unique_ptr<Object> CopyOwned(const Object* from) {
  if (!from) return nullptr;
  std::unique_ptr<Object> copy(from->GetType().make());
  CopyFields(from, copy.get(), from->GetType());
  return copy;
}

namespace describe {

bool Parse(std::string_view constant, int& value) { return ParseNumber(constant, value); }
bool Parse(std::string_view constant, float& value) { return ParseNumber(constant, value); }

bool Parse(std::string_view constant, bool& value) {
  // Any other text, "True" as well, leaves false in value and returns false.
  value = constant == "true";
  return value || constant == "false";
}

bool Parse(std::string_view constant, std::string& value) {
  value = constant;
  return true;
}

bool Parse(std::string_view constant, std::string_view& value) {
  value = constant;
  return true;
}

}  // namespace describe
