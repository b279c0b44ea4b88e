// What the game asks of a machine and of a player's patience: how soon it shows something and the
// garden is open, what its fullest moments take to draw, the longest frame on the way into the
// garden and on the way through a level, the memory it takes, and how busy it is. It plays in real
// time and in a window, as players see it:
//
//   play-benchmark                              the start, and one level
//   play-benchmark 100                          as many levels, each opened, won and left
//   SDL_VIDEODRIVER=offscreen play-benchmark    without a screen

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "Memory.h"
#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Image.h"
#include "engine/Renderer.h"
#include "engine/Scenes.h"
#include "engine/Speakers.h"
#include "engine/Window.h"
#include "framework/BuildKind.h"
#include "framework/GameEvent.h"
#include "game/LoadLevelState.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "game/WinGameState.h"
#include "hub/MainHubState.h"
#include "presentation/ScreenEffectsManager.h"
#include "screens/StateMachineManager.h"
#include "solo/SoloServer.h"

namespace {

using Clock = std::chrono::steady_clock;

double Since(Clock::time_point start) {
  return std::chrono::duration<double>(Clock::now() - start).count();
}

// The game as its program runs it.
class Player {
 public:
  Player() {
    renderer.Attach(app);
    server.Serve();
    App::State<Scenes>().Load("Initial");
  }

  void PlayFrame() { PlayFrame(std::min(Since(last), 1.0)); }
  void PlayFrame(double seconds) {
    const Clock::time_point start = Clock::now();
    window.PassEvents(app);
    app.Advance(seconds);
    speakers->Follow(app);
    window.Show();
    last = start;
    frames.push_back(Since(start));
    longest = std::max(longest, frames.back());
    mostDrawCalls = std::max(mostDrawCalls, renderer.figures.drawCalls);
    std::this_thread::sleep_until(start + std::chrono::duration<double>(1.0 / 60));
  }
  void PlayUntil(const std::function<bool()>& condition) {
    for (const Clock::time_point start = Clock::now(); !condition(); PlayFrame()) {
      if (Since(start) > 60) throw std::runtime_error("The game doesn't go on");
    }
  }
  void Play(double seconds) {
    const Clock::time_point start = Clock::now();
    PlayUntil([&] { return Since(start) >= seconds; });
  }

  // The next seconds are one moment of the game: what it takes to draw them, 60 times a second. The
  // cores' time is also true on a busy machine.
  void Measure(const char* moment, double seconds) {
    frames.clear();
    mostDrawCalls = 0;
    const std::clock_t before = std::clock();
    for (int frame = 0; frame < seconds * 60; ++frame) PlayFrame(1 / 60.0);
    if (!tells) return;
    const double used = static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
    std::ranges::sort(frames);
    const auto slow = std::ranges::count_if(frames, [](double taken) { return taken > 0.016; });
    std::printf(
        "%-26s %6.1f ms a frame, %.1f at most, %d over 16; %.1f on all cores, %d draw calls\n",
        moment, frames[frames.size() / 2] * 1000, frames.back() * 1000, static_cast<int>(slow),
        used / frames.size() * 1000, mostDrawCalls);
  }
  void MeasureGarden() {
    ScreenEffectsManager& effects = *Manager::Get<ScreenEffectsManager>();
    Measure("   nothing happens", 2);
    effects.ShowSplendor({});
    Play(1.5);
    Measure("   the sun shines", 2.5);
    effects.RegisterDialgoueCamera(*effects.mainCamera);
    effects.CustomTransitionEffect(
        2, "iris", "#122B4A", 0, 1, 1, 1, true, TweenEaseType::linear, {});
    Measure("   a transition", 2);
    effects.EndCustomTransition();
  }

  // Wins the player's next level at once, and goes back to the garden through the win screen.
  void WinLevel() {
    longest = 0;
    TheScreens().GetStateInstance<LoadLevelState>()->FetchPictures();
    Play(0.8);  // the start screen leaves
    LoadLevelState::PlayNext();
    PlayUntil([] { return TheScreens().IsCurrentStateA<MinigameState>(); });
    Measure("a level is dealt", 3);
    TheScreens().GetStateInstance<WinGameState>()->FetchPictures();
    Play(1);  // the last cards are paid
    App::State<Content>().Get<GameEvent>("events/LevelWon").Raise();
    auto won = std::make_shared<WinGameStateParam>();
    won->levelNum = TheLevel().GetLevelProgress() + 1;
    won->starsCount = 3;
    TheScreens().SetState<WinGameState>(won);
    Measure("a level is won", 2.5);
    TheScreens().GetStateInstance<WinGameState>()->CloseStateOnSystemButton();
    PlayUntil([] { return TheScreens().IsCurrentStateA<MainHubState>(); });
    Play(1);
  }

  void TellLongestFrame() const {
    std::printf("%-26s %6.1f ms\n", "   longest frame", longest * 1000);
  }

  Window window{{.title = "Paper Garden"}};
  Renderer renderer{window};
  SoloServer server{CONTENT_FOLDER};
  App app{Files(server.PlayerFolder(), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)})};
  std::optional<Speakers> speakers;
  Clock::time_point last = Clock::now();
  std::vector<double> frames;  // the seconds that each took
  double longest = 0;          // on this way
  int mostDrawCalls = 0;
  bool tells = true;
};

void TellMemory(const std::string& moment) {
  const Memory memory = MeasureMemory();
  std::printf("%-26s %6d MB, at most %d MB\n", moment.c_str(), memory.now, memory.highest);
  std::fflush(stdout);
}

}  // namespace

int main(int count, char** arguments) {
  isDebugBuild = false;
  const int levels = count > 1 ? std::atoi(arguments[1]) : 1;
  const Clock::time_point start = Clock::now();
  Player player;
  player.app.Draw();
  player.window.Show();
  std::printf("%-26s %6.2f s\n", "first picture", Since(start));
  player.speakers.emplace();
  player.PlayUntil([] {
    const SceneObject* veil = FindObject("Cover", true);
    return TheScreens().IsCurrentStateA<MainHubState>() && veil->Get<Image>().color.a == 0;
  });
  std::printf("%-26s %6.2f s\n", "the garden is open", Since(start));
  player.TellLongestFrame();

  player.Play(5);
  TellMemory("garden");
  const std::clock_t before = std::clock();
  player.Play(5);
  std::printf("%-26s %6.2f cores\n", "   busy",
      static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC / 5);
  player.MeasureGarden();

  for (int level = 1; level <= levels; ++level) {
    player.WinLevel();
    player.tells = false;  // the others are like it
    if (level > 3 && level % 10 != 0 && level != levels) continue;
    TellMemory("after level " + std::to_string(level));
    player.TellLongestFrame();
  }
}
