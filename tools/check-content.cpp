// Reads all scenes, templates and assets as the game does, and the story, and says what is wrong
// with them, a line each with file, object and field. When nothing is, it plays: what only shows
// then is logged. With --lines it prints those of the dialogues that the texts lack.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "PlayCheck.h"
#include "StoryCheck.h"
#include "engine/App.h"
#include "engine/Bundle.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "framework/BuildKind.h"
#include "screens/UIConnectedState.h"

// "Object:Component.field: what is wrong", without the file and the objects around it.
static std::string_view FaultOf(std::string_view line) {
  return line.substr(line.rfind('/', line.find(':')) + 1);
}

// Whoever refers to a faulty file can't be read either, and a template has all faults of those that
// it holds: only the fault itself is told.
static std::vector<std::string> Causes(std::vector<std::string> wrong) {
  std::ranges::stable_sort(wrong, {}, [](const std::string& line) {
    const bool isSample = line.find("/samples/") != line.npos;  // of something else
    const auto depth = std::ranges::count(line.substr(0, line.find(':')), '/');
    return std::pair(isSample, depth);
  });
  std::vector<std::string> causes;
  for (const std::string& line : wrong) {
    const bool isTold = std::ranges::any_of(causes, [&line](const std::string& cause) {
      return line.ends_with(": " + cause) || FaultOf(line) == FaultOf(cause);
    });
    if (!isTold) causes.push_back(line);
  }
  return causes;
}

// What no single file can know: whether each screen is there and has its layout, with buttons that
// call what the screen can do.
static void CheckScreens(std::vector<std::string>& wrong) {
  const Template& screens = App::State<Content>().Get<Template>("managers/Screens");
  const auto all = screens.tree->FindAllBelow<State>(true);
  for (const Type* type : Type::All()) {
    const auto isIt = [type](const Ref<State>& screen) { return &screen->GetType() == type; };
    if (type->make && type->Is(State::type) && std::ranges::none_of(all, isIt)) {
      wrong.push_back("templates/managers/Screens: there is no " + std::string(type->name));
    }
  }
  for (const Ref<UILayoutState>& screen : screens.tree->FindAllBelow<UILayoutState>(true)) {
    try {
      screen->CheckLayout();
    } catch (const std::exception& error) {
      wrong.push_back("templates/" + screen->GetPathToTemplate() + ": " + error.what());
    }
  }
}

static int PrintMissingLines() {
  const Files files(Folder(""), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
  App app(files);
  try {
    std::fputs(MissingLines().c_str(), stdout);
  } catch (const std::exception& error) {
    LogError(error.what());  // a file of texts can't be read
  }
  return app.logger->TakeErrors().empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

static bool IsReadable() {
  const Files files(Folder(""), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
  App app(files);
  // What comes with the game can't need what comes later in a bundle, but for the samples.
  std::vector<std::string> wrong = Causes(App::State<Content>().Check());
  std::erase_if(wrong, [](const std::string& line) { return line.starts_with("scenes/samples/"); });
  Bundle::AddAll(MADE_CONTENT_FOLDER "/Bundles", app.files);
  if (wrong.empty()) wrong = Causes(App::State<Content>().Check());
  if (wrong.empty()) {
    wrong = CheckStory();
    CheckScreens(wrong);
  }
  for (const std::string& line : wrong) std::puts(line.c_str());
  return wrong.empty() && app.logger->TakeErrors().empty();
}

int main(int count, char** arguments) {
  isDebugBuild = false;  // which tells more than a designer wants to know
  if (count > 1 && std::string_view(arguments[1]) == "--lines") return PrintMissingLines();
  try {
    if (!IsReadable() || !CheckByPlaying()) return EXIT_FAILURE;
    std::puts("The content is whole.");
  } catch (const std::exception& error) {
    std::puts(error.what());
    return EXIT_FAILURE;
  }
}
