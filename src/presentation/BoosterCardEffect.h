#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/PointerEvents.h"

class BoosterItem;
class Picture;
class Sprite;
class WorldText;

// The card of a booster, held up for all to see. Tapping it starts the chosen booster at once, or
// puts it back if it waits for a card of the board.
class BoosterCardEffect : public Component, public PointerEvents {
  COMPONENT(BoosterCardEffect, Component)

 public:
  // What isn't given stays as the template has it. Without an item, taps do nothing special.
  void Init(Ref<Picture> cardSprite, const std::string& text, Ref<BoosterItem> boosterItem = {});
  void Show(bool withRotation);
  void Hide();  // and it is gone

  // ---- Called by its clips
  void OnHideBooster();  // the board's cards are no targets any more
  void Shrink();
  void Deactivate();

 private:
  void Validate() const override;
  void OnPointerClick(const Pointer&) override;

  Ref<Sprite> cardImage;
  Ref<WorldText> titletext;
  Ref<BoosterItem> item;
};
