/*
 * Turns the state of a pin into an animation and the colour of its card into a picture. The state
 * is kept here so that SetState can tell what the pin looked like before.
 */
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
  // Setting the same state again doesn't restart its animation.
  if (to == state) return;
  const bool wasLit = IsLit();
  state = to;
  Animator& animator = Get<Animator>();
  switch (state) {
    case StreakPinState::Deactivated: return animator.Play("Deactivate");
    case StreakPinState::Activated: return animator.Play("Active");
    case StreakPinState::Active: return animator.Play("Activate");
    case StreakPinState::Lost:
      // A pin that wasn't lit has nothing to lose and keeps its look.
      if (wasLit) animator.Play("Lost");
      return;
  }
}

CardColor StreakPin::ColorOf(CardColor card) {
  return card == CardColor::None ? Manager::Get<StreakManager>()->GetColorForNone() : card;
}

void StreakPin::SetColorAndSprite(CardColor color) {
  // Relies on the order of CardColor: the red suits come no later than Diamonds.
  image->SetPicture(ColorOf(color) <= CardColor::Diamonds ? redSprite : blackSprite);
}
