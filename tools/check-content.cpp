// Reads all scenes, templates and assets as the game does, and the story, and says what is wrong
// with them, a line each with file, object and field.

#include <cstdio>
#include <cstdlib>

#include "StoryCheck.h"
#include "engine/App.h"
#include "engine/Bundle.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "screens/UIConnectedState.h"

// What no single file can know: whether the buttons of each layout call what its screen can do.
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

int main() {
  const Files files(Folder(""), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
  App app(files);
  Bundle::AddAll(MADE_CONTENT_FOLDER "/Bundles", app.files);
  std::vector<std::string> wrong = App::State<Content>().Check();
  if (wrong.empty()) wrong = CheckStory();
  CheckLayouts(wrong);
  for (const std::string& line : wrong) std::puts(line.c_str());

  const std::vector<std::string> logged = app.logger->TakeErrors();
  if (!wrong.empty() || !logged.empty()) return EXIT_FAILURE;
  std::puts("The content is whole.");
}
