#pragma once

#include "engine/Component.h"
#include "engine/Picture.h"
#include "levels/deal/Card.h"

class Image;

enum class StreakPinState {
  Deactivated,  // from the start
  Activated,    // lit by an earlier card of the streak
  Active,       // lit by the last one
  Lost          // the streak is over, or its card was taken back
};

// One place on the streak's vine: a blossom for a red card, a leaf for a black one.
class StreakPin : public Component {
  COMPONENT(StreakPin, Component)

 public:
  void Init();
  void SetState(StreakPinState state);
  bool IsLit() const;
  void SetColorAndSprite(CardColor color);
  static CardColor ColorOf(CardColor card);  // a card without a suit goes with the one before

 private:
  void Validate() const override;

  Ref<Image> image;
  Ref<Picture> blackSprite, redSprite;
  StreakPinState state = StreakPinState::Deactivated;
};
