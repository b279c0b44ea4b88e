// The game as players start it.

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <thread>

#include "LinkBox.h"
#include "Photographer.h"
#include "StartedGame.h"
#include "engine/Log.h"
#include "engine/Pixels.h"
#include "engine/Renderer.h"
#include "engine/Speakers.h"
#include "engine/Window.h"
#include "framework/BuildKind.h"
#include "services/DeepLinkManager.h"

namespace {

// A picture that is missing or can't be decoded leaves the window's icon as it is.
void ShowIcon(Window& window) {
  const auto icon = Folder(MADE_CONTENT_FOLDER).Read("art/pictures/app_icon.png");
  const auto pixels = icon ? DecodePixels(*icon, "The icon") : std::nullopt;
  if (pixels) window.SetIcon(*pixels);
}

int Play(const Options& options) {
  const std::filesystem::path folder = Files::PlatformDataFolder();
  // Tried before a window opens, so a second start that only brings a link ends unseen. If no game
  // takes it, this one starts, and StartedGame saves the link for itself.
  if (!options.link.empty() && LinkBox::Drop(folder, options.link)) {
    std::puts("The game that runs already follows the link");
    return EXIT_SUCCESS;
  }
  // Declared before the game, and so destroyed after it: the game's app draws with the renderer,
  // which was built on the window.
  std::optional<Window> window;
  std::optional<Renderer> renderer;
  std::optional<Speakers> speakers;
  if (!options.headless) {
    window.emplace(
        Window::Options{.title = "Paper Garden", .width = options.width, .height = options.height});
    renderer.emplace(*window);
  }
  StartedGame game(options, renderer ? &*renderer : nullptr);
  // If another game has the box already, this one stays without, and Take below returns nothing.
  LinkBox links(folder);
  if (window) {
    game.app().Draw();  // the hedge at once: the garden behind it needs a moment
    window->Show();
    ShowIcon(*window);
    speakers.emplace();
  }

  using Clock = std::chrono::steady_clock;
  using Seconds = std::chrono::duration<double>;
  const Clock::time_point start = Clock::now();
  for (Clock::time_point last = start;;) {
    const Clock::time_point now = Clock::now();
    const double seconds = Seconds(now - last).count();
    last = now;
    if (window) window->PassEvents(game.app());
    // Saved before Advance, so that the coming step can already see it.
    if (const auto link = links.Take()) DeepLinkManager::SaveDeeplink(*link);
    if (!game.Advance(seconds)) break;
    if (speakers) speakers->Follow(game.app());
    if (window) window->Show();
    if (options.seconds > 0 && now - start > Seconds(options.seconds)) break;

    // The screen sets the pace. Who sleeps until its very next picture misses one now and then.
    constexpr double wakesEarlier = 0.002;
    // At 60 frames a second this wakes 14.7 ms after the frame began, however much of that the
    // work has used up.
    std::this_thread::sleep_until(now + Seconds(1.0 / game.app().targetFrameRate - wakesEarlier));
  }
  // Whoever started it from a script learns whether all went well.
  return game.app().logger->TakeErrors().empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace

int main(int count, char** arguments) {
#ifdef FOR_PLAYERS
  // Changed before the options are read and the game is built, so both run with the final value.
  isDebugBuild = false;
#endif
  const Options options = ReadOptions(count, arguments);
  const bool isPhotographed = !options.picture.empty();
  try {
    return isPhotographed ? TakePictures(options) : Play(options);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    // Unseen runs get the message on stderr alone, since nobody may be there to close a window.
    if (!options.headless && !isPhotographed) Window::TellFailure(error.what());
    return EXIT_FAILURE;
  }
}
