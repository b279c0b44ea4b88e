#pragma once

#include "engine/Component.h"

class Image;
struct RewardWrapper;
class Text;

// One reward with its amount, as popups show them.
class RewardSlot : public Component {
  COMPONENT(RewardSlot, Component)

 public:
  void InitSlot(const RewardWrapper& wrapper);

  Ref<Image> image;

 private:
  Ref<Text> counter;
};
