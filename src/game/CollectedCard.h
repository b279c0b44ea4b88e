#pragma once

#include "engine/Hold.h"
#include "engine/Routine.h"

class Reward;
class TweeningConfigsSet;

// What the card of a kind does that is collected as soon as it turns up: it leaves the board at
// once, gives what it has, and is gone.
class CollectedCard : public Component {
  COMPONENT(CollectedCard, Component)

 public:
  void GiveCards(Reward& reward, TweeningConfigsSet& pickUp, Vec3 heldAt);
  void GiveCoins(Reward& reward);
  void GoAway();  // it has given it already

 private:
  void OnDisable() override { cardsToCome = nullptr; }  // also when a level is left meanwhile
  void LeaveBoard();
  Routine GiveCardsCO(Ref<Reward> reward);
  Routine GiveCoinsCO(Ref<Reward> reward);
  Routine GoAwayCO();
  void Finish();

  Hold cardsToCome;  // the level isn't won before it has given them
};
