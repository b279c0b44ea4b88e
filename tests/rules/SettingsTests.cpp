/*
 * Follows values from JSON text into settings, where one value may be stored in up to four tables:
 * as string, int, float and bool. Further cases join several documents into one model, refuse
 * documents that can't be used, and list, merge and share settings. Small helpers turn results and
 * errors into strings, so that one comparison covers all tables or a whole message.
 */
#include <doctest/doctest.h>

#include <map>

#include "rules/JSONToSettings.h"
#include "rules/Json.h"
#include "rules/ModelDocuments.h"
#include "rules/Settings.h"

namespace {

rules::Settings Parse(std::string_view json) {
  return rules::JSONToSettings::ParseTwoStepsSettings(
      rules::ParseJson(json, rules::DoubleKeys::LastWins));
}

// What is stored under "a", in the four tables: "5|5|5|on".
std::string Stored(const rules::Settings& settings) {
  // A dash stands for a table without the key. The last part shows only whether the bool table has
  // the key, not its value.
  std::string stored = settings.HasString("a") ? settings.GetString("a") : "-";
  stored += settings.HasInt("a") ? "|" + std::to_string(settings.GetInt("a")) : "|-";
  stored += settings.HasFloat("a") ? "|" + std::to_string(settings.GetFloat("a")) : "|-";
  return stored + (settings.HasBool("a") ? "|on" : "|-");
}

rules::ModelDocuments Documents(const std::map<std::string, std::string>& texts) {
  rules::ModelDocuments documents;
  for (size_t i = 0; i < documents.size(); ++i) {
    const auto text = texts.find(rules::modelDocumentNames[i]);
    // Documents that a case doesn't mention become empty objects, so that only the given texts can
    // cause a refusal.
    documents[i] = text == texts.end() ? "{}" : text->second;
  }
  return documents;
}

// Returns the message of the error, or an empty string if the model was accepted, which then fails
// the searches for a reason.
std::string Refusal(const std::map<std::string, std::string>& texts) {
  try {
    rules::ReadModel(Documents(texts));
  } catch (const std::runtime_error& error) {
    return error.what();
  }
  return "";
}

}  // namespace

TEST_CASE("a value is stored under each type that it can be read as") {
  // The number 3000000000 is too large for an int and is kept as string and float only. The text "
  // 1,200 " reads as a float despite its spaces and comma, but not as an int. 1e20 shows the
  // nearest value that a float can hold.
  const std::pair<const char*, const char*> cases[] = {
      {"5", "5|5|5.000000|on"},
      {"0", "0|0|0.000000|-"},
      {"-3", "-3|-3|-3.000000|on"},
      {"0.25", "0.25|-|0.250000|-"},
      {"30.5", "30.5|-|30.500000|-"},
      {"1.0", "1|1|1.000000|on"},
      {"3000000000", "3000000000|-|3000000000.000000|-"},
      {"1e20", "1E+20|-|100000002004087734272.000000|-"},
      {"0.00001", "1E-05|-|0.000010|-"},
      {"true", "True|-|-|on"},
      {"false", "False|-|-|-"},
      {R"("12")", "12|12|12.000000|on"},
      {R"(" 1,200 ")", " 1,200 |-|1200.000000|on"},
      {R"("TRUE")", "TRUE|-|-|on"},
      {R"("1.2.3")", "1.2.3|-|-|-"},
      {R"("nan")", "nan|-|-|-"},
      {R"("")", "|-|-|-"},
      {R"("abc")", "abc|-|-|-"},
      {R"({"a": 1})", "object|-|-|-"},
      {"null", "-|-|-|-"},
  };
  for (const auto& [value, stored] : cases) {
    CAPTURE(value);
    CHECK(Stored(Parse(std::string(R"({"a": )") + value + "}")) == stored);
  }
}

TEST_CASE("a switch that is on by default can't be switched off") {
  // Only true values get into the bool table. A 0 leaves no entry there, so the caller's default
  // of true comes back.
  CHECK(Parse(R"({"a": 0})").GetBool("a", true));
}

TEST_CASE("what is no object is described, not stored") {
  // The description goes through the list recursively, and each level of nesting puts one more
  // dash before its lines.
  CHECK_THROWS_WITH(Parse("[1, [true]]"),
      "Tried to parse invalid JSON: main element isn't Dictionary<string,object>! It's list / "
      "type: list\n data type: list value: list\n it's a list with length: 2\n - data type: whole "
      "number value: 1\n - data type: list value: list\n - it's a list with length: 1\n - - data "
      "type: boolean value: True");
}

TEST_CASE("the model's later documents win") {
  // The order of the model's document names decides who wins, not the order in this map, which
  // sorts its keys anyway.
  const rules::Settings model = rules::ReadModel(Documents({
      {"boosters", R"({"price": 1, "kept": 2, "type": 3, "alone": 4})"},
      {"shop", R"({"price": 10, "kept": null})"},
      {"powerUpAnimation", R"({"price": 100, "type": "text"})"},
  }));

  CHECK(model.GetInt("price") == 100);
  // A null in a later document stores nothing and leaves the earlier value in place.
  CHECK(model.GetInt("kept") == 2);
  CHECK(model.GetInt("alone") == 4);
  CHECK(model.GetString("type") == "text");
  CHECK_FALSE(model.HasInt("type"));  // nothing is left of the earlier value
}

TEST_CASE("one bad document refuses the whole model, by name") {
  const std::pair<const char*, const char*> cases[] = {
      {"", "can't be read"},
      {"{", "can't be read"},
      {"[]", "is no JSON object"},
      {R"({"a": 1, "a": 1})", R"(the key "a" stands twice)"},
      {R"({"inner": {"a": 1, "a": 1}})", R"(the key "a" stands twice)"},
  };
  for (const auto& [text, reason] : cases) {
    CAPTURE(text);
    const std::string refusal = Refusal({{"shop", text}});
    CHECK(refusal.find(R"(document "shop")") != std::string::npos);
    CHECK(refusal.find(reason) != std::string::npos);
  }
  // A hundred thousand open brackets must end in a message instead of using up the stack.
  CHECK(Refusal({{"shop", std::string(100000, '[')}}).find("too deeply") != std::string::npos);
}

TEST_CASE("texts with a double key take the later one") {
  CHECK(Stored(Parse(R"({"a": 5, "b": 1, "a": "five"})")) == "five|-|-|-");
}

TEST_CASE("settings are listed by table, and the listing can be narrowed") {
  rules::Settings settings = Parse(R"({"level.price": 100000, "name": "Pond", "wind": true})");
  // The tables come in a fixed order, so a key appears once for each table that holds it. The
  // number is written out in full as 100000, not as 1E+05.
  CHECK(settings.ToString() ==
        "level.price : 100000 (string)\nname : Pond (string)\nwind : True (string)\n"
        "level.price : 100000 (int)\nlevel.price : 100000 (float)\n"
        "level.price : True (bool)\nwind : True (bool)\n");
  // The first list leaves out keys that contain one of its words, the second picks the tables, and
  // both ignore case. The narrowed listing has no line break at its end.
  CHECK(settings.ToString({"PRICE"}, {"string", "Bool"}) ==
        "name : Pond (string)\nwind : True (string)\nwind : True (bool)");
  CHECK(settings.ToString({}, {"nowhere"}).empty());
}

TEST_CASE("settings take over from others what they are asked to") {
  rules::Settings settings = Parse(R"({"a": "old", "b": "own"})");
  const rules::Settings others = Parse(R"({"a": "new", "c": "added"})");

  rules::Settings overridden = settings.ShallowCopy();
  // Overriding replaces only keys that are already there, so "c" stays out, while appending below
  // brings it in as well.
  overridden.OverrideWithSettingsFrom(others);
  CHECK(overridden.ToString() == "a : new (string)\nb : own (string)\n");

  settings.AppendSettingsFrom(others);
  CHECK(settings.ToString() == "a : new (string)\nb : own (string)\nc : added (string)\n");

  settings.DeleteKey("a");
  CHECK(settings.GetString("c") == "added");
  CHECK_FALSE(settings.HasKey("a"));
  CHECK(settings.GetStringsMatching("b").Find("b"));
}

TEST_CASE("settings made from a record write into it") {
  const auto record = rules::Settings().ToSerializableSettings();
  // The settings are a temporary and gone after this line. The value is still found in the record
  // because both share the same table.
  rules::Settings::FromSerializableSettings(record).SetInt("a", 5);
  CHECK(*record.ints->Find("a") == 5);
}
