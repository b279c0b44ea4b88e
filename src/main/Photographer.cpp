/*
 * Plays the game in a hidden window, in fixed steps of a sixtieth of a second and without
 * sleeping, and saves chosen frames as PNG. TakePictures normally waits for each time in
 * options.after; with options.reads, PhotographStory goes through the dialogues instead and saves
 * the moments at which the wanted one asks for the player. Both leave frames undrawn by clearing
 * the app's draw, and attach the renderer again just before the frame they save. Errors in the log
 * make the exit code a failure even when the pictures were written.
 */
#include "Photographer.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>

#include "StartedGame.h"
#include "engine/Log.h"
#include "engine/Pixels.h"
#include "engine/Renderer.h"
#include "engine/Window.h"
#include "screens/StateMachineManager.h"
#include "solo/StoryReader.h"
#include "story/dialogue/DialogueState.h"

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

constexpr double frame = 1 / 60.0;

void Play(StartedGame& game, double seconds) {
  game.app().draw = nullptr;  // nobody sees it
  // Rounds up to whole frames: even 0.01 seconds plays one.
  for (; seconds > 0; seconds -= frame) game.Advance(frame);
}

// Reads all stories up to the wanted one, so that it plays in the garden that it belongs to. One
// that no task plays yet comes last.
bool PhotographStory(const Options& options, StartedGame& game, Renderer& renderer) {
  constexpr double secondsToSettle = 1.2;  // until a line is written, and its speaker stands
  Play(game, 3);
  const StoryReader reader;
  size_t taken = 0;
  std::vector<std::string> stories = StoryReader::AllStories();
  stories.push_back(options.dialogue);
  for (const std::string& story : stories) {
    const bool isWanted = story == options.dialogue;
    TheScreens().PushState<DialogueState>(std::make_shared<DialogueStateParameter>(story));
    Play(game, 1);
    while (TheScreens().IsCurrentStateA<DialogueState>()) {
      Play(game, 0.1);
      // The dialogue is looked at every tenth of a second of game time until it asks for something
      // or is over.
      if (!reader.Asked()) continue;
      if (isWanted) {
        Play(game, secondsToSettle);
        renderer.Attach(game.app());
        game.Advance(frame);
        // These pictures are numbered from 1 even if there is just one, since their count isn't
        // known beforehand.
        if (!Save(renderer.Picture(), Numbered(options.picture, ++taken))) return false;
      }
      // Asked again, because for the wanted story time has passed since the first answer, which
      // may no longer hold.
      if (const SceneObject* asked = reader.Asked()) reader.Tap(*asked);
    }
    if (isWanted) break;
  }
  return true;
}

}  // namespace

int TakePictures(const Options& options) {
  Window window({.width = options.width, .height = options.height, .hidden = true});
  Renderer renderer(window);
  Options opened = options;
  // Otherwise StartedGame would open the dialogue itself, before the stories that come ahead of
  // it.
  if (options.reads) opened.dialogue.clear();
  StartedGame game(opened, &renderer);
  if (options.reads && !PhotographStory(options, game, renderer)) return EXIT_FAILURE;
  if (options.reads) return game.app().logger->TakeErrors().empty() ? EXIT_SUCCESS : EXIT_FAILURE;

  for (size_t taken = 0; taken < options.after.size();) {
    // SecondsOpen stays 0 until the garden is open, so the time it takes to get there isn't
    // counted. The added frame makes the step that reaches the time the one that is drawn.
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
