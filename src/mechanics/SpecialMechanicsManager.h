#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"

enum class GameMechanic {
  Weed,
  Butterfly,
  Vine,
  ScCard,
  Cookie,
  Blanket,
  ExtraCard,
  MorphingCard,
  ChangerCard,
  ClamCracker,
  Rope,
  Wild
};

// Knows which special mechanics a level has: its name tells them, like "t155_weed_b30". So far none
// of them plays along: docs/levels.md says what works.
class SpecialMechanicsManager : public Manager {
  COMPONENT(SpecialMechanicsManager, Manager)

 public:
  void Init() override {}
  void CheckUsedMechanics(const std::string& levelName);  // "": the level that is loaded
  bool HasMechanic(GameMechanic mechanic) const;
  bool AreMechanicsImpementedInDynamicSystem() const { return true; }

  void ClearLists() {}
  void StartGame() {}  // the cards are dealt
  void GameOver() {}
  void SetPositions(const std::string& levelName) {}
  void CheckAllRopes() {}

  std::vector<GameMechanic> levelMechanics;  // in the order of the name
};
