/*
 * Shows a coin balance and animates its changes. Changes wait in a queue, and one coroutine at a
 * time counts them: when it ends, TryToAnimate starts the next. A balance that is set meanwhile
 * waits in balanceToShow and replaces the counted number once the queue is empty. isAnimating
 * guards all this, so whoever stops the coroutine has to reset it. A tap opens the shop in a way
 * that depends on the current screen.
 */
#include "player/CreditsPanel.h"

#include <utility>

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Text.h"
#include "framework/PositionVariables.h"
#include "library/AmountText.h"
#include "player/CurrencyManager.h"
#include "player/ShopStartParam.h"
#include "screens/ButtonExtension.h"
#include "screens/CanvasManager.h"
#include "screens/StateMachineManager.h"
#include "screens/UIConnectedState.h"
#include "sound/AudioManager.h"

DESCRIBE(CreditsPanel, animator, coinsAmountText, targetLocation, coinsTarget, coinsPosition,
    coinsButton, coinsValueEffectTemplate, OnPurchase, OpenShop)
OPTIONAL(CreditsPanel, coinsButton)

constexpr float countInterval = 0.1f;  // of a count's time, for each of its steps
constexpr float changeSeconds = 1;     // then the change has risen and faded

void CreditsPanel::Validate() const {
  if (!coinsAmountText) throw std::runtime_error("It has no coinsAmountText to count in");
}

void CreditsPanel::OnCreate() {
  ButtonExtension::AddClickListener(coinsButton, Do(&CreditsPanel::OpenShop));
}

void CreditsPanel::Update() {
  if (coinsPosition) coinsPosition->value = coinsTarget->WorldPosition();
}

void CreditsPanel::EndCount() {
  if (!isAnimating || !Alive()) return;
  StopRoutines();
  isAnimating = false;

  // Adds up what the stopped count and the queue would have led to. With 150 as the present goal
  // and +20 and -30 waiting, it shows 140, unless a set balance is there to overrule it. No change
  // rises and no sound plays for them.
  for (const Change& change : addAmountQueue) countedCoins += change.coins;
  addAmountQueue.clear();
  Show(std::exchange(balanceToShow, {}).value_or(countedCoins));
}

void CreditsPanel::SetCurrency(int coinsAmount) {
  if (isAnimating) {
    // A later call overwrites this, so the last balance wins. Showing it at once would shift the
    // running count, which adds its steps to shownCoins.
    balanceToShow = coinsAmount;
  } else {
    Show(coinsAmount);
  }
}

void CreditsPanel::OnPurchase() { SetCurrency(Manager::Get<CurrencyManager>()->coinsAmount); }

void CreditsPanel::OnCurrencyChange(int coinsAmount, float time, bool showValue) {
  // No count is started on a panel that isn't running; the number just jumps, and showValue has no
  // effect.
  if (!IsRunning()) return Show(shownCoins + coinsAmount);
  addAmountQueue.push_back({coinsAmount, showValue});
  TryToAnimate(time);
}

void CreditsPanel::TryToAnimate(float time) {
  if (isAnimating) return;
  if (!addAmountQueue.empty()) {
    const Change next = addAmountQueue.front();
    addAmountQueue.pop_front();
    CountCO(next, time);
  } else if (balanceToShow) {
    Show(*std::exchange(balanceToShow, {}));
  }
}

Routine CreditsPanel::CountCO(Change change, float time) {
  isAnimating = true;
  if (change.coins > 0 && animator) animator->Trigger("Bump");
  countedCoins = shownCoins + change.coins;
  // A tenth of the change, cut towards zero: 57 coins give steps of 5, and 5 coins give steps of
  // 0, so the number stands still until the end. Show(countedCoins) after the loop makes the
  // result exact.
  const int step = static_cast<int>(static_cast<float>(change.coins) * countInterval);

  for (float elapsed = 0; elapsed < time;) {
    elapsed += countInterval;
    Show(shownCoins + step);
    co_await NextFrame();
  }
  Show(countedCoins);
  if (change.showValue) ShowCoinsValue(countedCoins, change.coins);

  // Must come before TryToAnimate, which returns at once while this is set. The next change takes
  // over this count's time, as the queue keeps none of its own.
  isAnimating = false;
  TryToAnimate(time);
}

void CreditsPanel::ShowCoinsValue(int targetAmount, int change) {
  Canvas& overlay = Manager::Get<CanvasManager>()->overlayCanvas();
  SceneObject& rising = coinsValueEffectTemplate->Instantiate(&overlay.Owner());
  rising.SetWorldPosition(overlay.ToWorld(overlay.ToScreen(targetLocation->WorldPosition())));
  rising.Get<Text>().SetText(AmountText(change));
  rising.Get<Animator>().Trigger("FloatingText");
  rising.DestroyAfter(changeSeconds);

  Show(targetAmount);
  PlayProperSound(change);
}

// A change of 0 sounds like spending.
void CreditsPanel::PlayProperSound(int change) {
  Manager::Get<AudioManager>()->PlaySound(
      change <= 0 ? "general_sc_coins_spent" : "general_sc_coins_received");
}

void CreditsPanel::Show(int coins) {
  shownCoins = coins;
  coinsAmountText->SetText(AmountText(coins));
}

void CreditsPanel::OpenShop() {
  if (TheScreens().IsChanging() || TheScreens().IsStateInStack("DialogueState")) return;

  const State* current = TheScreens().currentState();
  const auto* layout = dynamic_cast<const UILayoutState*>(current);
  // A second tap while the screen is on its way out mustn't open a shop as well.
  if (layout && layout->IsLeaving()) return;  // for somewhere else

  if (current && StateType("MainHubState").Matches(*current)) {
    // The garden makes room for the shop, and opens again after it.
    auto shop = std::make_shared<ShopStartParam>();
    shop->onClose = TheScreens().Do([](bool) { TheScreens().SetState("MainHubState"); });
    TheScreens().SetState("ShopState", shop);
  } else {
    auto shop = std::make_shared<ShopStartParam>(UIStateCanvas::OverlayCanvas);
    shop->closeAfterBuy = true;
    TheScreens().PushState("ShopState", shop);
  }
}
