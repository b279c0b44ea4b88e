#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Hold.h"

class BoardCard;

// Blows cards to the pile, whatever lies there, one a gust. They don't count for the streak.
class Wind : public Component {
  COMPONENT(Wind, Component)

 public:
  void Init(
      std::vector<Ref<BoardCard>> cards, bool countStreak, bool isRevertable, Action callback);

  // ---- Called by its clip
  void GotoNextCard();  // a gust
  void Disable();

 private:
  void Validate() const override;
  void BlowCard(BoardCard& card);
  void OnWindEnd();

  Vec3 spawnPosition{0};
  std::vector<Ref<BoardCard>> cardsToBlow;
  size_t currentIndex = 0;
  bool countStreak = false, isRevertable = false;
  Action callback;
  Hold running, collecting;
};
