// The game as players start it.

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <string>
#include <thread>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Renderer.h"
#include "engine/Scenes.h"
#include "engine/Window.h"

namespace {

struct Options {
  bool headless = false;
  double seconds = 0;  // 0: until the player quits
  std::string scene = "Initial";
  std::string picture;
  double after = 3;
  int width = 1280, height = 720;
};

[[noreturn]] void ExplainAndExit(const std::string& wrong) {
  std::fprintf(stderr,
      "%s\n\nOptions:\n"
      "  --headless              play without drawing anything\n"
      "  --seconds N             end after N seconds\n"
      "  --scene NAME            begin with another scene than Initial\n"
      "  --size 1280x720         of the window, or of the picture\n"
      "  --picture FILE          play unseen, save what is on the screen as PNG, and end\n"
      "  --after SECONDS         when the picture is taken (3)\n",
      wrong.c_str());
  std::exit(2);
}

Options ReadOptions(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string option = arguments[i];
    const auto value = [&] {
      if (i + 1 == count) ExplainAndExit(option + " needs a value");
      return std::string(arguments[++i]);
    };
    if (option == "--headless") {
      options.headless = true;
    } else if (option == "--seconds") {
      options.seconds = std::atof(value().c_str());
    } else if (option == "--scene") {
      options.scene = value();
    } else if (option == "--picture") {
      options.picture = value();
    } else if (option == "--after") {
      options.after = std::atof(value().c_str());
    } else if (option == "--size") {
      if (std::sscanf(value().c_str(), "%dx%d", &options.width, &options.height) != 2 ||
          options.width < 1 || options.height < 1) {
        ExplainAndExit("--size needs a value like 1280x720");
      }
    } else {
      ExplainAndExit("There is no option " + option);
    }
  }
  return options;
}

std::unique_ptr<App> BeginGame(Legacy legacy, const std::string& scene, Renderer* renderer) {
  const Files files(
      Files::PlatformDataFolder(), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
  auto app = std::make_unique<App>(files, std::move(legacy));
  if (renderer) renderer->Attach(*app);
  App::State<Scenes>().Load(scene);
  return app;
}

bool Save(const Pixels& picture, const std::string& file) {
  std::ofstream stream(file, std::ios::binary);
  stream << EncodePng(picture);
  if (stream.flush()) return true;
  std::fprintf(stderr, "The picture can't be written to %s\n", file.c_str());
  return false;
}

}  // namespace

int main(int count, char** arguments) {
  const Options options = ReadOptions(count, arguments);
  std::optional<Window> window;
  std::optional<Renderer> renderer;
  if (!options.headless) {
    window.emplace(Window::Options{.title = "Paper Garden",
        .width = options.width,
        .height = options.height,
        .hidden = !options.picture.empty()});
    renderer.emplace(*window);
  }
  AppLoop loop([&](Legacy legacy) {
    return BeginGame(std::move(legacy), options.scene, renderer ? &*renderer : nullptr);
  });

  using Clock = std::chrono::steady_clock;
  const Clock::time_point start = Clock::now();
  Clock::time_point last = start;
  for (;;) {
    const Clock::time_point now = Clock::now();
    const double seconds = std::chrono::duration<double>(now - last).count();
    last = now;
    if (window) window->PassEvents(loop.app());
    if (!loop.Advance(seconds)) break;
    if (!options.picture.empty() && now - start > std::chrono::duration<double>(options.after)) {
      if (!Save(renderer->Picture(), options.picture)) return EXIT_FAILURE;
      break;
    }
    if (window) window->Show();
    if (options.seconds > 0 && now - start > std::chrono::duration<double>(options.seconds)) break;
    std::this_thread::sleep_until(
        now + std::chrono::duration<double>(1.0 / loop.app().targetFrameRate));
  }
  // Whoever started it from a script learns whether all went well.
  return loop.app().logger->TakeErrors().empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}
