// Reads all scenes, templates and assets as the game does, and the story, and says what is wrong
// with them, a line each with file, object and field. With --lines it prints those of the dialogues
// that the texts lack.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <iterator>

#include "StoryCheck.h"
#include "engine/App.h"
#include "engine/Bundle.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "screens/UIConnectedState.h"

// Whoever refers to a faulty file can't be read either: only the fault itself is told.
static std::vector<std::string> Causes(const std::vector<std::string>& wrong) {
  std::vector<std::string> causes;
  std::ranges::copy_if(wrong, std::back_inserter(causes), [&wrong](const std::string& line) {
    return std::ranges::none_of(
        wrong, [&line](const std::string& cause) { return line.ends_with(": " + cause); });
  });
  return causes;
}

// What no single file can know: whether each screen has its layout, with buttons that call what the
// screen can do.
static void CheckLayouts(std::vector<std::string>& wrong) {
  const Template& screens = App::State<Content>().Get<Template>("managers/Screens");
  for (const Ref<UILayoutState>& screen : screens.tree->FindAllBelow<UILayoutState>(true)) {
    try {
      screen->CheckLayout();
    } catch (const std::exception& error) {
      wrong.push_back(error.what());
    }
  }
}

static int PrintMissingLines() {
  try {
    std::fputs(MissingLines().c_str(), stdout);
  } catch (const std::exception& error) {
    LogError(error.what());  // a file of texts can't be read
  }
  return App::Current().logger->TakeErrors().empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

int main(int count, char** arguments) {
  const Files files(Folder(""), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
  App app(files);
  if (count > 1 && std::string_view(arguments[1]) == "--lines") return PrintMissingLines();
  // What comes with the game can't need what comes later in a bundle, but for the samples.
  std::vector<std::string> wrong = Causes(App::State<Content>().Check());
  std::erase_if(wrong, [](const std::string& line) { return line.starts_with("scenes/samples/"); });
  Bundle::AddAll(MADE_CONTENT_FOLDER "/Bundles", app.files);
  if (wrong.empty()) wrong = Causes(App::State<Content>().Check());
  if (wrong.empty()) {
    wrong = CheckStory();
    CheckLayouts(wrong);
  }
  for (const std::string& line : wrong) std::puts(line.c_str());

  const std::vector<std::string> logged = app.logger->TakeErrors();
  if (!wrong.empty() || !logged.empty()) return EXIT_FAILURE;
  std::puts("The content is whole.");
}
