#pragma once

#include "model/ModelModule.h"

// Whether faces are chosen by plan while a level is played.
class DynamicMinigameSystemModule : public ModelModule {
 public:
  bool GetDynamicSystemEnabled() const { return IsOne("dynamic.minigame.system.enabled"); }
  bool GetNewStreakBreakingEnabled() const { return IsOne("adhoc.new.streak.breaking"); }
  bool GetNewSameStackBreakingEnabled() const { return IsOne("adhoc.new.same.stack.breaking"); }
  bool GetNewBoardCardsCountingEnabled() const { return IsOne("adhoc.new.board.cards.counting"); }
};
