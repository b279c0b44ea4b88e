#pragma once

#include "engine/Component.h"

class BoardCard;

// Ties two cards together. So far it hangs loose.
class Rope : public Component {
  COMPONENT(Rope, Component)

 public:
  void Init(Ref<BoardCard> first, Ref<BoardCard> second, Color ropeColor);

  Ref<BoardCard> card1, card2;
  Color color;
};
