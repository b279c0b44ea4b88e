/*
 * Takes described types through JSON, XML, object snapshots and component copies, and checks what
 * survives. The small records and components declared first are the material: their descriptions
 * name the fields that the library reads and writes. Results are mostly compared as JSON text,
 * which covers all described fields at once and shows defaults and conversions as well. Tests that
 * use assets, templates or scene objects create a TestApp before them and register their content
 * before it is asked for.
 */
#include "TestApp.h"
#include "engine/Animator.h"
#include "engine/AnimatorController.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Widget.h"
#include "library/CopyComponents.h"
#include "library/JSONHelper.h"
#include "library/SceneObjectSerialized.h"
#include "library/SerializableDictionary.h"
#include "library/TypesExtension.h"
#include "library/XMLSerializationExtensions.h"

namespace {

// A seed must be given its kind: leaving the key out is an error, while an explicit null passes
// and becomes an empty string. The count may be left out and is then 0.
struct Seed {
  RECORD(Seed)
  std::string kind;
  int count = 0;
};
DESCRIBE_RECORD(Seed, kind, count)
const Required seedNeeds(Seed::type, "kind");

struct Bed {
  RECORD(Bed)
  float width = 1;
  bool isWatered = false;
  std::vector<Seed> seeds;
  std::map<std::string, int> prices;
};
DESCRIBE_RECORD(Bed, width, isWatered, seeds, prices)

struct Shelf {
  RECORD(Shelf)
  SerializableDictionary<int, std::string> jars;
  // The keys are references to assets, written in JSON as the name of the asset.
  SerializableDictionary<Ref<AnimatorController>, int> tools;
  SerializableSet<int> numbers;
};
DESCRIBE_RECORD(Shelf, jars, tools, numbers)

class Pot : public Component {
  COMPONENT(Pot, Component)

 public:
  int size = 1;
  std::string plant;
};
DESCRIBE(Pot, size, plant)

class PaintedPot : public Pot {
  COMPONENT(PaintedPot, Pot)

 public:
  std::string colour;
};
// Names only the field that this class adds. Those of Pot belong to Pot's own description, a
// difference that decides below what AddComponent copies.
DESCRIBE(PaintedPot, colour)

class Vase : public Component {
  COMPONENT(Vase, Component)

 public:
  std::string plant, size;  // the latter is a number elsewhere
};
DESCRIBE(Vase, plant, size)

}  // namespace

TEST_CASE("JSON that others have written fills described records") {
  const struct {
    std::string json, result;  // as content would have it, or the error
  } cases[] = {
      {R"({"width": "2.5", "unknown": [1], "seeds": [{"kind": 7, "count": "12"}]})",
          R"({"width":2.5,"isWatered":false,"seeds":[{"kind":"7","count":12}],"prices":{}})"},
      {R"({"width": 3, "seeds": {}, "prices": []})",
          R"({"width":3.0,"isWatered":false,"seeds":[],"prices":{}})"},
      {R"({"seeds": [{"kind": null, "count": 4.0}], "prices": {"a b": 2}})",
          R"({"width":1.0,"isWatered":false,"seeds":[{"kind":"","count":4}],"prices":{"a b":2}})"},
      {"null", R"({"width":1.0,"isWatered":false,"seeds":[],"prices":{}})"},
      {R"({"seeds": [{"count": 1}]})", "Class Seed required field kind cannot be defined."},
      {R"({"isWatered": 1})", "JSON.isWatered: Cannot convert number to true or false"},
      {R"({"seeds": [{"kind": "a", "count": 4.5}]})",
          "JSON.seeds[0].count: Cannot convert number to a whole number"},
      {R"({"seeds": "a"})", "JSON.seeds: Cannot convert string to a list"},
      {R"({"width": null})", "JSON.width: Cannot convert null to a number"},
      {R"({"seeds": [{"kind": "a", "count": 4294967296}]})",
          "JSON.seeds[0].count: 4294967296 is too large"},
  };
  // The good cases show what is tolerated: numbers in quotes, a number for a string, unknown keys,
  // 4.0 for a whole number, and {} or [] for an empty list or map. The others must fail with the
  // exact path of the wrong value, such as JSON.seeds[0].count.
  for (const auto& expected : cases) {
    CAPTURE(expected.json);
    std::string result;
    try {
      // Writing the record out again makes fields visible that the input left out, such as width,
      // which stays 1.0.
      result = ToJson(JSONHelper::Deserialize<Bed>(expected.json));
    } catch (const DeserializationConstraintException& error) {
      result = error.what();
    } catch (const DeserializationException& error) {
      result = error.what();
    }
    CHECK(result == expected.result);
  }
}

TEST_CASE("JSON for people has a line for each field, and can be read again") {
  // The first kind holds quotes, a line break and a backslash, so that the text is only right if
  // all three are escaped.
  const std::vector<Seed> seeds{{"\"wild\"\n\\", 2}, {"rose", 1}};
  const std::string text = JSONHelper::ToJSON("seeds", seeds, 1);
  CHECK(text ==
        "\t\"seeds\" : [\n\t\t{\n\t\t\t\"kind\" : \"\\\"wild\\\"\\n\\\\\",\n\t\t\t\"count\" : "
        "2\n\t\t},\n"
        "\t\t{\n\t\t\t\"kind\" : \"rose\",\n\t\t\t\"count\" : 1\n\t\t}\n\t]");
  // ToJSON gives a named field without braces around it, so it takes a pair of them to make an
  // object that can be read.
  CHECK(JSONHelper::Deserialize<Bed>("{" + text + "}").seeds[0].kind == seeds[0].kind);

  // A bare list is wrapped in an object under the key Items, and FromJson expects the same
  // wrapping.
  CHECK(JSONHelper::ToJson(std::vector{3, 4}) == R"({"Items":[3,4]})");
  CHECK(JSONHelper::FromJson<int>(R"({"Items":[3,4]})") == std::vector{3, 4});
}

TEST_CASE("dictionaries and sets are written as lists") {
  TestApp app;
  // Has to be there before the shelf is read, as the keys of tools refer to it by name.
  app.Add("assets/Spade", R"({ "AnimatorController": { "states": { "A": {} } } })");
  Shelf shelf;
  FromJson(R"({ "jars": { "keysItems": [7, 3, 7, 9], "valueItems": ["a", "b", "c"] },
                "tools": { "keysItems": ["Spade", null, "Spade"], "valueItems": [1, 2, 3] },
                "numbers": { "setItems": [2, 1, 2] } })",
      "Shelf", shelf);
  // In jars the second 7 replaces "a" with "c" but keeps the first place, and 9 is dropped because
  // it has no value. In tools, Spade keeps 1, and nothing after it leaves a trace. The set holds 2
  // once.
  CHECK(ToJson(shelf) == R"({"jars":{"keysItems":[7,3],"valueItems":["c","b"]},)"
                         R"("tools":{"keysItems":["Spade"],"valueItems":[1]},)"
                         R"("numbers":{"setItems":[1,2]}})");
  // Both ways of adding refuse a key that is taken, one by its result and one by throwing, and the
  // old value stays.
  CHECK_FALSE(shelf.jars.AddIfCan(3, "d"));
  CHECK_THROWS_AS(shelf.jars.Add(3, "d"), std::invalid_argument);
  CHECK(shelf.jars[3] == "b");
}

TEST_CASE("described values come back from XML, also from files") {
  using Xml = XMLSerializationExtensions;
  TestApp app;
  // Outer spaces, angle brackets, an ampersand and quotes have to survive the markup, and so does
  // an empty string.
  Bed bed{2.5f, true, {{" <rose> & \"thorn\" ", 3}, {"", 0}}, {{"rose", 4}}};
  const std::string text = Xml::XMLSerialize_ToString(bed);
  CHECK(text.starts_with("<?xml version=\"1.0\"?>"));
  CHECK(ToJson(*Xml::XMLDeserialize_ToObject<Bed>(text)) == ToJson(bed));
  CHECK(ToJson(*Xml::XMLDeserialize_ToObject<Bed>(Xml::XMLSerialize_ToArray(bed))) == ToJson(bed));
  CHECK(Xml::XMLSerialize_ToString(0).empty());
  // Empty text gives no value, whereas text that breaks off inside a tag throws.
  CHECK_FALSE(Xml::XMLDeserialize_ToObject<Bed>("").has_value());
  CHECK_THROWS_AS(Xml::XMLDeserialize_ToObject<Bed>("<value"), std::runtime_error);

  // Mind the order of the names: saving takes the folder before the file, loading the file before
  // the folder.
  Xml::XMLSerialize_AndSaveToPersistentDataPath(bed, "beds", "first.xml");
  CHECK(Xml::XMLDeserialize_AndLoadFromPersistentDataPath<Bed>("first.xml", "beds")->width == 2.5f);
  CHECK_FALSE(Xml::XMLDeserialize_AndLoadFrom<Bed>(app.files.data.path / "none.xml").has_value());
}

TEST_CASE("a tree of objects is built again from its texts") {
  TestApp app;
  app.Add("assets/Wave", R"({ "AnimatorController": { "states": { "A": {} } } })");
  app.Add("templates/Sign", R"({ "name": "Sign", "Widget": { "size": [200, 100] }, "children": [
      { "name": "Frog", "position": [-24, 6, 2], "angles": [0, 0, 90], "scale": [2, 2, 2],
        "Widget": { "anchors": "TopRight", "size": [66, 44] },
        "Animator": { "controller": "Wave" }, "Button": {} } ] })");
  const SceneObject& sign = app.Make<Widget>("Sign").Owner();
  const SceneObjectSerialized snapshot(sign);

  SceneObject& copy = SceneObject::Create("Copy");
  ObjectDeserializator::DeserializeObject(snapshot, copy);
  CHECK(ToJson(SceneObjectSerialized(copy)) == ToJson(snapshot));
  // The right edge of the sign, 200 wide, is 100 from its centre, and the frog is placed 24 to the
  // left of that: 100 - 24 = 76.
  CHECK(copy.At("Frog")->WorldPosition().x == doctest::Approx(76));
  CHECK_FALSE(copy.At("Frog")->Find<Button>());  // it is never recorded

  // The fields of the component are a JSON text inside the JSON, hence the escaped quotes.
  ObjectDeserializator::DeserializeComponent(
      R"({"type": "CanvasGroup", "json": "{\"alpha\": 0.5}"})", copy);
  CHECK(copy.Get<CanvasGroup>().alpha == 0.5f);
  // Frog is the name of an object here and not of a component type, so it cannot be added.
  CHECK_THROWS_AS(
      ObjectDeserializator::DeserializeComponent(R"({"type": "Frog"})", copy), std::runtime_error);
}

TEST_CASE("components are copied by the names of their fields") {
  TestApp app;
  auto& painted = app.Make<PaintedPot>();
  painted.size = 3;
  painted.plant = "rose";
  painted.colour = "red";

  SceneObject& shelf = SceneObject::Create("Shelf");
  shelf.Add<PaintedPot>().colour = "blue";
  CopyComponents::CopySceneObjectComponents(painted.Owner(), shelf);
  // The shelf had a PaintedPot already. It is filled with the copied values, the inherited size
  // included, and no second one is added.
  CHECK(shelf.Components().size() == 1);
  CHECK(shelf.name == "Shelf");
  CHECK(shelf.Get<PaintedPot>().size == 3);
  CHECK(shelf.Get<PaintedPot>().colour == "red");

  auto& vase = app.Make<Vase>();
  vase.size = "tall";
  CopyComponents::CopyFields(painted, vase);
  // A field is copied if both its name and its type match. Plant is a string in both classes, but
  // size is a number in one and a string in the other, so the vase keeps "tall".
  CHECK(vase.plant == "rose");
  CHECK(vase.size == "tall");

  // Copying onto a component of another type is refused with a null pointer.
  CHECK(CopyComponents::GetCopyOf(vase, painted) == nullptr);
  const PaintedPot* own = CopyComponents::AddComponent(SceneObject::Create("Table"), painted);
  CHECK(own->colour == "red");
  CHECK(own->size == 1);  // that is its base's

  // Depth counts the type itself, so the root of the hierarchy is at 1.
  CHECK(TypesExtension::GetDepthOfInheritance(Object::type) == 1);
  CHECK(TypesExtension::TypeHierarchy(PaintedPot::type) ==
        std::vector<const Type*>{&PaintedPot::type, &Pot::type, &Component::type, &Object::type});
}
