// Reads all scenes, templates and assets as the game does, and the story, and says what is wrong
// with them, a line each with file, object and field.

#include <cstdio>
#include <cstdlib>

#include "StoryCheck.h"
#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"

int main() {
  const Files files(Folder(""), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
  App app(files);
  std::vector<std::string> wrong = App::State<Content>().Check();
  if (wrong.empty()) wrong = CheckStory();
  for (const std::string& line : wrong) std::puts(line.c_str());

  const std::vector<std::string> logged = app.logger->TakeErrors();
  if (!wrong.empty() || !logged.empty()) return EXIT_FAILURE;
  std::puts("The content is whole.");
}
