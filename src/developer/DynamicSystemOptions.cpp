/*
 * Edits the numbers a deal is planned from, straight in the scenario's adhocData.
 * InitDynamicOptions makes sure there are numbers and writes them into the input fields;
 * ApplySettings reads the fields back in the same pairing, keeps the result as the controller's
 * debugDeal and stores a JSON copy. Show and Apply share ForEach, so the n-th number belongs to
 * the n-th field both ways. Which member of an item is meant comes in as a member pointer.
 */
#include "developer/DynamicSystemOptions.h"

#include <fmt/format.h>

#include <charconv>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Button.h"
#include "engine/InputField.h"
#include "engine/Preferences.h"
#include "game/MinigameManager.h"
#include "levels/AdhocMinigameController.h"
#include "levels/DealSettings.h"
#include "levels/deal/LevelScenarioController.h"
#include "mechanics/StreakManager.h"
#include "screens/ButtonExtension.h"

DESCRIBE(DynamicSystemOptions, streakWeights, rewardWeights, winRate, winCardsAmounts,
    winWeightsAmounts, loseCardsAmounts, loseWeightsAmounts, applyButton)

namespace {

using Fields = std::vector<Ref<InputField>>;

LevelAdhocData& Deal() { return TheLevel().levelScenarioController().scenario.adhocData; }

// Calls with each number of the plan and its field.
template <class Item, class F>
void ForEach(std::vector<Item>& items, const Fields& fields, F use) {
  // Stops at the shorter of the two: three numbers and five fields touch three fields, and the
  // other two keep their text.
  for (size_t i = 0; i < std::min(items.size(), fields.size()); ++i) use(items[i], *fields[i]);
}

// Takes the text only if from_chars used up all of it. "12" and "-3" pass; "", "12a", " 12", "+12"
// and numbers too large for an int throw.
int NumberIn(const InputField& field) {
  const std::string& text = field.GetText();
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error == std::errc() && end == text.data() + text.size()) return number;
  throw std::runtime_error("\"" + text + "\" is no whole number");
}

// Lets a list of plain ints go through std::invoke like the lists whose part is a member pointer.
// It returns a reference, because Apply assigns to the result.
const auto identity = [](int& number) -> int& { return number; };

template <class Item, class Part>
void Show(std::vector<Item>& items, const Fields& fields, Part part) {
  ForEach(items, fields, [part](Item& item, InputField& field) {
    field.SetText(std::to_string(std::invoke(part, item)));
  });
}

template <class Item, class Part>
void Apply(std::vector<Item>& items, const Fields& fields, Part part) {
  ForEach(items, fields,
      [part](Item& item, InputField& field) { std::invoke(part, item) = NumberIn(field); });
}

}  // namespace

void DynamicSystemOptions::InitDynamicOptions() {
  ButtonExtension::AddClickListener(applyButton, Do(&DynamicSystemOptions::ApplySettings), true);
  MinigameManager& game = TheLevel();
  AdhocMinigameController& controller = game.adhocMinigameController();
  // An applied deal comes before whatever the scenario holds now, so the panel opens with the
  // numbers applied last.
  if (controller.debugDeal) {
    Deal() = *controller.debugDeal;  // bought cards change the win rate of their game
  } else if (Deal().streakWeight.empty()) {
    // No level has brought any numbers yet.
    game.levelScenarioController().InitData(controller, OwnDealSettings(game.GetLevelProgress()),
        Manager::Get<StreakManager>()->GetDefalutRewardWrappers(), controller.currentSeed);
  }
  SetPreviousSettings();
}

void DynamicSystemOptions::SetPreviousSettings() {
  LevelAdhocData& deal = Deal();
  Show(deal.streakWeight, streakWeights, identity);
  Show(deal.rewards, rewardWeights, &OutcomeRewardWrapper::weight);
  winRate->SetText(fmt::format("{}", deal.winRate));
  Show(deal.winOutcomeCardsConfig, winCardsAmounts, &OutcomeCardsAmountWrapper::cards);
  Show(deal.winOutcomeCardsConfig, winWeightsAmounts, &OutcomeCardsAmountWrapper::weight);
  Show(deal.loseOutcomeCardsConfig, loseCardsAmounts, &OutcomeCardsAmountWrapper::cards);
  Show(deal.loseOutcomeCardsConfig, loseWeightsAmounts, &OutcomeCardsAmountWrapper::weight);
}

void DynamicSystemOptions::ApplySettings() {
  // A reference, so the assignments below change the scenario's own data at once.
  LevelAdhocData& deal = Deal();
  Apply(deal.streakWeight, streakWeights, identity);
  Apply(deal.rewards, rewardWeights, &OutcomeRewardWrapper::weight);
  deal.winRate = static_cast<float>(NumberIn(*winRate));
  Apply(deal.winOutcomeCardsConfig, winCardsAmounts, &OutcomeCardsAmountWrapper::cards);
  Apply(deal.winOutcomeCardsConfig, winWeightsAmounts, &OutcomeCardsAmountWrapper::weight);
  Apply(deal.loseOutcomeCardsConfig, loseCardsAmounts, &OutcomeCardsAmountWrapper::cards);
  Apply(deal.loseOutcomeCardsConfig, loseWeightsAmounts, &OutcomeCardsAmountWrapper::weight);
  // Reached only after all the fields above were read, since NumberIn throws on text that is no
  // whole number.
  TheLevel().adhocMinigameController().debugDeal = deal;
  SaveSetup(deal);
  Owner().SetActive(false);
}

// For people who want to send their numbers to somebody; the game doesn't read them.
void DynamicSystemOptions::SaveSetup(const LevelAdhocData& deal) {
  const auto outcomes = [](const std::vector<OutcomeCardsAmountWrapper>& list) {
    auto all = nlohmann::ordered_json::array();
    for (const auto& [cards, weight] : list) all.push_back({{"cards", cards}, {"weight", weight}});
    return all;
  };
  auto rewards = nlohmann::ordered_json::array();
  // The names bind by position, so they have to follow the order in which OutcomeRewardWrapper
  // declares its members.
  for (const auto& [weight, amount, id] : deal.rewards) {
    rewards.push_back({{"weight", weight}, {"amount", amount}, {"rewardId", id}});
  }
  // The ordered kind of JSON keeps the keys as written here instead of sorting them.
  const nlohmann::ordered_json all = {{"winRate", deal.winRate},
      {"winOutcomeCardsConfig", outcomes(deal.winOutcomeCardsConfig)},
      {"loseOutcomeCardsConfig", outcomes(deal.loseOutcomeCardsConfig)}, {"rewards", rewards},
      {"streakWeight", deal.streakWeight}};
  App::Current().preferences().SetString("dynamic prefs key", all.dump());
}
