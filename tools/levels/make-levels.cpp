// Makes levels of their drawings: make-levels content/levels/drawings/*.txt writes the level files
// beside that folder. docs/levels.md explains how levels are drawn.

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "LevelDrawing.h"
#include "engine/App.h"
#include "levels/LevelSetup.h"

int main(int count, char** arguments) {
  namespace fs = std::filesystem;
  App app(Files(fs::temp_directory_path() / "make-levels", {}));
  int failures = 0;
  for (int i = 1; i < count; ++i) {
    const fs::path drawing = fs::absolute(arguments[i]);
    try {
      const auto text = Folder(drawing.parent_path()).Read(drawing.filename());
      if (!text) throw std::runtime_error("can't be read");
      const std::string level = ReadDrawing(*text).ToJson();  // before the old file is touched
      const fs::path file = drawing.parent_path().parent_path() / drawing.stem();
      std::ofstream(file.string() + ".json") << level << '\n';
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s, %s\n", arguments[i], error.what());
      ++failures;
    }
  }
  return failures ? 1 : 0;
}
