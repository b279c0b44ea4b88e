/*
 * Parses a JSON text into a tree of Json values that each keep a text form. The parser of
 * nlohmann::json reports what it meets as events; JsonBuilder answers them by filling the tree
 * from the root, with a stack of the lists and objects still open. An event that returns false
 * ends the parsing, and ParseJson throws the problem noted before that.
 */
#include "rules/Json.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <unordered_map>

namespace rules {

namespace {

// Deeper texts are no documents of ours, and would end the program when they are taken apart.
constexpr size_t deepestNesting = 64;

// Up to 15 digits, "." and no trailing zeros: 0.25, 1, 1E+20.
std::string FractionText(double value) {
  // 32 characters are enough for 15 digits with sign, point and exponent. The limit of 15 hides
  // the noise of doubles: 0.30000000000000004 becomes "0.3".
  std::array<char, 32> text;
  char* end =
      std::to_chars(text.data(), text.data() + text.size(), value, std::chars_format::general, 15)
          .ptr;
  std::replace(text.data(), end, 'e', 'E');
  return {text.data(), end};
}

// Follows the parser through the text, with the lists and objects that are open.
class JsonBuilder : public nlohmann::json_sax<nlohmann::json> {
 public:
  explicit JsonBuilder(DoubleKeys doubleKeys) : doubleKeys(doubleKeys) {}

  Json root;
  std::string problem;

 private:
  using Kind = Json::Kind;

  struct Open {
    // Points into the `members` of the parent. It stays valid because the parent gets no new
    // member, and so doesn't move its members, until this value is closed and popped.
    Json* value;
    std::unordered_map<std::string, size_t> places;  // of an object's keys
    size_t next = 0;                                 // where the value of the last key goes
  };

  bool null() override { return Add(Kind::Null, ""); }
  bool boolean(bool value) override { return Add(Kind::Bool, value ? "True" : "False"); }
  bool number_integer(int64_t value) override { return Add(Kind::Whole, std::to_string(value)); }
  bool number_unsigned(uint64_t value) override { return Add(Kind::Whole, std::to_string(value)); }
  bool number_float(double value, const std::string&) override {
    return Add(Kind::Fraction, FractionText(value));
  }
  bool string(std::string& value) override { return Add(Kind::Text, std::move(value)); }
  bool binary(binary_t&) override { return false; }  // no text has any

  bool start_object(size_t) override { return Begin(Kind::Object, "object"); }
  bool start_array(size_t) override { return Begin(Kind::List, "list"); }
  bool end_object() override { return End(); }
  bool end_array() override { return End(); }

  // Makes the member before its value is known; `next` tells Place where that value goes. The name
  // is copied into `places` first and only then moved into the member.
  bool key(std::string& name) override {
    Open& object = open.back();
    auto& members = object.value->members;
    const auto [place, isNew] = object.places.emplace(name, members.size());
    object.next = place->second;
    if (isNew) {
      members.emplace_back().key = std::move(name);
      return true;
    }
    // The value that follows then overwrites the earlier one, which keeps its position among the
    // members.
    if (doubleKeys == DoubleKeys::LastWins) return true;
    problem = "the key \"" + name + "\" stands twice in one object";
    return false;
  }

  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& error) override {
    problem = error.what();
    return false;
  }

  // Where the next value goes: the root when nothing is open, the member made by the last key in
  // an object, a new element at the end in a list.
  Json& Place() {
    if (open.empty()) return root;
    Json& parent = *open.back().value;
    if (parent.kind == Kind::Object) return parent.members[open.back().next];
    return parent.members.emplace_back();
  }

  Json& Put(Kind kind, std::string text) {
    Json& value = Place();
    // Replaces all but the key, which key() has set already. The empty members matter for a double
    // key, whose earlier value may have been an object or a list.
    value = {kind, std::move(value.key), std::move(text), {}};
    return value;
  }

  bool Add(Kind kind, std::string text) {
    Put(kind, std::move(text));
    return true;
  }

  bool Begin(Kind kind, const char* text) {
    if (open.size() == deepestNesting) {
      problem = "lists and objects are nested too deeply";
      return false;
    }
    // Put runs before the push, while the parent is still on top of the stack, and so finds the
    // right place.
    open.push_back({&Put(kind, text), {}});
    return true;
  }

  bool End() {
    open.pop_back();
    return true;
  }

  const DoubleKeys doubleKeys;
  std::vector<Open> open;
};

}  // namespace

Json ParseJson(std::string_view text, DoubleKeys doubleKeys) {
  JsonBuilder builder(doubleKeys);
  // The events are private in JsonBuilder, so the parser has to call them through the base class,
  // where they are public.
  nlohmann::json_sax<nlohmann::json>* events = &builder;
  // The two flags at the end refuse text after the document and skip comments.
  const bool complete = nlohmann::json::sax_parse(
      text.begin(), text.end(), events, nlohmann::json::input_format_t::json, true, true);
  if (!complete) throw std::runtime_error(builder.problem);
  return std::move(builder.root);
}

}  // namespace rules
