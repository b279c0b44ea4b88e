#pragma once

#include "engine/Component.h"
#include "levels/deal/Card.h"

class Button;
class Image;

// One card of a row from which the player chooses.
class CardPromptButton : public Component {
  COMPONENT(CardPromptButton, Component)

 public:
  // Shows the card's face, or just its suit when it has no value.
  void Init(const Card& card, Action callback);
  void Select() { callback(); }

  Card card;

 private:
  void OnCreate() override;

  Ref<Image> image;
  Action callback;
};
