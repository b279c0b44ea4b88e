#include "mechanics/StreakPin.h"

#include "engine/Animator.h"
#include "engine/Image.h"
#include "mechanics/StreakManager.h"

DESCRIBE(StreakPin, image, blackSprite, redSprite)

void StreakPin::Validate() const {
  Get<Animator>().NeedsStates({"Deactivate", "Activate", "Active", "Lost"});
}

void StreakPin::Init() { state = StreakPinState::Deactivated; }

bool StreakPin::IsLit() const {
  return state == StreakPinState::Activated || state == StreakPinState::Active;
}

void StreakPin::SetState(StreakPinState to) {
  if (to == state) return;
  const bool wasLit = IsLit();
  state = to;
  Animator& animator = Get<Animator>();
  switch (state) {
    case StreakPinState::Deactivated: return animator.Play("Deactivate");
    case StreakPinState::Activated: return animator.Play("Active");
    case StreakPinState::Active: return animator.Play("Activate");
    case StreakPinState::Lost:
      if (wasLit) animator.Play("Lost");
      return;
  }
}

Ref<Picture> StreakPin::PictureOf(CardColor color) const {
  if (color == CardColor::None) color = Manager::Get<StreakManager>()->GetColorForNone();
  return color == CardColor::Hearts || color == CardColor::Diamonds ? redSprite : blackSprite;
}

void StreakPin::SetColorAndSprite(CardColor color) { image->SetPicture(PictureOf(color)); }
