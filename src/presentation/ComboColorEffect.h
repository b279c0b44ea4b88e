#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Picture.h"
#include "levels/deal/Card.h"

class Sprite;

NAMES(CardColor, Hearts, Diamonds, Clubs, Spades, None)

// What a card of that suit sends to the streak.
struct ComboImage {
  RECORD(ComboImage)

  Ref<Picture> sprite, whiteSprite;
  CardColor color = CardColor::None;
};

// What flies from a card to its pin: it starts as white light and takes on the card's colour.
class ComboColorEffect : public Component {
  COMPONENT(ComboColorEffect, Component)

 public:
  void SetSprite(CardColor cardColor);

 private:
  void Validate() const override;
  const ComboImage* ImageOf(CardColor cardColor) const;

  std::vector<ComboImage> comboImages;  // one for each suit
  Ref<Sprite> visual, whiteVisual;
};
