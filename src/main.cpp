// The game as players start it.

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <thread>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Scenes.h"

namespace {

struct Options {
  bool headless = false;
  double seconds = 0;  // 0: until the player quits
};

[[noreturn]] void ExplainAndExit(const std::string& wrong) {
  std::fprintf(stderr,
      "%s\n\nOptions:\n"
      "  --headless    play without a window\n"
      "  --seconds N   end after N seconds\n",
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
    } else {
      ExplainAndExit("There is no option " + option);
    }
  }
  return options;
}

std::unique_ptr<App> BeginGame(Legacy legacy) {
  const Files files(
      Files::PlatformDataFolder(), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
  auto app = std::make_unique<App>(files, std::move(legacy));
  App::State<Scenes>().Load("Initial");
  return app;
}

}  // namespace

int main(int count, char** arguments) {
  const Options options = ReadOptions(count, arguments);
  AppLoop loop(BeginGame);

  using Clock = std::chrono::steady_clock;
  const Clock::time_point start = Clock::now();
  Clock::time_point last = start;
  for (;;) {
    const Clock::time_point now = Clock::now();
    const double seconds = std::chrono::duration<double>(now - last).count();
    last = now;
    if (!loop.Advance(seconds)) break;
    if (options.seconds > 0 && now - start > std::chrono::duration<double>(options.seconds)) break;
    std::this_thread::sleep_until(
        now + std::chrono::duration<double>(1.0 / loop.app().targetFrameRate));
  }
}
