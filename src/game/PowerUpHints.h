#pragma once

#include <string>
#include <vector>

#include "game/MinigameController.h"

class BoardCard;

// When no card fits, the button of a tool may draw attention to itself: of one that could finish
// the streak now. Which tools do so, and in which order, the model says.
class PowerUpHints : public MinigameController {
  COMPONENT(PowerUpHints, MinigameController)

 public:
  void SetUpPowerUpAnimationFromModel();  // a level starts
  void HandlePowerUpAnimation();          // a card has landed, others have come, or a vine was cut

 private:
  struct PowerUpAnimationModelEntry {
    int conditionIndex, priority, maxTalon, modifier;
  };

  bool ShouldCheckForPowerUpAnimation() const;
  std::string GetPowerUpAnimationToPlay() const;  // the booster's id, or ""

  // What keeps its booster from finishing the streak now: a number of the model, by name, or the
  // cards. Null: it can.
  const char* FindObstacle(const PowerUpAnimationModelEntry& entry, int remaining) const;
  bool CanFinishStreakWithWildcard(int remaining) const;
  bool CanFinishStreakWithScissors(int remaining) const;
  bool CanFinishStreakFromShovel(int remaining) const;

  bool arePowerUpAnimationsEnabled = false;
  std::vector<PowerUpAnimationModelEntry> powerUpAnimationModel;  // the highest priority first
};
