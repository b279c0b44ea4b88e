// The game as players start it.

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <sstream>
#include <string>
#include <thread>
#include <vector>

#include "engine/App.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Pixels.h"
#include "engine/Renderer.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "engine/Speakers.h"
#include "engine/Window.h"
#include "game/LoadLevelState.h"
#include "game/LoseGameState.h"
#include "game/MinigameManager.h"
#include "game/WinGameState.h"
#include "levels/AdhocMinigameController.h"
#include "screens/StateMachineManager.h"

namespace {

// What the command line asked for, filled by ReadOptions. Play takes a copy of it, because Tap
// removes the taps that have been delivered.
struct Options {
  bool headless = false;
  double seconds = 0;  // 0: until the player quits
  std::string scene = "Initial";
  std::string level;
  std::string screen;
  int seed = 0;  // of the level's cards; 0: another one each time
  struct Tap {
    double second;
    Vec2 place;  // from the upper left corner, as on the picture
  };
  std::vector<Tap> taps;
  std::string picture;
  // Awaited one after the other in the order given, so they belong in rising order: with 2,1 the
  // second picture is taken on the frame right after the first.
  std::vector<double> after;  // seconds
  int width = 1280, height = 720;
};

// Exit code 2 tells a script that the command line was wrong; --help passes 0. The text goes to
// stderr in both cases.
[[noreturn]] void ExplainAndExit(const std::string& first, int exitCode = 2) {
  std::fprintf(stderr,
      "%s\n\nOptions:\n"
      "  --headless              play without drawing anything\n"
      "  --seconds N             end after N seconds\n"
      "  --scene NAME            begin with another scene than Initial\n"
      "  --level NAME            begin with a level instead of the garden\n"
      "  --screen NAME           open WinGameState or another screen over the garden\n"
      "  --seed N                deal the same cards each time\n"
      "  --tap SECOND:X,Y        tap there, as often as it is given\n"
      "  --size 1280x720         of the window, or of the picture\n"
      "  --picture FILE          play unseen, save what is on the screen as PNG, and end\n"
      "  --after SECONDS         when the picture is taken (3); with several, as in 1,1.1,1.2,\n"
      "                          the files are FILE-1.png, FILE-2.png and so on\n",
      first.c_str());
  std::exit(exitCode);
}

Options ReadOptions(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string option = arguments[i];
    // Fetches the argument behind the option and moves i onto it, so the loop's own ++i then steps
    // past it. With "--seed 7" the 7 is never looked at as an option. Each call consumes one
    // argument, so a branch may call it just once.
    const auto value = [&] {
      if (i + 1 == count) ExplainAndExit(option + " needs a value");
      return std::string(arguments[++i]);
    };
    if (option == "--help") ExplainAndExit("Paper Garden, a solitaire game", 0);
    if (option == "--headless") {
      options.headless = true;
    } else if (option == "--seconds") {
      options.seconds = std::atof(value().c_str());
    } else if (option == "--scene") {
      options.scene = value();
    } else if (option == "--level") {
      options.level = value();
    } else if (option == "--screen") {
      options.screen = value();
    } else if (option == "--seed") {
      options.seed = std::atoi(value().c_str());
    } else if (option == "--tap") {
      Options::Tap tap{};
      // sscanf returns how many numbers it could read: "1.5:640,360" gives 3, "1.5:640" only 2.
      // The formats need second to be a double, and x and y to be floats.
      if (std::sscanf(value().c_str(), "%lf:%f,%f", &tap.second, &tap.place.x, &tap.place.y) != 3) {
        ExplainAndExit("--tap needs a second and a place, like 1.5:640,360");
      }
      options.taps.push_back(tap);
    } else if (option == "--picture") {
      options.picture = value();
    } else if (option == "--after") {
      std::stringstream seconds(value());
      // Splits at the commas, so "1,1.1,1.2" adds three entries. A second --after adds to the
      // first and doesn't replace it.
      for (std::string second; std::getline(seconds, second, ',');) {
        options.after.push_back(std::atof(second.c_str()));
      }
    } else if (option == "--size") {
      // The sizes are compared only after both numbers have been read. A window or picture needs
      // at least one pixel each way.
      if (std::sscanf(value().c_str(), "%dx%d", &options.width, &options.height) != 2 ||
          options.width < 1 || options.height < 1) {
        ExplainAndExit("--size needs a value like 1280x720");
      }
    } else {
      ExplainAndExit("There is no option " + option);
    }
  }
  // Filled in after the loop, so that a given time takes the place of the 3 instead of joining it.
  // Play reads after[0] without asking whether it exists, hence the list must never stay empty.
  if (options.after.empty()) options.after = {3};
  return options;
}

// The factory that Play gives to AppLoop. The renderer is attached before the scene loads; in a
// headless run it is null and left out.
std::unique_ptr<App> BeginGame(Legacy legacy, const std::string& scene, Renderer* renderer) {
  const Files files(
      Files::PlatformDataFolder(), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
  auto app = std::make_unique<App>(files, std::move(legacy));
  if (renderer) renderer->Attach(*app);
  App::State<Scenes>().Load(scene);
  return app;
}

// Opens a screen by the name of its type, as it could look in a game. What it pays is paid.
void Open(const std::string& screen) {
  StateMachineManager& screens = *Manager::Get<StateMachineManager>();
  StartParameterPtr parameter;
  // The two screens that end a level are handed an invented result, here 185 + 60 + 50 coins and
  // three stars. Other screens are pushed with a null parameter, and stay over the garden.
  if (screen == "WinGameState") {
    auto won = std::make_shared<WinGameStateParam>();
    won->cardsCoins = 185, won->streakCoins = 60, won->levelCoins = 50;
    won->levelNum = 1, won->starsCount = 3;
    parameter = won;
  } else if (screen == "LoseGameState") {
    auto lost = std::make_shared<LoseGameStateParam>(UIStateCanvas::OverlayCanvas);
    lost->levelNum = 1, lost->coins = 60;
    parameter = lost;
  }
  if (parameter) {  // a level is over: its scene is still there, the garden isn't
    App::State<Scenes>().Load("Gameplay");
    screens.PopState();
  }
  // Goes through the instances that the manager knows and compares type names, so the name must
  // match exactly. The return leaves at the first match; whoever gets past the loop ends the
  // program.
  for (const Ref<State>& state : screens.GetStateInstances(StateType::Of<State>())) {
    if (state->GetType().name == screen) return screens.PushState(state->GetType(), parameter);
  }
  ExplainAndExit("There is no " + screen + " in content/templates/managers/Screens.json");
}

// Taps those whose time has come, as a short press each.
void Tap(std::vector<Options::Tap>& taps, const App& app) {
  // A tap leaves the list in the same step that sends it, so it can't be sent twice. Several that
  // have come due go out together, in the order they were given.
  std::erase_if(taps, [&app](const Options::Tap& tap) {
    if (app.realNow < tap.second) return false;
    // Options count y from the top, Input from the bottom: on a screen 720 high, y = 100 becomes
    // 620.
    const Vec2 place(tap.place.x, App::State<Screen>().size.y - tap.place.y);
    Input& input = App::State<Input>();
    input.Push({.kind = InputEvent::Kind::Press, .position = place});
    input.Push({.kind = InputEvent::Kind::Release, .position = place});
    return true;
  });
}

std::string Numbered(const std::string& file, size_t number) {
  const size_t end = file.ends_with(".png") ? file.size() - 4 : file.size();
  return file.substr(0, end) + "-" + std::to_string(number) + ".png";
}

bool Save(const Pixels& picture, const std::string& file) {
  std::ofstream stream(file, std::ios::binary);
  stream << EncodePng(picture);
  // Flushed before the test, so that an error shows which appears only when the buffer is written
  // out. A file that couldn't be opened fails here too.
  if (stream.flush()) return true;
  std::fprintf(stderr, "The picture can't be written to %s\n", file.c_str());
  return false;
}

int Play(Options options) {
  // The order of these locals matters: they are destroyed in reverse, so the loop with its app
  // goes first, then the speakers, then the renderer, and last the window it was built on.
  std::optional<Window> window;
  std::optional<Renderer> renderer;
  if (!options.headless) {
    window.emplace(Window::Options{.title = "Paper Garden",
        .width = options.width,
        .height = options.height,
        .hidden = !options.picture.empty()});
    renderer.emplace(*window);
    // Without a readable icon the window simply keeps the one it has.
    if (const auto icon = Folder(MADE_CONTENT_FOLDER).Read("art/pictures/app_icon.png")) {
      if (const auto pixels = DecodePixels(*icon, "The icon")) window->SetIcon(*pixels);
    }
  }
  std::optional<Speakers> speakers;
  // Only a game that someone watches has sound; headless and photographed runs have no speakers,
  // and the loop below skips them.
  if (window && options.picture.empty()) speakers.emplace();
  // The lambda holds options and renderer by reference, so both must live longer than the loop.
  AppLoop loop([&](Legacy legacy) {
    return BeginGame(std::move(legacy), options.scene, renderer ? &*renderer : nullptr);
  });

  if (!options.level.empty()) LoadLevelState::Play(options.level, 1);
  if (!options.screen.empty()) Open(options.screen);
  if (options.seed != 0) {
    Manager::Get<MinigameManager>()->adhocMinigameController().debugSeed = options.seed;
  }

  // A picture is taken by game time, as fast as the machine can.
  const bool isPhotographed = !options.picture.empty();
  // Counts the pictures saved, and is thereby also the index of the next time in options.after.
  size_t pictures = 0;
  using Clock = std::chrono::steady_clock;
  const Clock::time_point start = Clock::now();
  Clock::time_point last = start;
  for (;;) {
    const Clock::time_point now = Clock::now();
    // A photographed game moves by a fixed sixtieth of a second however long the frame took, so a
    // picture at 3 seconds comes after about 180 frames on any machine. Otherwise the step is the
    // real time since the last frame.
    const double seconds =
        isPhotographed ? 1 / 60.0 : std::chrono::duration<double>(now - last).count();
    last = now;
    Tap(options.taps, loop.app());
    if (window) window->PassEvents(loop.app());
    // Looks one step ahead, because the frame to be saved is the one that Advance is about to
    // draw. For a picture at 1 second that is the step that leads from 59/60 to 1.
    const bool isPictureDue =
        isPhotographed && loop.app().realNow + seconds >= options.after[pictures];
    if (isPhotographed) loop.app().draw = nullptr;  // nobody sees the frames in between
    // Must follow the line that clears draw, or the due frame would go undrawn as well.
    if (isPictureDue) renderer->Attach(loop.app());
    // When the game quits by itself, pictures that are still awaited are not taken.
    if (!loop.Advance(seconds)) break;
    if (speakers) speakers->Follow(loop.app());
    if (isPictureDue) {
      ++pictures;
      const bool isOnly = options.after.size() == 1;
      if (!Save(renderer->Picture(),
              isOnly ? options.picture : Numbered(options.picture, pictures))) {
        return EXIT_FAILURE;
      }
      if (pictures == options.after.size()) break;
    }
    if (window) window->Show();
    // Measured by the real clock, also in a photographed run, whose game time runs ahead of it.
    if (options.seconds > 0 && now - start > std::chrono::duration<double>(options.seconds)) break;
    if (isPhotographed) continue;
    // The screen sets the pace. Who sleeps until its very next picture misses one now and then.
    constexpr double wakesEarlier = 0.002;
    // Counted from the start of the frame, so the work done since is already included. At 60
    // frames a second the loop wakes 14.7 ms after that start; if this moment has passed, it goes
    // on at once.
    std::this_thread::sleep_until(
        now + std::chrono::duration<double>(1.0 / loop.app().targetFrameRate - wakesEarlier));
  }
  // Whoever started it from a script learns whether all went well.
  return loop.app().logger->TakeErrors().empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace

int main(int count, char** arguments) {
  // Stands outside the try: wrong options end the program in ExplainAndExit and don't throw.
  const Options options = ReadOptions(count, arguments);
  try {
    return Play(options);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    // The message on stderr is there in each case; a window for it comes only when the run has a
    // visible one itself.
    if (!options.headless && options.picture.empty()) Window::TellFailure(error.what());
    return EXIT_FAILURE;
  }
}
