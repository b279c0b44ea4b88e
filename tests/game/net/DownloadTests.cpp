/*
 * Checks how levels, pictures and bundles are fetched from a content host and used again, and how
 * the game goes on when they are missing, torn or out of reach. World owns the folders and the
 * host, and Player is a game that runs on them, so a second Player on the same World acts like a
 * restart on the same device. The tests put files on the host, ask for them through a Player, then
 * compare the requests that the host took and the errors that were logged. Reading either list
 * empties it, so each check covers what came since the last one.
 */
#include <fmt/format.h>

#include "TestApp.h"
#include "engine/Bundle.h"
#include "engine/Picture.h"
#include "framework/Manager.h"
#include "game/Garden.h"
#include "game/net/TestHost.h"
#include "net/NetworkManager.h"
#include "net/ResourcesManager.h"
#include "net/downloads/AssetBundleManager.h"
#include "net/downloads/CDNDownloader.h"

namespace {

// Told by the ResourcesManager that the game can start.
class StartingGame : public Component {
  COMPONENT(StartingGame, Component)

 public:
  void Start() { ++starts; }
  // A count instead of a flag, so that a second start would be noticed.
  int starts = 0;
};
DESCRIBE(StartingGame, Start)

// The level "level 3" is the third of twelve, and only "level 1" and "level 7" come with the game.
struct World : TemporaryFolder {
  World() {
    std::string order;
    for (int i = 1; i <= 12; ++i) {
      order += fmt::format(R"({}"level.order.number.{}": "level {}")", i > 1 ? ", " : "", i, i);
    }
    const Folder packaged(path / "packaged");
    packaged.WriteWhole("model/levelsInfo.json", "{" + order + "}");
    packaged.WriteWhole("levels/level 1.json", "[1]");
    packaged.WriteWhole("levels/level 7.json", "[7]");
  }

  Folder device{path / "device"};
  TestHost host;
};

// A game whose player has won five levels. It runs in real time, since its content host does.
class Player {
 public:
  explicit Player(const World& world, const std::string& hostUrl)
      : app(Files(world.device, {Folder(world.path / "packaged")})) {
    const auto add = [](const std::string& path, std::string text) {
      App::State<Content>().Add(path, std::move(text));
    };
    // This comes before the managers are made, so none of their downloads can go to another
    // address.
    App::State<OwnContentHost>().url = hostUrl;
    add("assets/events/Ready", R"({ "GameEvent": {} })");
    add("templates/Managers", R"({ "name": "Managers", "ManagersContainer": {}, "children": [
        { "name": "Connection", "ConnectionInfoManager": {} },
        { "name": "Model", "ModelManager": {} }, { "name": "Texts", "TranslationsManager": {} },
        { "name": "Resources", "StartingGame": {},
            "GameEventListener": { "Event": "events/Ready", "Response": ["StartingGame.Start"] }, "ResourcesManager": {
            "levelsReserve": 5, "resourcesReadyEvent": "events/Ready",
            "configs": [ { "bundleName": "garden1", "bundleUrl": "Gardens/Garden" },
                         { "bundleName": "garden2", "bundleUrl": "Gardens/Garden", "version": 4 } ] } } ] })");
    App::State<Content>().Get<Template>("Managers").Instantiate();
    resources = Manager::Get<ResourcesManager>();
    // Five levels are won and "levelsReserve" is 5, so levels 6 to 10 are the ones to read ahead.
    resources->levelProgress = [] { return 5; };
  }
  explicit Player(const World& world) : Player(world, world.host.Url()) {}

  // Errors that a test expects must be taken with Errors() before the Player goes, since each one
  // left over fails the test.
  ~Player() {
    for (const std::string& error : Errors()) FAIL_CHECK(error);
  }

  // Steps the game until the condition holds, for at most 4000 frames. The sleep gives the host
  // real time to answer, at least 20 seconds in all. The condition is asked once more at the end,
  // so it must stay true once it has been.
  template <class Condition>
  void WaitFor(Condition condition) {
    for (int frame = 0; frame < 4000 && !condition(); ++frame) {
      app.Step(1 / 60.0);
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    CHECK(condition());
  }

  std::optional<std::string> Level(const std::string& name) {
    // The outer optional tells whether an answer has come, the inner one whether there was such a
    // level.
    std::optional<std::optional<std::string>> answer;
    resources->GetSpecificLevel(
        name, {*resources, [&](std::optional<std::string> text) { answer = std::move(text); }});
    WaitFor([&] { return answer.has_value(); });
    return *answer;
  }

  AssetBundleManager::AssetBundle FetchBundle(const std::string& name) {
    std::optional<AssetBundleManager::AssetBundle> answer;
    AssetBundleManager::instance().GetAssetBundle(name, "Some Bundles3", 3,
        {*resources, [&](AssetBundleManager::AssetBundle bundle) { answer = std::move(bundle); }});
    WaitFor([&] { return answer.has_value(); });
    return *answer;
  }

  std::vector<std::string> Errors() { return app.logger->TakeErrors(); }

  App app;
  Ref<ResourcesManager> resources;
};

std::string Green() { return EncodePng(Pixels(8, 8, {0, 1, 0, 1})); }

// The picture list cuts "pond/frog" out of the page "pond-1.png", and the template refers to the
// picture by that name. Both can be asked for as parts of the bundle "pond".
std::string PondBundle() {
  return Bundle::Pack({{"art/pond-1.png", Green()},
      {"art/pictures.json",
          R"({ "pond/frog": {"file": "pond-1.png", "w": 8, "h": 8, "page": [8, 8]} })"},
      {"templates/pond/Frog.json", R"({ "name": "Frog", "Image": { "picture": "pond/frog" } })"}});
}

}  // namespace

TEST_CASE("levels are read ahead once, and again when their file has gone") {
  World world;
  std::vector<std::string> ahead;
  // This is the order in which the host must see the requests: the farthest level first, then the
  // others upwards. Level 7 is fetched although it comes with the game.
  for (const int level : {10, 6, 7, 8, 9}) {
    ahead.push_back(fmt::format("/Levels/Levels0/level {}.txt", level));
    world.host.Put(ahead.back(), fmt::format("[{}]", level));
  }
  // Level 9 is the last to be requested, so the wait also covers its entry in paths.txt and not
  // just the five files.
  const auto areKept = [&] {
    return world.device.List("Levels", ".txt").size() == 5 &&
           world.device.Read("paths.txt").value_or("").find("level 9") != std::string::npos;
  };
  {
    Player player(world);
    player.resources->PrepareLevels();
    player.WaitFor(areKept);
    // Level 6 must now come from the device, as the next check allows no further request.
    player.WaitFor([&] { return player.Level("level 6") == "[6]"; });
    CHECK(world.host.TakeRequests() == ahead);
  }
  // The list begins with the UTF-8 byte order mark, which whoever reads the file has to expect.
  CHECK(world.device.Read("paths.txt")->starts_with("\xEF\xBB\xBF["));

  // paths.txt still names level 8, so the entry alone must not count as having the level. The four
  // other files are there and aren't requested again.
  world.device.Delete("Levels/Levels0/level 8.txt");
  Player player(world);
  player.resources->PrepareLevels();
  player.WaitFor(areKept);
  CHECK(world.host.TakeRequests() == std::vector<std::string>{"/Levels/Levels0/level 8.txt"});
}

TEST_CASE("the game goes on when a level can't be had") {
  World world;
  world.host.Put("/Levels/Levels0/level 8.txt", "[8, 8,");
  // From "/Levels/Levels0/" the name "../../x" would lead to this file. It is there so that only a
  // check of the name can keep the level from being found.
  world.host.Put("/x.txt", "[0]");
  // Levels 1 and 7 aren't on the host, but their packaged copies step in, and the error is logged
  // all the same. Levels 8 and 9 have no such copy.
  const struct {
    std::string level, result, error;
  } cases[] = {
      {"level 1", "[1]", "answered 404"},
      {"level 7", "[7]", "answered 404"},
      {"level 8", "none", "it is torn"},
      {"level 9", "none", "answered 404"},
      {"../../x", "none", "each part must be a name"},
  };
  Player player(world);
  for (const auto& expected : cases) {
    CAPTURE(expected.level);
    CHECK(player.Level(expected.level).value_or("none") == expected.result);
    const std::vector<std::string> errors = player.Errors();
    REQUIRE(!errors.empty());
    CHECK(errors[0].find(expected.error) != std::string::npos);
  }

  // This works only if the torn text from before wasn't kept on the device.
  world.host.Put("/Levels/Levels0/level 8.txt", "[8]");  // it was mended
  CHECK(player.Level("level 8") == "[8]");
}

TEST_CASE("a picture that can't be read is fetched again the next time") {
  World world;
  Player player(world);
  const std::string path = "/Survey Slots/SurveySlots2/a.png";
  int shown = 0;
  const auto fetch = [&] {
    bool hasFailed = false;
    const int before = shown;
    // The version is added to the folder's name, which gives "SurveySlots2" in the path above.
    CDNDownloader::DownloadSprite("a", "Survey Slots/SurveySlots", 2,
        [&](std::unique_ptr<Picture> picture) { shown += picture->Size() == Vec2(8, 8); });
    player.WaitFor([&] {
      // Errors() empties the log, so a failure has to be remembered for the next time the
      // condition is asked. The callback counts only pictures of the right size, so failures are
      // seen by the log alone.
      hasFailed = hasFailed || !player.Errors().empty();
      return shown > before || hasFailed;
    });
  };
  fetch();  // it isn't there
  world.host.Put(path, "no picture");
  fetch();
  CHECK(shown == 0);
  // Both tries reached the host, so neither the missing file nor the unreadable one was
  // remembered.
  CHECK(world.host.TakeRequests() == std::vector{path, path});

  world.host.Put(path, Green());
  fetch();
  CHECK(shown == 1);
  // The second success adds no request, so the picture comes from what was kept.
  fetch();
  CHECK(world.host.TakeRequests() == std::vector{path});
}

TEST_CASE("what a bundle brings is there by its name, and is fetched once") {
  World world;
  world.host.Put("/Some Bundles3/pond", PondBundle());
  const auto check = [&](Player& player) {
    CHECK(player.FetchBundle("pond"));
    const AssetBundleManager& bundles = AssetBundleManager::instance();
    // The bundle's name is found whether or not its letters are capitals.
    CHECK(bundles.GetFileFromBundle<Template>("Pond", "Frog")->Instantiate().name == "Frog");
    CHECK(bundles.GetFileFromBundle<Picture>("pond", "frog"));
    CHECK_FALSE(bundles.GetFileFromBundle<Picture>("pond", "duck"));
    CHECK_FALSE(bundles.GetFileFromBundle<Picture>("lake", "frog"));
  };
  {
    Player player(world);
    check(player);
  }
  CHECK(world.host.TakeRequests().size() == 1);
  // The device folder is the same as before, but what came from one address doesn't count for
  // another.
  Player player(world, "http://127.0.0.1:1");  // nobody is there, and another address
  CHECK_FALSE(player.FetchBundle("pond"));
  CHECK(player.Errors().size() == 1);
}

TEST_CASE("a torn bundle is not kept") {
  World world;
  Player player(world);
  const std::string whole = PondBundle();
  // The bundle lacks its last byte, then nearly all of it, then a web page comes in its place, and
  // at last nothing. Each must fail with one error and leave the next fetch free to ask the host
  // again.
  for (const std::string& torn : {whole.substr(0, whole.size() - 1), whole.substr(0, 30),
           std::string("<html>"), std::string()}) {
    CAPTURE(torn.size());
    world.host.Put("/Some Bundles3/pond", torn);
    CHECK_FALSE(player.FetchBundle("pond"));
    CHECK(player.Errors().size() == 1);
  }
  world.host.Put("/Some Bundles3/pond", whole);
  CHECK(player.FetchBundle("pond"));
}

TEST_CASE("the game starts when its gardens have come, or can't be had") {
  World world;
  world.host.Put("/Backgrounds1/backgrounds", PondBundle());
  // The path is made of "bundleUrl", the version 4 and the bundle's name.
  world.host.Put("/Gardens/Garden4/garden2", PondBundle());
  Player player(world);
  const StartingGame& game = player.resources->Owner().Get<StartingGame>();
  // "garden3" has no entry in the configs, so it is never requested, and it must not hold up the
  // start.
  player.resources->requiredBundles = {"garden2", "garden3"};
  player.resources->OnLogin();
  CHECK(game.starts == 0);
  player.WaitFor([&] { return game.starts == 1; });
  CHECK(player.resources->currentDownloadProgress == 1);
  CHECK(world.host.TakeRequests() ==
        std::vector<std::string>{"/Backgrounds1/backgrounds", "/Gardens/Garden4/garden2"});

  // Who begins doesn't wait.
  player.resources->isInFirstEpisode = true;
  player.resources->requiredBundles = {"garden1"};
  player.resources->OnLogin();
  CHECK(game.starts == 2);
  // The start has already happened within OnLogin. Waiting for the end of the downloads shows that
  // they don't start the game a second time.
  player.WaitFor([&] { return !player.resources->IsCurrentlyDownloading(); });
  CHECK(player.Errors().size() == 1);
  CHECK(game.starts == 2);
}

// Its veil takes all taps, so with a silent server nothing would ever take it away again.
TEST_CASE("a sign of a lost line goes when only the content host is away") {
  Garden garden;
  App::State<OwnContentHost>().url = "http://127.0.0.1:1";
  // Without this the bundle might be found locally, and the content host would never be asked.
  Manager::Get<ResourcesManager>()->useLocalBundles = false;
  NetworkManager& network = *Manager::Get<NetworkManager>();
  garden.app.Play(2);

  bool isAnswered = false;
  AssetBundleManager::instance().GetAssetBundle("offerpacks", "Offerpacks1", 1,
      network.Do([&](AssetBundleManager::AssetBundle) { isAnswered = network.isIndicatorShown; }));
  for (int frame = 0; frame < 500 && !isAnswered; ++frame) {
    garden.app.Step(1 / 60.0);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  CHECK(isAnswered);
  garden.app.Play(0.5);
  CHECK_FALSE(network.isIndicatorShown);
  CHECK(garden.app.logger->TakeErrors().size() == 1);
}
