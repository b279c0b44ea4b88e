#pragma once

#include "engine/Hold.h"
#include "engine/Routine.h"

class BoardCard;

// Digs out a card and what it uncovers, up to three. They go to the pile, whatever lies there.
class Shovel : public Component {
  COMPONENT(Shovel, Component)

 public:
  void Init(Vec3 offset, BoardCard& clickedCard);
  void DigCard();  // called by the clip, in each round

 private:
  void OnDestroy() override;
  void Validate() const override;
  void Finish();
  Routine LeaveCO();

  int maxDigs = 3;
  Vec3 offset{0};  // from the card that it digs
  int currentIndex = 0;
  Ref<BoardCard> nextCard;
  Hold running;
};
