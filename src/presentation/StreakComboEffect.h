#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Picture.h"

class Image;

// Shows the number of a combo. After the last number that there is, it begins anew.
class StreakComboEffect : public Component {
  COMPONENT(StreakComboEffect, Component)

 public:
  void PlayEffect(int combo);  // counts from 1

 private:
  void Validate() const override;

  std::vector<Ref<Picture>> numberSprites;
  Ref<Image> countImage;
};
