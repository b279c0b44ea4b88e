#pragma once

#include "game/BoardCardItemNormal.h"

// A card with a rank on which a weed grows. While that lets a card grow, it can't be taken.
class BoardCardItemWeed : public BoardCardItemNormal {
  COMPONENT(BoardCardItemWeed, BoardCardItemNormal)

 public:
  void Init(MonoCard&, int) override {}
  void Play(BoardCard& card, bool addMove) override;
  void Reveal(BoardCard& card) override;
  ForceMatchType GetForcedMatchType() const override { return ForceMatchType::NotMatch; }
  float GetBoardValueForDynamicSystem(BoardCard&) override { return 1.5f; }
};
