/*
 * Dresses a flying effect in the two pictures of a card's suit.
 */
#include "presentation/ComboColorEffect.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Sprite.h"

DESCRIBE_RECORD(ComboImage, sprite, whiteSprite, color)
DESCRIBE(ComboColorEffect, comboImages, visual, whiteVisual)

void ComboColorEffect::Validate() const {
  // None comes last in CardColor, so the loop covers the four suits. SetSprite relies on this
  // check when it follows ImageOf's pointer without a test.
  for (int suit = 0; suit < static_cast<int>(CardColor::None); ++suit) {
    const auto color = static_cast<CardColor>(suit);
    if (!ImageOf(color)) throw std::runtime_error(std::string("No picture for ") + ToString(color));
  }
}

const ComboImage* ComboColorEffect::ImageOf(CardColor cardColor) const {
  const auto found = std::ranges::find(comboImages, cardColor, &ComboImage::color);
  return found == comboImages.end() ? nullptr : &*found;
}

void ComboColorEffect::SetSprite(CardColor cardColor) {
  const ComboImage& image = *ImageOf(cardColor);
  visual->picture = image.sprite;
  whiteVisual->picture = image.whiteSprite;
}
