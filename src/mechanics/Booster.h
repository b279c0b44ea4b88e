#pragma once

#include "engine/Component.h"

class BoosterItem;
class Button;
class Text;

// The button of a booster in a level, with how many the player owns or what the next one costs.
class Booster : public Component {
  COMPONENT(Booster, Component)

 public:
  void Init();
  void EnableBooster(bool enabled);
  void Refresh();

  Ref<BoosterItem> item;

 private:
  Ref<Button> button;
  Ref<Text> countText, priceText;
};
