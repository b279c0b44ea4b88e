#pragma once

#include "mechanics/CardBlocker.h"

class CardElement;

// Holds cards until a streak is long enough, and brings those that are inside. So far it never
// opens.
class ClamCracker : public CardBlocker {
  COMPONENT(ClamCracker, CardBlocker)

 public:
  void Init(const std::vector<Ref<BoardCard>>& held, const std::vector<CardElement*>& inside,
      int streakToOpen);

  std::vector<CardElement*> cardsInside;  // of the level being played
  int requiredStreak = 0;
};
