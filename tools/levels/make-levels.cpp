// Makes levels of their drawings: make-levels content/levels/drawings/t1_b20.txt writes the level
// file beside that folder. Without arguments it makes all levels of the game, and their order.
// docs/levels.md explains how levels are drawn.

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "LevelDrawing.h"
#include "LevelOrder.h"
#include "engine/App.h"
#include "engine/Log.h"
#include "levels/LevelSetup.h"

namespace {

namespace fs = std::filesystem;

void MakeLevel(const fs::path& drawing) {
  const auto text = Folder(drawing.parent_path()).Read(drawing.filename());
  if (!text) throw std::runtime_error("can't be read");
  const std::string level = ReadDrawing(*text).ToJson();  // before the old file is touched
  const fs::path file = drawing.parent_path().parent_path() / drawing.stem();
  std::ofstream(file.string() + ".json") << level << '\n';
}

}  // namespace

int main(int count, char** arguments) {
  App app(Files(fs::temp_directory_path() / "make-levels", {}));
  app.logger->SetFilter(LogLevel::Error);
  const Folder content(CONTENT_FOLDER);
  const bool makesAll = count == 1;

  std::vector<fs::path> drawings(arguments + 1, arguments + count);
  if (makesAll) {
    for (const std::string& file : content.List("levels/drawings", ".txt")) {
      drawings.push_back(content.path / file);
    }
  }

  int failures = 0;
  const auto tryTo = [&failures](const std::string& what, auto&& make) {
    try {
      make();
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s, %s\n", what.c_str(), error.what());
      ++failures;
    }
  };
  for (const fs::path& drawing : drawings) {
    tryTo(drawing, [&drawing] { MakeLevel(fs::absolute(drawing)); });
  }
  if (makesAll) {
    tryTo("The order", [&content] {
      const std::string order = MakeLevelsInfo(content);
      std::ofstream(content.path / "model/levelsInfo.json") << order;
    });
  }
  return failures ? 1 : 0;
}
