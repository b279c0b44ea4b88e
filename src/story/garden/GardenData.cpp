/*
 * Turns the gardens of the player into JSON text and back. Read parses the text and fills one
 * entry for a garden at a time, with ReadElement judging the things in it; Write puts the same
 * data together by hand with the short keys. Both long and short keys are understood on reading.
 * The gardens lie in a plain vector that is searched by id, which keeps their order through a
 * round trip.
 */
#include "story/garden/GardenData.h"

#include <algorithm>
#include <charconv>
#include <initializer_list>
#include <stdexcept>
#include <string_view>

#include "engine/Content.h"
#include "engine/Log.h"
#include "rules/Json.h"

namespace {

using rules::Json;

// Older texts have longer names.
const Json* Member(const Json& object, std::initializer_list<std::string_view> names) {
  // The order of the names decides, not that of the text: where an object has both
  // "decorationIndex" and "di", the first of them counts.
  for (const std::string_view name : names) {
    const auto found = std::ranges::find(object.members, name, &Json::key);
    if (found != object.members.end()) return &*found;
  }
  return nullptr;
}

std::optional<GardenElement> ReadElement(const Json& json) {
  const Json* id = Member(json, {"id"});
  const Json* look = Member(json, {"decorationIndex", "di"});
  GardenElement element;
  // The kinds have to fit too: {"id":"gate","di":"2"} is left out, because its look is a text and
  // not a number.
  const bool isWhole =
      id && id->kind == Json::Kind::Text && look && look->kind == Json::Kind::Whole;
  if (isWhole) {
    element.id = id->text;
    const char* end = look->text.data() + look->text.size();
    if (std::from_chars(look->text.data(), end, element.decorationIndex).ptr == end) return element;
  }
  LogError("A thing in the saved garden has no name or no look, and is left out");
  return std::nullopt;
}

}  // namespace

std::optional<RuntimeGardenDataDictionary> RuntimeGardenDataDictionary::Read(
    const std::string& text) {
  RuntimeGardenDataDictionary all;
  try {
    const Json json = rules::ParseJson(text, rules::DoubleKeys::LastWins);
    if (json.kind != Json::Kind::Object) throw std::runtime_error("it is no list of gardens");
    for (const Json& garden : json.members) {
      // The entry is emptied even if it exists already, so a repeated id would not gather the
      // things of both.
      RuntimeGardenData& data = all[garden.key] = {};
      const Json* background = Member(garden, {"currentBackground", "cb"});
      if (background && background->kind == Json::Kind::Text) {
        data.currentBackground = background->text;
      }
      const Json* elements = Member(garden, {"gardenElements", "ge", "elements"});
      // A garden without a list of things stays in the result as an empty one.
      if (!elements) continue;
      for (const Json& element : elements->members) {
        if (const auto read = ReadElement(element)) data.gardenElements.push_back(*read);
      }
    }
  } catch (const std::exception& error) {
    LogError(std::string("The saved gardens can't be read, and stay as they are: ") + error.what());
    // What was read so far is dropped. The caller can tell this from "{}", which gives a
    // dictionary without gardens.
    return std::nullopt;
  }
  return all;
}

std::string RuntimeGardenDataDictionary::Write() const {
  std::string text = "{";
  for (const auto& [id, garden] : gardens) {
    // Before the first garden the text is just "{", of length 1, so no comma is written.
    if (text.size() > 1) text += ",";
    text += ToJson(id) + ":{\"cb\":";
    text += garden.currentBackground ? ToJson(*garden.currentBackground) : "null";
    text += ",\"ge\":[";
    for (const GardenElement& element : garden.gardenElements) {
      // A "[" at the end means that no thing has been written yet; after the first one the text
      // ends in "}" and a comma follows.
      if (text.back() != '[') text += ",";
      text += "{\"id\":" + ToJson(element.id);
      text += ",\"di\":" + std::to_string(element.decorationIndex) + "}";
    }
    text += "]}";
  }
  return text + "}";
}

RuntimeGardenData& RuntimeGardenDataDictionary::operator[](const std::string& id) {
  const auto found =
      std::ranges::find(gardens, id, [](const auto& garden) { return garden.first; });
  // Adding a garden can move the others in memory. A reference from an earlier call must not be
  // used after a call with a new id.
  return found == gardens.end() ? gardens.emplace_back(id, RuntimeGardenData()).second
                                : found->second;
}
