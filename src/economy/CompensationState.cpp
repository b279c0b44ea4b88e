/*
 * Shows what the player gets as compensation and offers two ways out. Claim lets the reward row
 * collect the present and closes afterwards; CloseWindow adds only the coins and closes at once.
 * Both work on the present in the start parameter.
 */
#include "economy/CompensationState.h"

#include "engine/Text.h"
#include "model/TranslationsManager.h"
#include "player/CurrencyManager.h"
#include "player/RewardRow.h"

DESCRIBE(CompensationStateConnector, creditsPanel, slots, description)
DESCRIBE(CompensationState, Claim, CloseWindow)

void CompensationStateConnector::Init(const CompensationStateParam& compensation) {
  const std::string& message = compensation.message;
  description->SetText(message.empty() ? Translate("compensation.description") : message);
  slots->Show(compensation.rewards);
}

StartParameterPtr CompensationState::Sample() {
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  auto compensation = std::make_shared<CompensationStateParam>();
  for (const auto& [id, amount] : {std::pair{"CURRENCY", 500}, {"STARS", 2}, {"UNDO", 3}}) {
    compensation->rewards.push_back({amount, currency.GetDailyDealReward(id)});
  }
  // KeepBack gets the list only when it is complete.
  compensation->present = currency.KeepBack(compensation->rewards);
  return compensation;
}

void CompensationState::Fill(CompensationStateConnector& ui) { ui.Init(*startParam); }

void CompensationState::Claim() {
  // Close is handed over as the callback, so the window stays until the row has finished
  // collecting.
  connector()->slots->Collect(startParam->present, Do(&CompensationState::Close));
}

void CompensationState::CloseWindow() {
  // Taking the present out while asking for it means that a second call finds null and can't add
  // the coins twice.
  const bool isLeftBehind = bool(std::exchange(startParam->present, nullptr));
  if (isLeftBehind) Manager::Get<CurrencyManager>()->coinsAmount += startParam->coins();
  Close();
}
