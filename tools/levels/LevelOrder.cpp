#include "LevelOrder.h"

#include <fmt/format.h>

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "SpecialPieces.h"
#include "engine/Files.h"
#include "levels/LevelSetup.h"

namespace {

std::string ReadFile(const Folder& content, const std::string& name) {
  if (auto text = content.Read(name)) return *text;
  throw std::runtime_error(name + " is missing");
}

bool CanBePlayed(const Folder& content, const std::string& level) {
  const std::string file = "levels/" + level + ".json";
  const LevelSetup setup = LevelSetup::FromJson(ReadFile(content, file), file);
  return std::ranges::all_of(FindSpecialPieces(setup), &SpecialPiece::isAlive);
}

}  // namespace

std::string MakeLevelsInfo(const Folder& content) {
  const std::string key = "  \"level.order.number.";
  const std::string before = ReadFile(content, "model/levelsInfo.json");
  std::string text = before.substr(0, before.find(key));

  std::istringstream lines(ReadFile(content, "levels/order.txt"));
  int number = 0;
  for (std::string line, level; std::getline(lines, line);) {
    std::istringstream words(line.substr(0, line.find('#')));
    if (!(words >> level) || !CanBePlayed(content, level)) continue;
    text += fmt::format("{}{}{}\": \"{}\"", number ? ",\n" : "", key, number + 1, level);
    ++number;
  }
  return text + "\n}\n";
}
