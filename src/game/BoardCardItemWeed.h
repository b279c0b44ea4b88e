#pragma once

#include "game/BoardCardItemNormal.h"

// A card with a rank on which a weed grows.
class BoardCardItemWeed : public BoardCardItemNormal {
  COMPONENT(BoardCardItemWeed, BoardCardItemNormal)

 public:
  void Init(MonoCard&, int) override {}
  ForceMatchType GetForcedMatchType() const override { return ForceMatchType::NotMatch; }
  float GetBoardValueForDynamicSystem(BoardCard&) override { return 1.5f; }
};
