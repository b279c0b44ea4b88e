/*
 * Shows a reward with its amount and later sends it off. InitSlot keeps a copy in shown, and the
 * other methods choose by the type of that copy, so until it has run they do nothing. For coins
 * AimCoins writes the icon's place to coinsSpawnPosition and Fly leaves them alone; for other
 * rewards Fly sends an effect with the same picture across the overlay canvas and hides the icon
 * in the slot.
 */
#include "player/RewardSlot.h"

#include "engine/Image.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "framework/PositionVariables.h"
#include "library/AmountText.h"
#include "mechanics/CurrencyReward.h"
#include "mechanics/PlayerRewards.h"
#include "player/CurrencyManager.h"
#include "player/StarsPanel.h"
#include "presentation/BoosterBoughtEffect.h"
#include "screens/CanvasManager.h"

DESCRIBE(RewardSlot, image, counter, effect, playAnchor, coinsSpawnPosition)
OPTIONAL(RewardSlot, coinsSpawnPosition, effect, playAnchor)

static std::string CountOf(const RewardWrapper& wrapper) {
  const std::string amount = AmountText(wrapper.amount);
  if (!wrapper.reward) return amount;
  const Type& kind = wrapper.reward->GetType();
  // The x goes behind the formatted amount, while the watering reward below shows its fixed text
  // whatever the amount is.
  if (kind.Is(DoubleCoinsReward::type)) return amount + "x";
  if (kind.Is(ShortWateringReward::type)) return "24h";
  return amount;
}

void RewardSlot::InitSlot(const RewardWrapper& wrapper) {
  shown = wrapper;
  image->Owner().SetActive(bool(wrapper.reward));  // an unknown one has no picture
  if (wrapper.reward) image->SetPicture(wrapper.reward->sprite);
  counter->SetText(CountOf(wrapper));
}

bool RewardSlot::HoldsCoins() const {
  return shown.reward && shown.reward->GetType().Is(CurrencyReward::type);
}

void RewardSlot::AimCoins() {
  if (HoldsCoins()) coinsSpawnPosition->value = image->Owner().WorldPosition();
}

void RewardSlot::Fly() {
  if (!shown.reward || HoldsCoins()) return;
  if (shown.reward->GetType().Is(StarsReward::type)) {
    CurrencyManager& currency = *Manager::Get<CurrencyManager>();
    // Without a panel the target is the slot's own object. ShowStars is handed on as the landing
    // callback, so it runs after the flight and not now.
    const Ref<StarsPanel> panel = currency.starsPanel;
    return FlyTo((panel ? *panel->taskStarRT : Owner()).WorldPosition(),
        currency.Do(&CurrencyManager::ShowStars));
  }
  const Ref<SceneObject> playButton = playAnchor->value;
  FlyTo((playButton ? *playButton : Owner()).Get<Widget>().WorldCenter());
}

void RewardSlot::FlyTo(Vec3 target, Action landed) {
  SceneObject& canvas =
      Manager::Get<CanvasManager>()->GetCanvasTransform(UIStateCanvas::OverlayCanvas);
  SceneObject& icon = effect->Instantiate(&canvas);
  icon.Get<BoosterBoughtEffect>().Init(
      image->picture, image->Owner().WorldPosition(), target, {}, std::move(landed));
  image->Owner().SetActive(false);
}
