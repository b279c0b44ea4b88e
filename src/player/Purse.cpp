/*
 * Counts collected items and runs the number up on the screen. AddItems books the amount at once
 * and remembers the old count; the clip "Show" then calls ChangeText, whose timer calls Show until
 * the displayed number has caught up with collectedItems.
 */
#include "player/Purse.h"

#include <algorithm>
#include <cmath>

#include "engine/Animator.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "framework/PositionVariables.h"
#include "library/AmountText.h"
#include "mechanics/SpecialItemsManager.h"

DESCRIBE(Purse, textChangeTime, coinsTargetPosition, pursePosition, coinsTarget, coinsText,
    iconImage, animator, ChangeText)

constexpr double stepSeconds = 0.05;  // between two numbers of a count

void Purse::Validate() const { animator->NeedsCalls({"ChangeText"}); }

void Purse::Init() {
  // A count still running from the last level would write over the 0.
  countUp.Cancel();
  collectedItems = 0;
  Show(0);
  const SpecialItemsManager& items = *Manager::Get<SpecialItemsManager>();
  if (items.ShouldItemPurseBeEnabled()) iconImage->SetPicture(items.GetSpecialItemSprite());
}

int Purse::GetColectedCoins() const {
  // When the purse holds special items, they must not be paid out as coins.
  return Manager::Get<SpecialItemsManager>()->ShouldItemPurseBeEnabled() ? 0 : collectedItems;
}

void Purse::SetPosition() {
  coinsTargetPosition->value = pursePosition->value = coinsTarget->WorldPosition();
}

void Purse::AddItems(int amount) {
  itemsDelta = amount;
  previousItemsAmount = collectedItems;
  collectedItems += amount;
  if (amount > 0) {
    animator->Trigger("Show");
  } else {
    // Nothing was gained, so no clip runs that would make this call.
    ChangeText();
  }
}

void Purse::ChangeText() {
  countUp.Cancel();
  if (itemsDelta <= 0) return Show(collectedItems);

  const float steps = textChangeTime / static_cast<float>(stepSeconds);
  // Rounded up so the count ends in time: 0.5 s give 10 steps, and 23 items go up by 3, reaching
  // 23 at the eighth, where std::min cuts off 24.
  const int step = static_cast<int>(std::ceil(static_cast<float>(itemsDelta) / steps));
  shownItems = previousItemsAmount;
  countUp = Every(stepSeconds, Do([this, step] {
    Show(std::min(shownItems + step, collectedItems));
    if (shownItems == collectedItems) countUp.Cancel();
  }));
}

void Purse::Show(int items) {
  shownItems = items;
  coinsText->SetText(AmountText(items));
}
