// Draws the plan of a level, from its file or while it is still a drawing:
//
//   show-level content/levels/drawings/t1_b20.txt plan.svg

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "LevelDrawing.h"
#include "LevelPlan.h"
#include "engine/App.h"
#include "engine/Log.h"
#include "levels/LevelSetup.h"

int main(int count, char** arguments) {
  namespace fs = std::filesystem;
  if (count != 3) {
    std::fprintf(stderr, "show-level LEVEL.json|DRAWING.txt PLAN.svg\n");
    return 1;
  }
  App app(Files(fs::temp_directory_path() / "show-level",
      {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)}));
  app.logger->SetFilter(LogLevel::Error);
  const fs::path file = fs::absolute(arguments[1]);
  try {
    const auto text = Folder(file.parent_path()).Read(file.filename());
    if (!text) throw std::runtime_error("it can't be read");
    LevelSetup level =
        file.extension() == ".txt" ? ReadDrawing(*text) : LevelSetup::FromJson(*text, "the file");
    level.AssignNodesFromIds();
    level.SetElementStates();
    std::ofstream plan(arguments[2]);
    plan << DrawPlan(level);
    if (!plan.flush())
      throw std::runtime_error(std::string("nothing can be written to ") + arguments[2]);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s: %s\n", file.c_str(), error.what());
    return 1;
  }
  return 0;
}
