// How levels stand in their files, see docs/levels.md.

#include <array>
#include <charconv>
#include <nlohmann/json.hpp>

#include "levels/LevelSetup.h"

namespace {

using Json = nlohmann::ordered_json;

// Stands behind each class name; readers look at the part before the comma.
constexpr const char* moduleName = ", Levels";

// "CardElement, Levels" gives "CardElement". Without a comma find returns npos and the whole text
// is taken. A missing tag gives the empty name, for which MakeElement has a row of its own.
std::string ClassOf(const Json& json) {
  const auto tag = json.find("$type");
  if (tag == json.end()) return "";
  const std::string text = tag->get<std::string>();
  return text.substr(0, text.find(','));
}

// The message grows on its way up: LevelFields puts the field before it and FromJson the place, as
// in: Level 7, element 3: "amount" needs a whole number, not "two".
[[noreturn]] void Refuse(const char* wanted, const Json& json) {
  throw std::runtime_error("needs " + std::string(wanted) + ", not " + json.dump());
}

void ReadValue(const Json& json, bool& value) {
  if (!json.is_boolean()) Refuse("true or false", json);
  value = json.get<bool>();
}

void ReadValue(const Json& json, int& value) {
  if (!json.is_number_integer()) Refuse("a whole number", json);
  // Read wide and then compared, because a plain cast would quietly change a number that doesn't
  // fit: 3000000000 would become -1294967296, which differs from whole and is refused.
  const int64_t whole = json.get<int64_t>();
  value = static_cast<int>(whole);
  if (value != whole) Refuse("a smaller number", json);
}

// Null counts as the empty text, since that is how Written stores one.
void ReadValue(const Json& json, std::string& value) {
  if (!json.is_string() && !json.is_null()) Refuse("a text", json);
  value = json.is_null() ? "" : json.get<std::string>();
}

void ReadValue(const Json& json, Vec3& value) {
  const char* const axes[] = {"x", "y", "z"};
  for (int i = 0; i < 3; ++i) {
    // The order of the tests matters: on a const json the brackets may only be used with a key
    // that exists. Whole numbers are accepted as well as fractions.
    if (!json.is_object() || !json.contains(axes[i]) || !json[axes[i]].is_number()) {
      Refuse("the numbers x, y and z", json);
    }
    value[i] = json[axes[i]].get<float>();
  }
}

// The highest number a file may hold for each enum; the argument only picks the overload. Whoever
// adds an enumerator behind the last one has to change it here too, or levels that use it are
// refused.
constexpr int LastOf(CardValue) { return static_cast<int>(CardValue::None); }
constexpr int LastOf(CardColor) { return static_cast<int>(CardColor::None); }
constexpr int LastOf(CardSpawnPosition) { return static_cast<int>(CardSpawnPosition::Center); }
constexpr int LastOf(LevelElementState) {
  return static_cast<int>(LevelElementState::NotSpawnedYet);
}
constexpr int LastOf(BlanketColors) { return static_cast<int>(BlanketColors::Orange); }
constexpr int LastOf(NormalCardVariationType) {
  return static_cast<int>(NormalCardVariationType::ChangingDischarger);
}

template <class Enum>
requires std::is_enum_v<Enum>
void ReadValue(const Json& json, Enum& value) {
  int number = 0;
  // Goes through the reader for int, so fractions, texts and numbers too large for an int are
  // refused before the range is looked at.
  ReadValue(json, number);
  if (number < 0 || number > LastOf(value)) {
    Refuse(("a number from 0 to " + std::to_string(LastOf(value))).c_str(), json);
  }
  value = static_cast<Enum>(number);
}

void ReadValue(const Json& json, Card& card) {
  if (!json.is_object()) Refuse("a card", json);
  // Whatever the card held before is dropped, so a field missing in the file means the ace of
  // hearts without an id. An error inside names the field that holds the card, not the part of the
  // card.
  card = {CardColor::Hearts, CardValue::Ace, ""};
  if (json.contains("value")) ReadValue(json["value"], card.value);
  if (json.contains("color")) ReadValue(json["color"], card.color);
  if (json.contains("cardId")) ReadValue(json["cardId"], card.cardId);
}

// The readers for single items have to stand above this template: for an int or a std::string the
// compiler finds only those declared before it. One bad item refuses the whole list.
template <class T>
void ReadValue(const Json& json, std::vector<T>& list) {
  if (!json.is_array()) Refuse("a list", json);
  list.resize(json.size());
  for (size_t i = 0; i < list.size(); ++i) ReadValue(json[i], list[i]);
}

// The double that is written like the float: 1.45 instead of 1.4500000476837158.
double Readable(float value) {
  std::array<char, 32> text;
  // Without a precision to_chars writes the fewest digits that still give back the same float;
  // read again as a double, they keep the file free of rounding noise.
  const auto end = std::to_chars(text.begin(), text.end(), value).ptr;
  double readable = value;
  std::from_chars(text.begin(), end, readable);
  return readable;
}

Json Written(bool value) { return value; }
Json Written(int value) { return value; }
// An empty text becomes null, which ReadValue turns back into an empty one.
Json Written(const std::string& value) { return value.empty() ? Json() : Json(value); }
Json Written(const Vec3& value) {
  // The library makes an object of a list of pairs that each begin with a text, and keeps them in
  // this order.
  return {{"x", Readable(value.x)}, {"y", Readable(value.y)}, {"z", Readable(value.z)}};
}
// The json library stores the two enums as their numbers. The reader of cards doesn't look at the
// "$type".
Json Written(const Card& card) {
  return {{"$type", std::string("Card") + moduleName}, {"value", card.value}, {"color", card.color},
      {"cardId", Written(card.cardId)}};
}
template <class Enum>
requires std::is_enum_v<Enum> Json Written(Enum value) { return static_cast<int>(value); }
template <class T>
Json Written(const std::vector<T>& list) {
  // Starts as an array, so an empty list is written as [] and not as null, which the reader would
  // refuse.
  Json json = Json::array();
  for (const T& item : list) json.push_back(Written(item));
  return json;
}

}  // namespace

// Goes through the fields of an element, to read them from its JSON or to write them to it.
class LevelFields {
 public:
  enum class Way { Read, Write };
  LevelFields(Json& json, Way way) : json(json), way(way) {}

  // Writing adds the fields in the order of the calls, so that order is the one in the file.
  // Reading finds them by name in any order; a field that is missing leaves the value as it was,
  // and one that nobody asks for is ignored.
  template <class T>
  void operator()(const char* name, T& value) {
    if (way == Way::Write) {
      json[name] = Written(value);
    } else if (const auto field = json.find(name); field != json.end()) {
      try {
        ReadValue(*field, value);
      } catch (const std::exception& error) {
        // Adds the field's name, which the readers of values don't know.
        throw std::runtime_error('"' + std::string(name) + "\" " + error.what());
      }
    }
  }

 private:
  // Only a reference, so the JSON has to outlive this object.
  Json& json;
  const Way way;
};

// ---- What each kind has in a file, in this order

void LevelElement::ForFields(LevelFields& fields) {
  fields("position", position);
  fields("rotationEuler", rotationEuler);
  fields("scale", scale);
  fields("id", id);
  fields("state", state);
  fields("type", type);
  fields("nodesAboveIds", nodesAboveIds);
  fields("nodesBelowIds", nodesBelowIds);
}

// A kind lists its own fields first and then calls its base. Without that last call the position,
// the id and all other inherited fields would be neither read nor written.
void CardElement::ForFields(LevelFields& fields) {
  fields("color", color);
  fields("value", value);
  fields("forcedSuit", forcedSuit);
  fields("spawnPosition", spawnPosition);
  fields("card", card);
  fields("isCardSet", isCardSet);
  fields("isUnderVine", isUnderVine);
  fields("amount", amount);
  fields("isRevealedAtStart", isRevealedAtStart);
  fields("isCardSetManually", isCardSetManually);
  fields("isBlocked", isBlocked);
  fields("layer", layer);
  fields("blanketIndex", blanketIndex);
  LevelElement::ForFields(fields);
}

void ChangingCardElement::ForFields(LevelFields& fields) {
  // Two steps up from here: CardElement adds its fields and then calls LevelElement.
  fields("normalCardVariationType", normalCardVariationType);
  CardElement::ForFields(fields);
}

void WeedElement::ForFields(LevelFields& fields) {
  fields("weededCardIds", weededCardIds);
  CardElement::ForFields(fields);
}

void BlanketElement::ForFields(LevelFields& fields) {
  fields("blanketColor", blanketColor);
  fields("blanketName", blanketName);
  fields("cardsOnBlanketIDs", cardsOnBlanketIDs);
  LevelElement::ForFields(fields);
}

void BlockerElement::ForFields(LevelFields& fields) {
  fields("cards", cards);
  fields("blockedElementsIDs", blockedElementsIDs);
  fields("blocker", blocker);
  LevelElement::ForFields(fields);
}

void ClamCrackerElement::ForFields(LevelFields& fields) {
  fields("layer", layer);
  fields("requiredStreak", requiredStreak);
  fields("cardsInsideIds", cardsInsideIds);
  fields("blocker", blocker);
  LevelElement::ForFields(fields);
}

void RopeElement::ForFields(LevelFields& fields) {
  fields("name", name);
  fields("firstCardId", firstCardId);
  fields("secondCardId", secondCardId);
  fields("colorHex", colorHex);
  LevelElement::ForFields(fields);
}

// ---- Whole levels

namespace {

// Gives every kind a function of the same type, so that they fit into one table.
template <class Kind>
std::unique_ptr<LevelElement> Make() {
  return std::make_unique<Kind>();
}

// By the name of their class. An element without one is no more than a place.
std::unique_ptr<LevelElement> MakeElement(const std::string& className) {
  static constexpr std::pair<std::string_view, std::unique_ptr<LevelElement> (*)()> kinds[] = {
      {"", Make<LevelElement>},
      {"LevelElement", Make<LevelElement>},
      {"CardElement", Make<CardElement>},
      {"TalonCardElement", Make<TalonCardElement>},
      {"WildCardElement", Make<WildCardElement>},
      {"WindCardElement", Make<WindCardElement>},
      {"SCCardElement", Make<SCCardElement>},
      {"ExtraCardElement", Make<ExtraCardElement>},
      {"ChangingCardElement", Make<ChangingCardElement>},
      {"WeedElement", Make<WeedElement>},
      {"BlanketElement", Make<BlanketElement>},
      {"BlockerElement", Make<BlockerElement>},
      {"ClamCrackerElement", Make<ClamCrackerElement>},
      {"RopeElement", Make<RopeElement>},
  };
  // The whole name has to match. WriteElement writes ClassName, so a new kind needs a row under
  // exactly that name, or its own files can't be read again.
  for (const auto& [name, make] : kinds) {
    if (name == className) return make();
  }
  throw std::runtime_error("\"$type\" names no kind of element: " + className);
}

std::unique_ptr<LevelElement> ReadElement(Json& json) {
  if (!json.is_object()) Refuse("an element", json);
  std::unique_ptr<LevelElement> element = MakeElement(ClassOf(json));
  LevelFields fields(json, LevelFields::Way::Read);
  element->type = element->ClassName();  // where the file doesn't say it
  // Runs after the line above, so a "type" in the file wins over the name of the class.
  element->ForFields(fields);
  element->SetId(element->id);
  return element;
}

Json WriteElement(LevelElement& element) {
  Json json = {{"$type", element.ClassName() + moduleName}};
  LevelFields fields(json, LevelFields::Way::Write);
  element.ForFields(fields);
  if (const auto* card = dynamic_cast<CardElement*>(&element)) {
    // Worked out for the file alone: no field list asks for it, so a changed value in a file has
    // no effect on reading.
    json["isColorForced"] = card->isColorForced();
  }
  return json;
}

}  // namespace

// Shared by FromJson and ToJson, so a new field of the level is added once, here.
void LevelSetup::ForOwnFields(LevelFields& fields) {
  fields("boardGenerated", boardGenerated);
  fields("continousSet", continousSet);
  fields("lowestValue", lowestValue);
  fields("highestValue", highestValue);
}

// Gives back a whole level or throws. Broken JSON, a wrong type and an unknown kind all end as one
// runtime_error that begins with the place.
LevelSetup LevelSetup::FromJson(std::string_view text, const std::string& where) {
  std::string part = where;  // that is being read
  try {
    Json json = Json::parse(text);
    if (!json.is_object()) Refuse("a level", json);

    LevelSetup level;
    LevelFields fields(json, LevelFields::Way::Read);
    level.ForOwnFields(fields);
    // A level without the list is accepted here and has no elements.
    if (!json.contains("levelNodes")) return level;

    Json& nodes = json["levelNodes"];
    if (!nodes.is_array()) Refuse("a list of elements", nodes);
    for (Json& node : nodes) {
      // The size is the index of the element about to be read, counted from 0, as it is added only
      // after it was read.
      part = where + ", element " + std::to_string(level.levelNodes.size());
      level.levelNodes.push_back(ReadElement(node));
    }
    return level;
  } catch (const std::exception& error) {
    throw std::runtime_error(part + ": " + error.what());
  }
}

std::string LevelSetup::ToJson() {
  // Comes first because the state is among the fields each element writes.
  SetElementStates();
  Json json = {{"$type", std::string("LevelSetup") + moduleName}, {"levelNodes", Json::array()}};
  for (const auto& node : levelNodes) json["levelNodes"].push_back(WriteElement(*node));
  LevelFields fields(json, LevelFields::Way::Write);
  ForOwnFields(fields);
  return json.dump();
}
