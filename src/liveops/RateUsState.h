#pragma once

#include "screens/UIConnectedState.h"

// Asks the player for a rating in the store. Who doesn't like the game can write why.
class RateUsState : public SolitaireState<>, public IClosableUIState {
  COMPONENT(RateUsState, SolitaireState<>)

 public:
  void CloseStateOnSystemButton() override { CloseUnanswered(); }

 private:
  void Answer(Action then);
  void PositiveRate();
  void NegativeRate();
  void CloseUnanswered();
};
