#pragma once

#include <vector>

#include "engine/Component.h"

class BoardCard;

// Pulls cards along, one after the other. It stands behind each of them, as seen from the middle.
class Rake : public Component {
  COMPONENT(Rake, Component)

 public:
  void Init(std::vector<Ref<BoardCard>> cards);

  // ---- Called by its clip
  void Take();             // it has hold of the card, which follows from now on
  void SetRakePosition();  // it lets go and turns to the next one, or is gone

 private:
  void Validate() const override;
  void LateUpdate() override;

  float offsetToTarget = 1;     // from the middle of a card
  Ref<SceneObject> cardAnchor;  // where the card is held

  std::vector<Ref<BoardCard>> cards;
  size_t cardIndex = 0;  // of the next one
  Ref<BoardCard> currentCard;
  bool followRake = false;
};
