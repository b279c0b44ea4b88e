#pragma once

#include "model/ModelModule.h"

// When the player is asked how the game is. All values but the repetitions are numbers of levels.
class RateUsModule : public ModelModule {
 public:
  int GetMinimumLevelProgress() const { return settings->GetInt("rateus.minimum.level.progress"); }
  int GetMaximumTresholdLevelProgress() const {
    return settings->GetInt("rateus.max.treshold.level.progress");
  }
  int GetMaximumRepetitions() const { return settings->GetInt("rateus.max.repetitions"); }
  int GetRepetitionTreshold() const { return settings->GetInt("rateus.repetition.treshold"); }
  int GetRepetitionRange() const { return settings->GetInt("rateus.repetition.range"); }
  int GetConsecutiveWins() const { return settings->GetInt("rateus.consecutive.wins"); }
};
