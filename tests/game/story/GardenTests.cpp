/*
 * Checks the garden from its saved JSON up to what stands on the screen. The first tests need no
 * running game; the others start a Visitor or a GardenLoop and look for scene objects by name. To
 * have stored looks drawn afresh, a test hides the garden, destroys its scene and shows it again.
 * The later tests share an island garden whose layout, manager settings and story are built as
 * texts, while its bundle comes with the content, from a TestHost, or not at all.
 */
#include <algorithm>
#include <chrono>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>
#include <thread>

#include "TestLog.h"
#include "engine/Bundle.h"
#include "engine/Screen.h"
#include "engine/TestFinger.h"
#include "game/net/TestHost.h"
#include "game/story/Storyteller.h"
#include "net/ResourcesManager.h"
#include "net/downloads/AssetBundleManager.h"
#include "story/GardenManager.h"
#include "story/dialogue/Character.h"
#include "story/garden/GardenData.h"
#include "story/garden/GardenItemPresser.h"
#include "story/garden/RuntimeGardenElement.h"

TEST_CASE("the saved gardens are the same text on every device") {
  // An empty written means that the text has to come back unchanged. The last two cases use longer
  // keys and the key elements, and both are written with the short keys; a background that is not
  // given becomes null.
  const struct {
    std::string text, written;
  } cases[] = {
      {"{}", "{}"},
      {R"({"garden1":{"cb":null,"ge":[{"id":"gate","di":2},{"id":"b\"q","di":0}]}})", ""},
      {R"({"a":{"cb":"x","ge":[]},"b":{"cb":null,"ge":[]}})", ""},
      {R"({"a": {"currentBackground": null, "gardenElements": [{"id": "di", "decorationIndex": 1}]}})",
          R"({"a":{"cb":null,"ge":[{"id":"di","di":1}]}})"},
      {R"({"a":{"elements":[{"id":"gate","di":1}]}})",
          R"({"a":{"cb":null,"ge":[{"id":"gate","di":1}]}})"},
  };
  for (const auto& expected : cases) {
    const auto gardens = RuntimeGardenDataDictionary::Read(expected.text);
    REQUIRE(gardens);
    CHECK(gardens->Write() == (expected.written.empty() ? expected.text : expected.written));
  }
}

TEST_CASE("a garden that nobody can read stays as it is, and a bad thing in it is left out") {
  TestLog log;
  CHECK_FALSE(RuntimeGardenDataDictionary::Read("["));
  CHECK_FALSE(RuntimeGardenDataDictionary::Read("[]"));
  // The gate has no di, so it is dropped alone, and the pond beside it is kept.
  const auto gardens = RuntimeGardenDataDictionary::Read(
      R"({"a":{"cb":null,"ge":[{"id":"gate"},{"id":"pond","di":1}]}})");
  CHECK(gardens->Write() == R"({"a":{"cb":null,"ge":[{"id":"pond","di":1}]}})");
  // Three lines for three bad inputs: the broken text, the array where an object belongs, and the
  // gate without its di.
  CHECK(std::ranges::count(log.TakeErrors(), '\n') == 3);
}

TEST_CASE("a thing whose look was taken out of the game stands there in its first one") {
  Visitor visitor;
  GardenManager& garden = *Manager::Get<GardenManager>();
  // The gate has no look with the index 99, so the garden has to fall back to index 0, which is
  // look a.
  garden.SetDecoration("gate", 99, false);
  garden.HideGarden();
  // With the scene gone, ShowGarden has to build the things again, and they take their looks from
  // the stored indices.
  FindObject("Garden Scene", true)->Destroy();
  garden.ShowGarden();
  CHECK(FindObject("Gate")->At("a")->IsActive());
  CHECK(visitor.app.logger->TakeErrors().size() == 1);
}

TEST_CASE("a finger that rests on a thing in the garden offers its looks") {
  Visitor visitor;
  GardenManager& garden = *Manager::Get<GardenManager>();
  garden.SetDecoration("gate", 0, false);
  garden.SetDecoration("bench", 0, false);
  garden.HideGarden();
  FindObject("Garden Scene", true)->Destroy();
  garden.ShowGarden();
  visitor.Wait();

  // The finger has to land on the child Hit, which takes the touches for the gate.
  SceneObject& gate = *FindObject("Gate")->At("Hit");
  // Rests one finger on the gate for the given time and lifts it. The last Wait gives the game
  // time to change its screen before a test asks for the place.
  const auto hold = [&](double seconds) {
    TestFinger finger{visitor.app};
    finger.Press(TestFinger::PlaceOf(gate));
    visitor.Wait(seconds);
    finger.Lift();
    visitor.Wait();
  };
  // 0.4 seconds are too short to open the choice of looks, while the 1.5 seconds used below are
  // enough.
  hold(0.4);
  CHECK(visitor.Place() == "MainHubState");

  // The second finger has its own number, 1, so that the game can tell the two apart.
  TestFinger first{visitor.app}, second{visitor.app, 1};
  first.Press(TestFinger::PlaceOf(gate));
  second.Press(TestFinger::PlaceOf(*FindObject("Bench")->At("Hit")));
  // Only the second finger stays, and it rests long enough. It still must not open anything,
  // because it was not alone when it came down.
  first.Lift();
  visitor.Wait(1.5);
  CHECK(visitor.Place() == "MainHubState");  // the second finger came while the first was there
  second.Lift();

  hold(1.5);
  REQUIRE(visitor.Place() == "DecorationState");

  // The buttons stand in the order of the looks, so child 2 shows look c at once, before anything
  // is accepted.
  TestFinger{visitor.app}.Tap(visitor.At("Tray/Buttons").Child(2));
  CHECK(FindObject("Gate")->At("c")->IsActive());
  // Cancel has to undo both the look on the stage and the stored index.
  visitor.Press("Tray/Cancel");
  CHECK(visitor.Place() == "MainHubState");
  CHECK(FindObject("Gate")->At("a")->IsActive());
  CHECK(garden.GetElement("gate")->decorationIndex == 0);

  hold(1.5);
  TestFinger{visitor.app}.Tap(visitor.At("Tray/Buttons").Child(1));
  visitor.Press("Tray/Accept");
  CHECK(garden.GetElement("gate")->decorationIndex == 1);
  // Only the beginning is compared, since more things may follow in the text. Gate stands before
  // bench, as they were set in that order.
  CHECK(garden.GetGardensJson().starts_with(
      R"({"garden1":{"cb":null,"ge":[{"id":"gate","di":1},{"id":"bench","di":0}]})"));
}

TEST_CASE("each thing of the finished garden can be touched somewhere") {
  Visitor visitor;
  GardenManager& garden = *Manager::Get<GardenManager>();
  // Each thing gets its first look, so that the things which cover one another in a finished
  // garden are all there.
  for (const auto& thing : FindAllInWorld<RuntimeGardenElement>()) {
    garden.SetDecoration(thing->id, 0, false);
  }
  garden.HideGarden();
  FindObject("Garden Scene", true)->Destroy();
  garden.ShowGarden();
  visitor.Wait();

  const Vec2 size = App::State<Screen>().size;
  std::set<const SceneObject*> touched;
  // Feels the screen in a grid of 10 units, at 5, 15, 25 and so on. ObjectAt gives the object that
  // a finger would meet there, so a thing that is wholly covered by others is missing from the
  // set. One narrower than 10 units could slip between the points.
  for (float x = 5; x < size.x; x += 10) {
    for (float y = 5; y < size.y; y += 10) touched.insert(Pointers::ObjectAt({x, y}));
  }
  for (const auto& thing : FindAllInWorld<GardenItemPresser>()) {
    // The parent's name goes into the message of a failed check, to tell which thing can't be
    // reached.
    CAPTURE(thing->Owner().Parent()->name);
    CHECK(touched.contains(&thing->Owner()));
  }
}

TEST_CASE("who comes back while the garden still leaves sees all of it") {
  Visitor visitor;
  // 0.3 seconds are enough to reach the shop, but the garden is still on its way out.
  visitor.Tap("Below/ShopButton").Wait(0.3);
  REQUIRE(visitor.Place() == "ShopState");
  visitor.Tap("Close").Wait(2);
  REQUIRE(visitor.Place() == "MainHubState");
  // A scale other than 1 would mean that the interrupted leaving had left its mark on the scene.
  CHECK(FindObject("Garden Scene")->scale.x == doctest::Approx(1));
}

TEST_CASE("the garden knows who lives there") {
  Visitor visitor;
  const GardenManager& garden = *Manager::Get<GardenManager>();
  std::string names;
  for (const auto& character : garden.GetAllCharacters()) names += character->characterName + " ";
  // The order counts too, as the names are joined in the order in which the manager gives them.
  CHECK(names == "Tom Hazel Basil Alice Ace ");
  CHECK(garden.GetCharacter("Hazel")->phoneSprite);
  CHECK_FALSE(garden.GetCharacter("hazel"));
  // Names are compared with their case. The one error belongs to hazel, so finding Hazel before it
  // must not have logged anything.
  CHECK(visitor.app.logger->TakeErrors() ==
        std::vector<std::string>{"There is no character with name: hazel"});
}

namespace {

// Builds on the bench's template but has its own id and a single look, b, which is therefore index
// 0.
const std::string boat = R"({ "name": "Boat", "template": "garden/Bench",
    "RuntimeGardenElement": { "id": "boat", "elements": [{ "look": "b" }] } })";

// Puts the things into the view, behind the two backgrounds that GardenScene refers to. The
// argument is raw JSON: one object, or several with commas between them, because a comma already
// stands before it.
std::string IslandLayout(const std::string& things) {
  return R"({ "name": "Island", "Widget": { "anchors": "Fill" }, "CanvasGroup": {},
      "Animator": { "controller": "animators/GardenScene" },
      "GardenScene": { "view": "View", "background1": "View/1", "background2": "View/2",
          "backgrounds": [{ "id": "day", "background": "scenes/sky" }] },
      "children": [{ "name": "View", "Widget": {}, "children": [
          { "name": "1", "Widget": {}, "Image": {} }, { "name": "2", "Widget": {}, "Image": {} },
          )" +
         things + "] }] }";
}

std::string IslandBundle() {
  return Bundle::Pack({{"templates/island/Scene.json", IslandLayout(boat)}});
}

// A story that leads from the garden to the island, and puts a boat there.
TestContent::Texts IslandStory() {
  // The last argument lets the parser skip comments in the file. The ordered type keeps the keys
  // in the order of the file when the text is dumped again.
  auto managers = nlohmann::ordered_json::parse(
      *Folder(PROJECT_FOLDER "/content").Read("templates/managers/Managers.json"), nullptr, true,
      true);
  // The real list of managers stays, and the island is only added to it: once as a garden, once as
  // a bundle that can be loaded.
  for (auto& manager : managers["children"]) {
    if (manager.contains("GardenManager")) {
      manager["GardenManager"]["allGardens"].push_back("gardens/island");
    } else if (manager.contains("ResourcesManager")) {
      manager["ResourcesManager"]["configs"].push_back(
          {{"bundleName", "island"}, {"bundleUrl", "Gardens/Island"}});
    }
  }
  const std::vector<StoryNode> story = {{"ChangeGarden", R"("gardenId":"island")"},
      {"Decotarion", R"("id":"boat","group":"decoration")"}};
  // The templateName Scene is looked up within the island's bundle, as island/Scene, so it has to
  // fit the path in IslandBundle.
  return {{"assets/gardens/island.json",
              R"({ "GardenConfig": { "id": "island", "templateName": "Scene" } })"},
      {"templates/managers/Managers.json", managers.dump()},
      {"Dialogues/Files/test.json", DialogueFile(story)}};
}

void TellIslandStory() {
  TheScreens().PushState<DialogueState>(std::make_shared<DialogueStateParameter>("test"));
}

// From now on bundles come from there, in real time.
void Use(const TestHost& host) {
  // Changes the state of the running app, so it has to be called after the Visitor or GardenLoop
  // is made.
  App::State<OwnContentHost>().url = host.Url();
  Manager::Get<ResourcesManager>()->useLocalBundles = false;
}

// The download runs in real time and the game in steps, so each round does one step and then
// sleeps for a millisecond. After 2000 rounds it gives up without an error, and the checks that
// follow must notice that the island is missing.
void WaitForIsland(const std::function<void()>& step) {
  const AssetBundleManager& bundles = AssetBundleManager::instance();
  for (int frame = 0; frame < 2000 && !bundles.IsAssetBundleDownloaded("island"); ++frame) {
    step();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

}  // namespace

TEST_CASE("a garden is refused when a thing would never be found, or a look never chosen") {
  // In the replacement $& stands for what was found, so the list becomes look a followed by look
  // b. With two looks there is a choice, and each then needs an icon for its button.
  const std::string twoLooks =
      std::regex_replace(boat, std::regex(R"(\{ "look": "b" \})"), R"({ "look": "a" }, $&)");
  for (const auto& [things, problem] :
      {std::pair(boat + ", " + boat, "has the same id as"), {twoLooks, "without a buttonIcon"}}) {
    Visitor visitor({{"templates/island/Scene.json", IslandLayout(things)}});
    // The error has to come when the template is read, before such a garden is ever shown.
    CHECK_THROWS_WITH(
        App::State<Content>().Get<Template>("island/Scene"), doctest::Contains(problem));
  }
}

TEST_CASE("a story leads into a garden that comes in a bundle, and the player finds it again") {
  TestContent::Texts content = IslandStory();
  // Here the bundle lies in the game's own content, so no host is needed.
  content["Bundles/island"] = IslandBundle();
  GardenLoop garden(content);
  TellIslandStory();
  garden.Play(3);
  CHECK(garden.Place() == "MainHubState");
  CHECK_FALSE(FindObject("Gate"));

  // After the new start the island and the boat's look can come only from what was saved.
  garden.Restart();
  garden.Play(1);
  CHECK_FALSE(FindObject("Gate"));
  REQUIRE(FindObject("Boat"));
  CHECK(FindObject("Boat")->At("b")->IsActive());
}

TEST_CASE("a story waits for its garden") {
  TestHost host;
  // The host's path is the bundleUrl Gardens/Island with a 1 after it, then the name of the
  // bundle.
  host.Put("/Gardens/Island1/island", IslandBundle());
  Visitor visitor(IslandStory());
  Use(host);
  TellIslandStory();
  visitor.Wait(0.1);
  // The bundle has not come yet, so the old garden has to stay in view meanwhile.
  CHECK(FindObject("Gate"));
  WaitForIsland([&] { visitor.app.Step(1 / 60.0); });
  visitor.Wait(3);
  CHECK(visitor.Place() == "MainHubState");
  CHECK(Manager::Get<GardenManager>()->GetElement("boat"));
  CHECK_FALSE(FindObject("Gate"));
}

TEST_CASE("a garden that comes late is seen when the player is there") {
  GardenLoop loop(IslandStory());
  // The server already names the island as the player's garden, but the game has no bundle for it
  // at the next start.
  loop.server.server().LetHappen(
      1, [](Turn& turn) { turn.player.mutable_progress()->set_currentgarden("island"); });
  loop.Restart();
  loop.Play(1);
  CHECK(loop.Place() == "MainHubState");
  CHECK_FALSE(FindObject("Island"));

  TestHost host;
  host.Put("/Gardens/Island1/island", IslandBundle());
  Use(host);
  GardenManager& garden = *Manager::Get<GardenManager>();
  // Showing asks for the garden, and hiding comes before it can arrive.
  garden.ShowGarden();
  garden.HideGarden();  // he goes into a level
  WaitForIsland([&] { loop.Play(1 / 60.0); });
  // The bundle is here now, but a hidden garden must not appear over whatever the player is doing.
  CHECK_FALSE(FindObject("Island"));
  garden.ShowGarden();
  CHECK(FindObject("Island"));
}

TEST_CASE("a story that can't have its garden is not over, and the game starts anew") {
  GardenLoop garden(IslandStory());
  TellIslandStory();
  garden.Play(3);
  REQUIRE(garden.Place() == "GenericPopupState");
  // The story must still count as playing, or its change of garden would be lost as if it had been
  // told.
  CHECK(Manager::Get<StoryManager>()->isStoryPlaying);

  garden.Restart();
  garden.Play(1);
  CHECK(garden.Place() == "MainHubState");
  CHECK(FindObject("Gate"));
}
