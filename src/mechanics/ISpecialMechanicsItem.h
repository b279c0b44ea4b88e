#pragma once

#include <vector>

#include "engine/Ref.h"

class MonoCard;

// A piece that lies on the board of a running level and plays along: a blocker, a clam, a rope, a
// blanket. It registers with the SpecialMechanicsManager, which tells it what happens.
class ISpecialMechanicsItem {
 public:
  virtual ~ISpecialMechanicsItem() = default;

  virtual void RegisterSpecialMechanicsItem() = 0;
  virtual void UnregisterSpecialMechanicsItem() = 0;
  virtual bool CanPlayFurther() { return true; }  // false: what is left can never clear it
  virtual std::vector<Ref<MonoCard>> GetAffectedCards() { return {}; }  // that it holds

  virtual void OnCardTaken() {}    // a board card is on its way to the pile
  virtual void OnTaloonTaken() {}  // a card was drawn
  virtual void OnGameLost() {}
};
