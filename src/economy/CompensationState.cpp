#include "economy/CompensationState.h"

#include "engine/Content.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "framework/PositionVariables.h"
#include "mechanics/CurrencyReward.h"
#include "mechanics/PlayerRewards.h"
#include "model/TranslationsManager.h"
#include "player/RewardSlot.h"
#include "player/StarsPanel.h"
#include "presentation/BoosterBoughtEffect.h"
#include "screens/CanvasManager.h"
#include "sound/AudioManager.h"

DESCRIBE(CompensationStateConnector, creditsPanel, slots, description)
DESCRIBE(CompensationState, effect, playAnchor, coinsSpawnPosition, Claim, CloseWindow)

constexpr double secondsBetweenRewards = 0.2;

void CompensationStateConnector::Init(const CompensationStateParam& compensation) {
  const std::string& message = compensation.message;
  description->SetText(message.empty() ? Translate("compensation.description") : message);
  for (size_t i = 0; i < slots.size(); ++i) {
    const bool isNeeded = i < compensation.rewards.size();
    slots[i]->Owner().SetActive(isNeeded);
    if (isNeeded) slots[i]->InitSlot(compensation.rewards[i]);
  }
}

StartParameterPtr CompensationState::Sample() {
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  auto compensation = std::make_shared<CompensationStateParam>();
  for (const auto& [id, amount] : {std::pair{"CURRENCY", 500}, {"STARS", 2}, {"UNDO", 3}}) {
    compensation->rewards.push_back({amount, currency.GetDailyDealReward(id)});
  }
  return compensation;
}

void CompensationState::Fill(CompensationStateConnector& ui) {
  buttonClicked = false;
  ui.Init(*startParam);
}

void CompensationState::CloseWindow() {
  if (std::exchange(buttonClicked, true)) return;
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  currency.SetCurrency(currency.coinsAmount + startParam->coins());
  Close();
}

// ---- Collecting

void CompensationState::Claim() {
  if (std::exchange(buttonClicked, true)) return;
  Manager::Get<AudioManager>()->PlaySound("mains_daily_rew_reward");
  ClaimCO();
}

Routine CompensationState::ClaimCO() {
  for (size_t i = 0; i < startParam->rewards.size() && i < connector()->slots.size(); ++i) {
    if (startParam->rewards[i].reward) Give(*connector()->slots[i], startParam->rewards[i]);
    co_await Seconds(secondsBetweenRewards);
  }
  Close();
}

void CompensationState::Give(RewardSlot& slot, const RewardWrapper& given) {
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  const Type& kind = given.reward->GetType();
  if (kind.Is(StarsReward::type)) {
    currency.starsAmount += given.amount;
    const Ref<StarsPanel> panel = currency.starsPanel;
    return Fly(slot, (panel ? *panel->taskStarRT : slot.Owner()).WorldPosition(),
        currency.Do(&CurrencyManager::ShowStars));
  }

  if (kind.Is(CurrencyReward::type)) {
    currency.coinsAmount += given.amount;
    coinsSpawnPosition->value = slot.image->Owner().WorldPosition();
  } else {
    const Ref<SceneObject> playButton = playAnchor->value;
    Fly(slot, (playButton ? *playButton : slot.Owner()).Get<Widget>().WorldCenter());
  }
  static_cast<InventoryReward&>(*given.reward).ClaimRewardLocaly(given.amount, false);
}

void CompensationState::Fly(RewardSlot& slot, Vec3 target, Action landed) {
  SceneObject& canvas =
      Manager::Get<CanvasManager>()->GetCanvasTransform(UIStateCanvas::OverlayCanvas);
  SceneObject& icon = effect->Instantiate(&canvas);
  icon.Get<BoosterBoughtEffect>().Init(
      slot.image->picture, slot.image->Owner().WorldPosition(), target, {}, std::move(landed));
  slot.image->Owner().SetActive(false);
}
