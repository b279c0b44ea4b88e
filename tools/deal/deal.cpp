// Shows what the deal plans for a level: reads its setup as a JSON object, prints the plan as one.
// With --explain each decision goes to the error output.

#include <iostream>
#include <nlohmann/json.hpp>

#include "levels/deal/IMinigameProvider.h"
#include "levels/deal/LevelScenarioController.h"

namespace {

using Json = nlohmann::ordered_json;

// A table that has only just been laid out.
class NewGame : public IMinigameProvider {
 public:
  int GetTalonCardsCount() override { return talonCards; }
  void AdjustTalon(int requiredTalonCards) override { talonCards = requiredTalonCards; }
  int GetBoardCardsCount() override { return boardCards; }
  std::vector<Card> GetRevealedBoardCards() override { return {}; }
  void AddRewardsToProvider(const std::vector<OutcomeRewardWrapper>& streakRewards) override {
    rewards = streakRewards;
  }

  int talonCards = 0;
  int boardCards = 0;
  std::vector<OutcomeRewardWrapper> rewards;
};

std::string PlanText(const std::vector<bool>& moves) {
  std::string text;
  for (const bool isBoardMove : moves) text += isBoardMove ? 'B' : 'T';
  return text;
}

Json PlanLevel(const Json& level, LevelScenarioController& controller) {
  AdhocConfigWrapper config;
  config.winRate = level.at("winRate");
  config.talonWeight = level.at("talonWeight").get<std::vector<int>>();
  config.boardWeight = level.at("boardWeight").get<std::vector<int>>();
  config.streakConfig = level.at("streakConfig").get<std::vector<int>>();
  config.minTalonCards = level.at("minTalonCards");

  std::vector<OutcomeRewardWrapper> rewards;
  for (const Json& reward : level.at("rewards")) {
    rewards.push_back({.weight = reward.at(1), .amount = reward.at(2), .rewardId = reward.at(0)});
  }

  NewGame game;
  game.talonCards = level.at("talon");
  game.boardCards = level.at("board");
  controller.InitData(game, config, rewards, level.at("seed"));
  controller.InitializeDeck(CardValue::Two, CardValue::Ace, {});
  controller.OnNewGameStarted(
      game.talonCards, game.boardCards, level.at("modifier"), level.at("level"));

  const LevelScenario& scenario = controller.scenario;
  Json plan;
  for (const auto& reward : game.rewards) plan["rewards"].push_back(reward.rewardId);
  plan["plan"] = PlanText(scenario.currentMoves);
  plan["win"] = scenario.shouldWin;
  plan["boardLeft"] = scenario.boardCardsWhenGameIsLost;
  plan["talonLeft"] = scenario.talonCardsWhenGameIsWon;
  plan["talon"] = game.talonCards;
  plan["draws"] = controller.randomRun;

  Card talonCard;
  std::vector<Card> freeCards(level.at("freeCards").get<size_t>());
  controller.SetStartingCards(freeCards, talonCard);
  plan["talonFace"] = talonCard.ToString();
  plan["boardFaces"] = Json::array();
  for (const Card& card : freeCards) plan["boardFaces"].push_back(card.ToString());
  plan["drawsWithFaces"] = controller.randomRun;
  return plan;
}

}  // namespace

int main(int count, char** arguments) {
  LevelScenarioController controller;
  if (count > 1 && std::string(arguments[1]) == "--explain") {
    controller.debugListener = [](const std::string& line) { std::cerr << line << '\n'; };
  }
  try {
    std::cout << PlanLevel(Json::parse(std::cin), controller) << '\n';
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
