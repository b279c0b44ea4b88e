#include "mechanics/SpecialMechanicsManager.h"

#include <algorithm>
#include <sstream>

#include "levels/LevelGenerator.h"

DESCRIBE(SpecialMechanicsManager, GameOver)

// In the order of GameMechanic.
constexpr const char* mechanicTokens[] = {
    "weed", "bf", "v", "sc", "c", "blanky", "e", "mor", "chan", "clam", "rope", "w"};

void SpecialMechanicsManager::CheckUsedMechanics(const std::string& levelName) {
  levelMechanics.clear();
  std::istringstream parts(levelName.empty() ? LevelGenerator::levelName() : levelName);
  for (std::string part; std::getline(parts, part, '_');) {
    part.erase(part.find_last_not_of("0123456789") + 1);
    const auto token = std::ranges::find(mechanicTokens, part);
    if (token != std::end(mechanicTokens)) {
      levelMechanics.push_back(static_cast<GameMechanic>(token - std::begin(mechanicTokens)));
    }
  }
}

bool SpecialMechanicsManager::HasMechanic(GameMechanic mechanic) const {
  return std::ranges::find(levelMechanics, mechanic) != levelMechanics.end();
}
