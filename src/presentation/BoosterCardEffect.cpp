/*
 * Shows a booster's card and passes taps on to the BoosterManager. Show and Hide only set
 * triggers; the object is destroyed when a clip calls Shrink or Deactivate.
 */
#include "presentation/BoosterCardEffect.h"

#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Sprite.h"
#include "engine/WorldText.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/BoosterManager.h"
#include "presentation/CameraManager.h"

DESCRIBE(BoosterCardEffect, cardImage, titletext, OnHideBooster, Shrink, Deactivate)

void BoosterCardEffect::Validate() const {
  // Init uses the image and the title without testing them, so a template lacking either is
  // rejected here.
  if (!cardImage || !titletext) throw std::runtime_error("The card or its title is not assigned");
  Get<Animator>().NeedsTriggers({"Effect1", "Effect2", "Hide"});
}

void BoosterCardEffect::Init(
    Ref<Picture> cardSprite, const std::string& text, Ref<BoosterItem> boosterItem) {
  const float boardScale = CameraManager::GetAdjustedScale();
  // Width and height follow the board's scale, the depth keeps its own.
  Owner().scale = Vec3(boardScale, boardScale, Owner().scale.z);
  item = boosterItem;
  if (cardSprite) cardImage->picture = cardSprite;
  if (!text.empty()) titletext->SetText(text);
}

void BoosterCardEffect::Show(bool withRotation) {
  Get<Animator>().Trigger(withRotation ? "Effect1" : "Effect2");
}

void BoosterCardEffect::Hide() { Get<Animator>().Trigger("Hide"); }

void BoosterCardEffect::OnPointerClick(const Pointer&) {
  if (!item) return;
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  // A booster that waits for input is taken back; otherwise only a flag is set, and the
  // BoosterManager has to act on it.
  if (item->waitForInput) return boosters.RevertBooster();
  boosters.boosterCardClicked = true;
}

void BoosterCardEffect::OnHideBooster() {
  if (!Manager::Contains<BoosterManager>()) return;  // it is only looked at
  Manager::Get<BoosterManager>()->DisableCardsForBoosters();
}
void BoosterCardEffect::Shrink() { Owner().Destroy(); }
void BoosterCardEffect::Deactivate() { Owner().Destroy(); }
