#include "solo/SoloServer.h"

#include <stdlib.h>

#include <chrono>
#include <cmath>
#include <stdexcept>
#include <system_error>

#include "engine/App.h"
#include "engine/Preferences.h"
#include "engine/Scenes.h"
#include "net/ServerAccess.h"
#include "net/downloads/AssetBundleManager.h"
#include "player/TutorialProgress.h"
#include "screens/StateMachineManager.h"
#include "server/GameServer.h"

namespace {

std::filesystem::path NewFolder() {
  std::string name = (std::filesystem::temp_directory_path() / "solo-server-XXXXXX").string();
  if (!mkdtemp(name.data())) throw std::system_error(errno, std::generic_category(), name);
  return name;
}

// Always the same summer's day, whose competition has just begun: what the server offers depends on
// the date.
constexpr double firstOfJuly2027 = 1'814'400'000;

}  // namespace

SoloServer::SoloServer(std::filesystem::path contentFolder)
    : contentFolder(std::move(contentFolder)),
      folder(NewFolder()),
      startedAt(firstOfJuly2027),
      loop(std::make_shared<NetworkLoop>([this] {
        return std::chrono::duration_cast<NetworkLoop::Milliseconds>(
            std::chrono::duration<double>(seconds));
      })) {
  Start();
}

SoloServer::~SoloServer() {
  Stop();
  std::error_code ignored;
  std::filesystem::remove_all(folder, ignored);
}

void SoloServer::Start() {
  game = std::make_unique<GameServer>(
      loop->Context(), GameServer::Options{.contentFolder = contentFolder,
                           .dataFolder = folder / "server",
                           .now = [this] { return startedAt + seconds; },
                           .log =
                               [this](const std::string& line) {
                                 if (log) log(line);
                               }});
  port = game->Listen(port);
}

void SoloServer::Stop() {
  game.reset();
  Play(0);
}

void SoloServer::Serve() {
  App::State<ServerAccess>() = {.loop = loop,
      .server = Endpoint{.host = "127.0.0.1", .port = port, .encrypted = false},
      .play = [this](double passed) { Play(passed); },
      .testStoreKey = folder / "server" / "testStore.pem"};
  // Nobody is there to read it, to hear how the story begins, and to be taught.
  Preferences& stored = App::Current().preferences();
  stored.SetInt("wasRodoShown", 1);
  App::State<TutorialProgress>().isSwitchedOff = !isPlayerNew;
  for (const char* step : {"firstStoryDone", "firstLevelPlayed", "secondStoryDone"}) {
    if (!isPlayerNew) stored.SetInt(step, 1);
  }
  App::State<OwnContentHost>().url = "";  // what the game came with is all that there is
}

void SoloServer::OpenGarden() {
  if (!App::State<ServerAccess>().server) Serve();
  App::State<Scenes>().Load("Initial");
  App& app = App::Current();
  while (!TheScreens().currentState()) {
    if (app.now > 5) throw std::runtime_error("The garden doesn't open");
    app.Step(1 / 60.0);
  }
}

// What one side sends sets the other one going, so both are asked until neither has anything to do.
void SoloServer::Play(double passed) {
  const bool isNextSecond = std::floor(seconds + passed) > std::floor(seconds);
  seconds += passed;
  if (game && isNextSecond) game->TimeHasPassed();
  for (int idle = 0; idle < 3; ++idle) {
    if (loop->RunReady()) idle = -1;
  }
}
