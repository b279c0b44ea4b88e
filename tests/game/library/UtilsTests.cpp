/*
 * Pins down how the helper libraries behave, above all at their edges: empty lists, missing
 * values, texts out of range and objects that change while they are walked. The first part works
 * on plain values, the later part on scene objects, spawned copies, sprite bounds and meshes.
 * Sequences are turned into text by Told, which is also what limits the endless ones. Tests that
 * build scene objects make a TestApp first, and some step it to let a frame end.
 */
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <unordered_set>

#include "TestApp.h"
#include "engine/Camera.h"
#include "engine/Material.h"
#include "engine/Picture.h"
#include "engine/Pixels.h"
#include "engine/Scenes.h"
#include "engine/Sprite.h"
#include "framework/Response.h"
#include "library/DictionaryExtensions.h"
#include "library/EngineExtensions.h"
#include "library/Enumerators.h"
#include "library/FileExtensions.h"
#include "library/FloatArrayExtensions.h"
#include "library/GenericExtensions.h"
#include "library/Hash.h"
#include "library/ImageFileLoader.h"
#include "library/ListExtensions.h"
#include "library/MathExtensions.h"
#include "library/MaybeMonad.h"
#include "library/MeshCombiner.h"
#include "library/MinMax.h"
#include "library/Misc.h"
#include "library/Money.h"
#include "library/ObjectExtensions.h"
#include "library/QueueExtension.h"
#include "library/RectExtensions.h"
#include "library/RenderersBounds.h"
#include "library/SceneObjectExtensions.h"
#include "library/SequenceExtensions.h"
#include "library/SpawningExtensions.h"
#include "library/StringExtensions.h"
#include "library/TransformExtensions.h"
#include "library/VectorExtensionMethods.h"
#include "sound/AudioRepository.h"

namespace {

using Lists = ListExtensions;
using Maps = DictionaryExtensions;
using Sequences = SequenceExtensions;
using Strings = StringExtensions;
using Trees = TransformExtensions;
using Vectors = VectorExtensionMethods;

// "1 2 3", at most so many of them.
std::string Told(auto&& elements, int most = 10) {
  std::ostringstream told;
  for (auto&& element : elements) {
    // The limit is looked at after an element has been fetched, so one more is reached than is
    // written. With a limit of 2, a third element is produced and then dropped.
    if (most-- == 0) break;
    // The position is zero until something has been written, which keeps a space from coming
    // first.
    told << (told.tellp() ? " " : "") << element;
  }
  return told.str();
}

bool IsOdd(int number) { return number % 2 == 1; }

}  // namespace

TEST_CASE("a seed brings back the order of a list") {
  // The order follows from the draws alone: one for each element but the last.
  const std::vector<int> sorted{0, 1, 2, 3, 4, 5, 6, 7};
  for (const int seed : {1, 2, 2026}) {
    CAPTURE(seed);
    std::vector<int> list = sorted, expected = sorted;
    // Two generators with one seed give the same draws: one feeds the library, the other the plain
    // loop below.
    DeterministicRNG chance(seed), same(seed);
    ListExtensions::Shuffle(list, chance);
    // Swaps a drawn element with the last of those left, for 8 down to 2. The upper bound of Next
    // is exclusive, or the index could be 8.
    for (int left = 8; left > 1; --left)
      std::swap(expected[same.Next(0, left)], expected[left - 1]);
    CHECK(list == expected);
    // If the next draws agree too, the shuffle has used as many draws as the loop, and whatever
    // draws after it stays repeatable.
    CHECK(chance.NextUInt32() == same.NextUInt32());
  }
}

TEST_CASE("lists, queues and maps answer also when they are empty") {
  TestApp app;
  std::vector<int> list;
  CHECK(Lists::IsNullOrEmpty(list));
  CHECK(Lists::IsNullOrEmpty(static_cast<std::map<int, int>*>(nullptr)));
  // Reading from an empty list gives the default value, but removing from one throws.
  CHECK(Lists::GetLastItem(list) == 0);
  CHECK(Lists::GetRandomItem(list) == 0);
  CHECK_THROWS_AS(Lists::GetAndRemoveRandomItem(list), std::out_of_range);

  Lists::AddMultiple(list, 5, 15, 7, 25);
  CHECK_FALSE(Lists::IsNullOrEmpty(&list));
  // The last digit is the key here. The numbers 5, 15 and 25 share one, and the first of them is
  // kept.
  CHECK(Told(Lists::RemoveDuplicates(list, [](int number) { return number % 10; })) == "5 7");
  const int taken = Lists::GetAndRemoveRandomItem(list);
  // Three of four are left, so RemoveDuplicates has not touched the list itself.
  CHECK(list.size() == 3);
  CHECK(std::ranges::count(list, taken) == 0);

  std::queue<int> queue;
  QueueExtension::EnqueueRange(queue, GenericExtensions::AsList(3));
  CHECK(Lists::DequeueOrNull(queue) == 3);
  CHECK(GenericExtensions::IsTNull(Lists::DequeueOrNull(queue)));

  std::map<std::string, int> map;
  CHECK(Maps::AddIfNotExists(map, "gold", 3));
  CHECK_FALSE(Maps::AddIfNotExists(map, "gold", 9));
  // The refused 9 has left the 3 in place, so adding -1 gives 2. A key that is absent, as silver
  // is below, starts with the amount itself.
  Maps::AddToValueOrCreate(map, "gold", -1);
  Maps::AddToValueOrCreate(map, "silver", 4);
  Maps::AddOrReplace(map, "silver", 5);
  CHECK(Maps::GetValue(map, "gold", 0) == 2);
  CHECK(Maps::GetValue(map, "silver") == 5);
  CHECK(Maps::GetValue(map, "tin", 7) == 7);
  // Asking for tin with a fallback has not put it into the map.
  CHECK(map.size() == 2);
}

TEST_CASE("sequences run for the elements that are reached, and anew for each walk") {
  TestApp app;
  const std::vector<int> list{1, 2, 3, 4, 5};
  int calls = 0;
  auto counted = Sequences::Do(list, [&](int) { ++calls; });
  CHECK(Told(counted, 2) == "1 2");
  // Do runs its action when an element is reached and not when the sequence is made. Told fetched
  // a third element before it stopped, and the full walk below starts anew and adds five calls: 3
  // + 5 = 8.
  CHECK(calls == 3);
  CHECK(Told(counted) == "1 2 3 4 5");
  CHECK(calls == 8);

  // Ends with the shorter of the two lists.
  CHECK(Told(Sequences::Combine(list, std::vector{10, 20, 30}, std::plus())) == "11 22 33");
  // Only the key decides: 1 is the first odd number and 2 the first even one, and the rest repeat
  // these keys.
  CHECK(Told(Sequences::Distinct(list, IsOdd)) == "1 2");
  // The element that meets the condition is left out. As 1 is odd, the next line gets nothing at
  // all.
  CHECK(Told(Sequences::TakeUntil(list, [](int number) { return number > 2; })) == "1 2");
  CHECK(Told(Sequences::TakeUntil(list, IsOdd)).empty());
  CHECK(Told(Sequences::Single("ho", 3)) == "ho ho ho");

  int repeats = 0;
  // The action runs again as long as the count is odd, so an element costs two calls and five cost
  // 10. Each element is still passed on once.
  auto twice = Sequences::DoWhile(
      list, [&](int) { ++repeats; }, [&] { return repeats % 2 == 1; });
  CHECK(Told(twice) == "1 2 3 4 5");
  CHECK(repeats == 10);

  auto next = list.begin();
  // This sequence moves the iterator it was given and does not start anew. The loop below uses up
  // 1 and 2, so the next walk goes on with 3.
  auto rest = Sequences::FromEnumerator(next, list.end());
  for (const int number : rest) {
    if (number == 2) break;
  }
  CHECK(Told(rest) == "3 4 5");

  int left = 3;
  // An empty optional ends the sequence.
  auto countdown = [&] { return left > 0 ? std::optional(left--) : std::nullopt; };
  CHECK(Told(Sequences::Generate(countdown)) == "3 2 1");

  std::set<int> shuffled;
  for (const int number : Sequences::Shuffle(list)) shuffled.insert(number);
  CHECK(shuffled.size() == 5);

  auto lent = std::make_shared<int>(1);
  const std::weak_ptr<int> watch = lent;
  // The sequence takes over the only owner of the number and lives as long as the loop, so the
  // number is gone right after it.
  for (const auto& used : Sequences::UseDisposible(std::move(lent))) CHECK(*used == 1);
  CHECK(watch.expired());
}

TEST_CASE("endless lists see what is added, and chance never stays in place") {
  TestApp app;
  std::vector<int> list{1, 2};
  CHECK(Told(Enumerators::Loop(list), 5) == "1 2 1 2 1");
  // With two elements there is one choice at each step. The first element counts as the previous
  // one at the start, so 2 comes first.
  CHECK(Told(Enumerators::RandomButNotPrevious(list), 5) == "2 1 2 1 2");
  auto loop = Enumerators::Loop(list);
  auto walk = loop.begin();
  ++walk;
  // The vector may move its elements when it grows, so a walk must not hold on to their old
  // places. The walk stood at 2 and finds the new 3 instead of going back to 1.
  list.push_back(3);
  CHECK(*++walk == 3);

  list = {7};
  // A lone element has to follow itself.
  CHECK(Told(Enumerators::RandomButNotPrevious(list), 3) == "7 7 7");
  list.clear();
  // Without an error, a loop over nothing would never come to an element or an end.
  CHECK_THROWS_AS(Told(Enumerators::Loop(list)), std::out_of_range);
}

TEST_CASE("steps on what is missing do nothing") {
  const auto twice = [](int number) { return 2 * number; };
  std::optional<int> five = 5, none;
  int calls = 0;
  const auto count = [&](int) { ++calls; };
  CHECK(MaybeMonad::Do(five, count) == 5);
  CHECK(MaybeMonad::Do(none, count) == none);
  CHECK(calls == 1);
  // If keeps the value when the condition holds and Unless when it does not; otherwise the result
  // is empty.
  CHECK(MaybeMonad::If(five, IsOdd) == 5);
  CHECK(MaybeMonad::Unless(five, IsOdd) == none);
  CHECK(MaybeMonad::With(five, twice) == 10);
  CHECK(MaybeMonad::IfNotNull(none, twice) == 0);
  CHECK(MaybeMonad::Return(none, twice, 3) == 3);
  // The fallback may be a function, which is given the missing value itself. That is empty here,
  // hence 4.
  CHECK(MaybeMonad::Return(none, twice, [](const auto& missing) { return missing ? 1 : 4; }) == 4);
}

TEST_CASE("objects are asked for their type, and cloned") {
  TestApp app;
  AudioRepository sounds;
  sounds.configs = {{.key = "bell"}};
  const AnyRef object(sounds);
  CHECK(ObjectExtensions::IsA<Asset>(object));
  CHECK(ObjectExtensions::IsNotA<Component>(object));
  // An empty reference is of no type, so IsNotA holds for it.
  CHECK(ObjectExtensions::IsNotA<Asset>(AnyRef()));
  CHECK_FALSE(ObjectExtensions::HasValue(AnyRef()));

  const auto clone = ObjectExtensions::Clone(&sounds);
  sounds.configs.clear();
  // The clone has its own list of configs, which clearing the original does not reach.
  CHECK(clone->configs.at(0).key == "bell");
  CHECK_FALSE(ObjectExtensions::Clone<AudioRepository>(nullptr));
}

TEST_CASE("texts are cut and split") {
  const struct {
    std::string text;
    int start, end;
    std::string part;
  } cuts[] = {{"abcdef", 1, 3, "bc"}, {"abcdef", 1, 10, "bcde"}, {"abcdef", 1, 6, "bcde"},
      {"abc", 3, 5, ""}, {"", 0, 5, ""}};
  // The start is included and the end is not. An end past the last index is set back to that
  // index, so both 10 and 6 become 5 in "abcdef" and the f is left out.
  for (const auto& [text, start, end, part] : cuts) {
    CAPTURE(text);
    CAPTURE(end);
    CHECK(Strings::SubstringFromXToY(text, start, end) == part);
  }
  CHECK_THROWS_AS(Strings::SubstringFromXToY("abc", 2, 1), std::out_of_range);

  using Parts = std::vector<std::string>;
  // Empty parts between or beside separators are kept, while an empty text has no parts at all.
  CHECK(Strings::SplitToList("a,,b", ',') == Parts{"a", "", "b"});
  CHECK(Strings::SplitToList(",", ',') == Parts{"", ""});
  CHECK(Strings::SplitToList("", ',').empty());
  // A run of white space becomes a single dot.
  CHECK(Misc::CustomNameToKey("Big  Red\tbox") == "big.red.box");
}

TEST_CASE("texts are stored behind a byte-order mark") {
  CHECK(EngineExtensions::EngineStringToBytes("ä") == "\xEF\xBB\xBF\xC3\xA4");
  CHECK(EngineExtensions::EngineBytesToString("\xEF\xBB\xBF\xC3\xA4") == "ä");
  // Text without the mark is read as it is.
  CHECK(EngineExtensions::EngineBytesToString("ä") == "ä");
  CHECK(EngineExtensions::EngineStringToBytes("").empty());
  // The hash is taken over ASCII, where a letter that does not fit becomes a question mark.
  CHECK(Hash::CalculateMD5Hash("gärten") == Hash::CalculateMD5Hash("g?rten"));
  CHECK(Hash::CalculateMD5Hash("") == "d41d8cd98f00b204e9800998ecf8427e");
}

TEST_CASE("colours are read from their digits") {
  const struct {
    std::string hex;
    Color color;
  } cases[] = {{"#FF000080", {1, 0, 0, 128 / 255.0f}}, {"00ff00", {0, 1, 0}}, {"12345", {1, 0, 1}},
      {"#0000FF7", {0, 0, 1}}};
  // Eight digits carry alpha last: 80 is 128 of 255. Five digits without a sign give magenta, and
  // a seventh digit is ignored.
  for (const auto& [hex, color] : cases) {
    CAPTURE(hex);
    CHECK(Misc::HexToColor(hex) == color);
  }
  CHECK_THROWS(Misc::HexToColor("#12345"));
  CHECK_THROWS(Misc::HexToColor("no colour"));
}

TEST_CASE("money is rounded to cents, halves away from zero") {
  // The cases need true decimal arithmetic: as a double, 1.005 lies just below the half and would
  // round down, and the longest number has more digits than a double can hold. Rounding -0.004
  // must not leave a minus sign before the zero.
  const std::pair<const char*, const char*> cases[] = {{"1.005", "1.01"}, {"-1.005", "-1.01"},
      {"2.5", "2.5"}, {"-0.004", "0"}, {"0.05", "0.05"},
      {"12345678901234567890123456.785", "12345678901234567890123456.79"}};
  for (const auto& [given, rounded] : cases) {
    CAPTURE(given);
    const Money money = Decimal(given);
    CHECK(money.Value.Text() == rounded);
    CHECK(Decimal(given).Text() == given);
  }
  for (const char* wrong : {"", "-", ".", "1,5", "1.2.3", "--1"}) {
    CAPTURE(wrong);
    CHECK_THROWS_AS(Decimal{wrong}, std::invalid_argument);
  }
}

TEST_CASE("a time stamp is a time of day where the player lives") {
  // POSIX counts hours west of Greenwich as positive, so the minus means east. The C library takes
  // up the change with tzset.
  setenv("TZ", "UTC-2", true);  // two hours east of Greenwich
  tzset();
  using namespace std::chrono_literals;
  CHECK(Misc::UnixTimeStampToDateTime(0).time_since_epoch() == 2h);
  // Fractions are rounded to whole milliseconds: 1999.6 becomes 2000.
  CHECK(Misc::UnixTimeStampToDateTimeDouble(1.9996).time_since_epoch() == 2h + 2000ms);
  // The zone belongs to the whole process and would otherwise reach the tests that run later.
  unsetenv("TZ");
  tzset();
}

TEST_CASE("a dictionary becomes a record, by the names of its fields") {
  const std::map<std::string, std::string> words{{"error_msg", "none"}, {"currency", "coins"}};
  const auto response = Misc::ConvertDictionaryTo<Response>(words);
  CHECK(response.error_msg == "none");
  CHECK(response.currency == "coins");
  // A key that is no field of the record is an error and is not skipped.
  CHECK_THROWS(
      Misc::ConvertDictionaryTo<Response>(std::map<std::string, std::string>{{"hue", ""}}));
}

TEST_CASE("pictures can be loaded from anywhere, or are missing") {
  TestApp app;
  const TemporaryFolder folder;
  const auto file = folder.path / "new/dot.png";
  CHECK_FALSE(ImageFileLoader::LoadTexture(file));
  CHECK_FALSE(Misc::LoadPNG(file));
  // Takes the path of the file and creates the folder around it, which the stream below would not
  // do by itself.
  FileExtensions::CreateDirectoryIfNotExists(file);
  // The stream is a temporary, so the file is written out and closed at the end of this statement,
  // before it is loaded.
  std::ofstream(file, std::ios::binary) << EncodePng(Pixels(3, 2, {1, 0, 0, 1}));
  CHECK(Misc::LoadPNG(file)->Width() == 3);
  // At 10 pixels a unit, 3 x 2 pixels make 0.3 x 0.2 units.
  const auto sprite = ImageFileLoader::LoadNewSprite(file, 10);
  CHECK(sprite->WorldSize() == Vec2(0.3f, 0.2f));
  CHECK(sprite->pivot == Vec2(0));
}

TEST_CASE("vectors and rectangles") {
  // Of two axes equally far from zero the first one wins, and it keeps its sign.
  CHECK(Vectors::FarestAxis({-3, 3, 1}) == -3);
  CHECK(Vectors::FarestAxisAbs({-3, 3, 1}) == 3);
  // The limits hold from above only, so -5 stays.
  CHECK(Vectors::Clamp({5, -5}, 1, 1) == Vec2(1, -5));
  // The product 2500000000 does not fit into an int and wraps around to -1794967296.
  CHECK(Vectors::Cross({50000, 0}, {0, 50000}) == static_cast<int>(2500000000u));
  CHECK(Vectors::Valid(Vectors::DiffEveryAxis({1, 2, 3}, {1, 0, 1})) == Vec3(0));
  // The line runs through (1, 1, 0) along the direction (0, 2, 0), whose length does not matter.
  // The nearest point to (3, 4, 0) keeps the line's x and takes the point's y.
  CHECK(Vectors::NearestPointOnLine({0, 2, 0}, {3, 4, 0}, {1, 1, 0}) == Vec3(1, 4, 0));

  const std::pair<Vec3, float> directions[] = {
      {{0, 1, 0}, 0}, {{-1, 0, 0}, 90}, {{0, -1, 0}, 180}, {{1, 0, 0}, 270}, {{1, -1, 0}, 225}};
  // Angles are in degrees, from 0 for straight up, and grow counterclockwise: left is 90, right is
  // 270.
  for (const auto& [direction, angle] : directions) {
    CAPTURE(angle);
    CHECK(Vectors::CalculateAngle({5, 5, 5}, Vec3(5) + direction) == doctest::Approx(angle));
  }

  using Comparer = Vectors::Vector3EqualityComparer;
  // Zero and minus zero are equal, so they must have the same hash as well, or the set would hold
  // both.
  const std::unordered_set<Vec3, Comparer, Comparer> places{{0, 1, 2}, {-0.0f, 1, 2}, {0, 2, 1}};
  CHECK(places.size() == 2);

  // Rectangles that do not meet give a negative size: the greater left edge is 2 and the smaller
  // right edge 1, so the width is -1.
  CHECK(RectExtensions::GetOverlappingRect({0, 0, 1, 1}, {2, 0, 1, 1}) == Rect(2, 0, -1, 1));
  CHECK(RectExtensions::GetEdgesCenter({0, 0, 2, 4})[1] == Vec2(2, 2));
  CHECK(RectExtensions::GetCorners({0, 0, 2, 4})[2] == Vec2(0, 4));
  float grid[2][3] = {{1, 2, 3}, {4, 5, 6}};
  CHECK(FloatArrayExtensions::MultiplyScalar(grid, 2)[1][2] == 12);
  MinMax range{5, 2};
  TestApp app;
  const float drawn = range.GetRandom();
  // The ends were given in the wrong order, and drawing has also put them right in the range
  // itself.
  CHECK((drawn >= 2 && drawn <= 5 && range.min == 2));
}

TEST_CASE("relatives in the tree are found by name and path") {
  TestApp app;
  app.Add("templates/Hud", R"tree({ "name": "Hud", "children": [
    { "name": "a(Clone)", "children": [ { "name": "b" } ] },
    { "name": "b", "active": false, "children": [ { "name": "bb" } ] } ] })tree");
  SceneObject& hud = app.State<Content>().Get<Template>("Hud").Instantiate();
  SceneObject& deep = *hud.At("a(Clone)/b");

  CHECK(Trees::GetPath(deep) == "Hud/a(Clone)/b");
  // The flag makes the search overlook "(Clone)" in names, without which the same path finds
  // nothing.
  CHECK(Trees::GetChildByPath(hud, "a/b", true) == &deep);
  CHECK(Trees::GetChildByPath(hud, "a/b") == nullptr);
  CHECK(Trees::GetChildByPath(hud, "a(Clone)\\b") == &deep);
  // Goes down into the first child before looking at the next, so the deeper b is found before the
  // one directly below hud.
  CHECK(Trees::FindChildRecursively(hud, "b") == &deep);
  CHECK(Trees::FindChildrenRecursively(hud, "b").size() == 2);
  // Inactive objects count too: both called b, and bb.
  CHECK(Trees::FindChildrenContainingRecursively(hud, "b").size() == 3);
  CHECK(Trees::FindParentRecursively(deep, "Hud") == &hud);
  CHECK(Trees::FindParentRecursively(deep, "hud") == nullptr);

  Trees::SetLayerRecursively(hud, Layer::Coins);
  CHECK(hud.At("b/bb")->layer == Layer::Coins);
  deep.SetWorldPosition({1, 2, 3});
  Trees::SetPositionZ(deep, 5);
  CHECK(deep.WorldPosition() == Vec3(1, 2, 5));
  CHECK(MathExtensions::DistanceTo(deep, {1, 2, 1}) == 4);

  const Ref<SceneObject> child = hud.Child(0);
  CHECK(SceneObjectExtensions::IsActive(child));
  Trees::DeactivateAllChildren(hud);
  // The child is held by a Ref, which can still be asked after the object is destroyed.
  CHECK_FALSE(SceneObjectExtensions::IsActive(child));
  Trees::DestroyAllChildren(hud);
  CHECK(hud.ChildCount() == 2);  // until the frame ends
  CHECK_FALSE(SceneObjectExtensions::IsActive(child));
  // Ends the frame even though no time passes, and this is when destroyed children are really
  // taken out.
  app.Step(0);
  CHECK(hud.ChildCount() == 0);
}

namespace {

// Goes back to its pool when it is switched off, and leaves a trace when it is destroyed.
class Firefly : public Component {
  COMPONENT(Firefly, Component)

  void OnDisable() override {
    // Takes the object out of its parent's list while that list is being worked through. An object
    // being destroyed is not moved, or it would end up in the pool.
    if (pool && Owner().Alive()) Owner().SetParent(pool.Get());
  }
  void OnDestroy() override {
    // Makes the parent's list grow by 20 during the destruction of its children.
    for (int i = 0; i < 20; ++i) SceneObject::Create("Spark", Owner().Parent());
  }

 public:
  Ref<SceneObject> pool;
};
DESCRIBE(Firefly)

}  // namespace

TEST_CASE("children may leave or bring others while all are told to go") {
  TestApp app;
  SceneObject &lamp = SceneObject::Create("Lamp"), &pool = SceneObject::Create("Pool");
  const auto addFireflies = [&](Ref<SceneObject> home) {
    for (int i = 0; i < 3; ++i) SceneObject::Create("Firefly", &lamp).Add<Firefly>().pool = home;
  };

  addFireflies(pool);
  Trees::DeactivateAllChildren(lamp);
  CHECK(lamp.ChildCount() == 0);
  CHECK(pool.ChildCount() == 3);

  // Without a pool the fireflies stay under the lamp until they are destroyed. Each of the three
  // leaves 20 sparks, which must survive: 3 * 20 = 60.
  addFireflies(nullptr);
  Trees::DestroyAllChildren(lamp);
  app.Step(0);
  CHECK(lamp.ChildCount() == 60);  // the traces
}

TEST_CASE("what was spawned and given back is used again") {
  TestApp app;
  SceneObject& coin = SceneObject::Create("Coin");
  const auto spawn = [&](float x) {
    return Ref(SpawningExtensions::Spawn(coin, {x, 0, 0}, Quat(1, 0, 0, 0)));
  };
  const auto first = spawn(1), second = spawn(2);
  CHECK(first->name == "Coin (0)");
  CHECK(second->name == "Coin (1)");

  SpawnerPool& pool = *SpawnerBreeder::Get("Coin");
  pool.Despawn(first);
  pool.Despawn(second);
  // Giving the same object back twice must not put it into the pool twice.
  pool.Despawn(second);
  CHECK_FALSE(first->IsActive());
  // Destroyed while it lies in the pool, so the pool has to pass over it and hand out the first
  // coin.
  second->Destroy();
  const auto third = spawn(3);
  CHECK(third == first);
  CHECK(third->IsActive());
  CHECK(third->WorldPosition() == Vec3(3, 0, 0));
  // The pool is empty again, so a new coin is made. Numbers go on from the coins made so far and
  // are not used twice.
  CHECK(spawn(4)->name == "Coin (2)");
}

TEST_CASE("a frame fits around all sprites of an object, wherever it stands") {
  TestApp app;
  app.Add("scenes/Garden", R"({ "children": [
    { "name": "Camera", "tag": "MainCamera", "position": [0, 0, -10], "Camera": {} },
    { "name": "Pond", "position": [2, 1, 0], "children": [
      { "name": "Frog", "position": [1, 0, 0], "angles": [0, 0, 90] },
      { "name": "Newt", "position": [-1, 0, 2] },
      { "name": "Fly", "position": [50, 0, 0], "active": false } ] } ] })");
  App::State<Scenes>().Load("Garden");
  SceneObject& pond = *FindObject("Pond");
  CHECK(RenderersBounds::MaximumBounds(pond).center == Vec3(0));
  // Without any sprite there is nothing to measure, and the box is infinite around zero.
  CHECK(std::isinf(RenderersBounds::MaximumBounds(pond).size.x));

  const std::unique_ptr<Picture> picture = Picture::Of(Texture::FromPixels(Pixels(200, 100, {})));
  for (const char* name : {"Frog", "Newt", "Fly"}) pond.At(name)->Add<Sprite>().picture = *picture;

  // The frog, 2 x 1, lies on its side: from 0.5 to 1.5. The newt reaches from -2 to 0.
  const auto box = RenderersBounds::MaximumBounds(pond);
  // The box is relative to the pond, whose own place does not enter. In x it reaches from -2 to
  // 1.5, which makes the centre -0.25 and the width 3.5; in z it reaches from 0 to 2. The inactive
  // fly at 50 is left out.
  CHECK(glm::distance(box.center, Vec3(-0.25f, 0, 1)) < 1e-4f);
  CHECK(glm::distance(box.size, Vec3(3.5f, 2, 2)) < 1e-4f);

  for (const float factor : {1.0f, 2.0f}) {  // 72 pixels a unit
    const Rect frame = RenderersBounds::Calculate3DElementRectOnUI(pond, Camera::Main(), factor);
    // The box's centre is at x = 2 - 0.25 = 1.75 in the world, and x = 0 is at pixel 640, which
    // gives 766. The factor stretches the frame from 252 to 504 pixels but leaves its centre
    // alone.
    CHECK(frame.Center().x == doctest::Approx(640 + 1.75f * 72));
    CHECK(frame.width == doctest::Approx(3.5f * 72 * factor));
    CHECK(frame.height == doctest::Approx(2 * 72 * factor));
  }
}

TEST_CASE("meshes become one, with a part for each material") {
  TestApp app;
  const std::unique_ptr<Material> clay = std::make_unique<Material>(),
                                  glass = std::make_unique<Material>();
  const Mesh pot = {
      .vertices = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {9, 9, 9}}, .subMeshes = {{0, 1, 2}}};
  const Mesh lamp = {.vertices = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {1, 1, 0}},
      .subMeshes = {{0, 1, 2}, {2, 1, 3}},
      .uv2 = {{0, 0}, {0, 1}, {1, 0}, {1, 1}}};
  SceneObject& place = SceneObject::Create("Place");
  place.position = {5, 0, 0};
  // Materials go with the parts of a mesh by position, so the lamp's first part is glass and its
  // second clay.
  const std::vector<CustomCombineInstance> both = {
      {&pot, {*clay}, place}, {&lamp, {*glass, *clay}, place}};

  const Mesh inWorld = MeshCombiner::CustomCombine(both, true);
  // Parts follow the order in which materials first appear. Clay gathers the pot's triangle and
  // the lamp's second one, and glass comes after. Vertices are copied for each part, so those
  // shared by both lamp triangles appear twice: 3 + 3 + 3 = 9.
  CHECK(inWorld.subMeshes == std::vector<std::vector<int>>{{0, 1, 2, 3, 4, 5}, {6, 7, 8}});
  CHECK(inWorld.vertices.size() == 9);  // the fourth one of the pot is in no triangle
  CHECK(inWorld.vertices[0] == Vec3(5, 0, 0));
  CHECK(inWorld.uv2[0] == Vec2(0));  // the pot has none
  CHECK(inWorld.uv2[5] == Vec2(1));
  // Neither mesh brings normals, so they are worked out from the order of the corners.
  CHECK(inWorld.normals[0] == Vec3(0, 0, -1));
  // A channel that no mesh has stays empty, whereas uv2 is filled up with zeros for the pot
  // because the lamp has it.
  CHECK(inWorld.uv.empty());

  // With false the place is not applied, and the vertices stay where their mesh has them.
  CHECK(MeshCombiner::CustomCombine(both, false).vertices[0] == Vec3(0));
}
