#include "Photographer.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>

#include "StartedGame.h"
#include "engine/Log.h"
#include "engine/Pixels.h"
#include "engine/Renderer.h"
#include "engine/Window.h"

namespace {

std::string Numbered(const std::string& file, size_t number) {
  const size_t end = file.ends_with(".png") ? file.size() - 4 : file.size();
  return file.substr(0, end) + "-" + std::to_string(number) + ".png";
}

bool Save(const Pixels& picture, const std::string& file) {
  std::ofstream stream(file, std::ios::binary);
  stream << EncodePng(picture);
  if (stream.flush()) {
    std::printf("The picture is in %s\n", file.c_str());
    return true;
  }
  std::fprintf(stderr, "The picture can't be written to %s\n", file.c_str());
  return false;
}

}  // namespace

int TakePictures(const Options& options) {
  constexpr double frame = 1 / 60.0;
  Window window({.width = options.width, .height = options.height, .hidden = true});
  Renderer renderer(window);
  StartedGame game(options, &renderer);

  for (size_t taken = 0; taken < options.after.size();) {
    const bool isDue = game.SecondsOpen() + frame >= options.after[taken];
    game.app().draw = nullptr;  // nobody sees the frames in between
    if (isDue) renderer.Attach(game.app());
    if (!game.Advance(frame)) break;
    if (!isDue) continue;

    ++taken;
    const bool isOnly = options.after.size() == 1;
    const std::string file = isOnly ? options.picture : Numbered(options.picture, taken);
    if (!Save(renderer.Picture(), file)) return EXIT_FAILURE;
  }
  return game.app().logger->TakeErrors().empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}
