#include "economy/CompensationState.h"

#include "engine/Text.h"
#include "model/TranslationsManager.h"
#include "player/CurrencyManager.h"
#include "player/RewardSlot.h"
#include "sound/AudioManager.h"

DESCRIBE(CompensationStateConnector, creditsPanel, slots, description)
DESCRIBE(CompensationState, Claim, CloseWindow)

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
  startParam->present.reset();
  Manager::Get<CurrencyManager>()->coinsAmount += startParam->coins();
  Close();
}

// ---- Collecting

void CompensationState::Claim() {
  if (std::exchange(buttonClicked, true)) return;
  startParam->present.reset();
  Manager::Get<AudioManager>()->PlaySound("mains_daily_rew_reward");
  ClaimCO();
}

Routine CompensationState::ClaimCO() {
  for (size_t i = 0; i < startParam->rewards.size() && i < connector()->slots.size(); ++i) {
    connector()->slots[i]->Collect();
    co_await Seconds(secondsBetweenRewards);
  }
  Close();
}
