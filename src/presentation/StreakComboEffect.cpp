/*
 * Picks the picture for a combo from a list and goes round when the list ends.
 */
#include "presentation/StreakComboEffect.h"

#include <stdexcept>

#include "engine/Image.h"

DESCRIBE(StreakComboEffect, numberSprites, countImage)

void StreakComboEffect::Validate() const {
  if (numberSprites.empty() || !countImage)
    throw std::runtime_error("There are no numbers to show");
}

void StreakComboEffect::PlayEffect(int combo) {
  // With 5 pictures, combo 5 takes index 4 and combo 6 index 0 again.
  countImage->SetPicture(numberSprites[(combo - 1) % numberSprites.size()]);
}
