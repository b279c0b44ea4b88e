/*
 * Runs a star counter through a reward. InitPanel shows the total without the stars still in
 * flight, Update publishes where the icon rests, and UpdatePanel shows the final number and clears
 * the CurrencyManager's starsAdded.
 */
#include "player/StarsPanel.h"

#include <algorithm>
#include <utility>

#include "engine/Animator.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "framework/GameEvent.h"
#include "framework/PositionVariables.h"
#include "library/AmountText.h"
#include "player/CurrencyManager.h"

DESCRIBE(StarsPanel, animator, starsAmountText, taskStarRT, starPosition, starTransform, iconImage,
    updatedEvent)
OPTIONAL(StarsPanel, starTransform, starPosition, updatedEvent)

void StarsPanel::InitPanel(int currentAmount, int added) {
  // With 10 stars of which 3 are still to come it shows 7; it never goes below 0.
  starsAmountText->SetText(AmountText(std::max(0, currentAmount - added)));
  if (starTransform) starTransform->value = Owner();
}

// Stars may start while the counter still slides in, or waits above the screen: they end where it
// rests in view.
void StarsPanel::Update() {
  const Vec3 place = taskStarRT->WorldPosition();
  const bool isInView = FindAbove<Canvas>()->ToScreen(place).y < App::State<Screen>().size.y;
  // The exchange comes first so that lastPlace is renewed each frame, in view or not. Two equal
  // frames in a row mean that the panel rests.
  if (place == std::exchange(lastPlace, place) && isInView) SetPosition();
}

void StarsPanel::SetPosition() {
  if (starPosition) starPosition->value = taskStarRT->WorldPosition();
}

void StarsPanel::UpdatePanel(int starsAmount) {
  starsAmountText->SetText(AmountText(starsAmount));
  // Cleared before the event is raised, so listeners already find 0.
  Manager::Get<CurrencyManager>()->starsAdded = 0;
  if (updatedEvent) updatedEvent->Raise();
}

void StarsPanel::ChangeIcon(Ref<Picture> icon) {
  if (icon) iconImage->SetPicture(icon);
}
