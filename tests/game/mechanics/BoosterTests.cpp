/*
 * Checks what boosters cost, how many the player has, and what they do to a level in play. A test
 * deals a small level, sets coins or counts, acts through the game or a finger, and compares
 * coins, talon or pile afterwards. Prices are asked of BoosterManager instead of being written
 * down, and have to be read before the booster is used, since a paid use can raise them. Two tests
 * go by way of the server: one reads its log, the other changes the player's record there and
 * pushes it.
 */
#include "engine/TestFinger.h"
#include "engine/Text.h"
#include "game/Game.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "mechanics/Booster.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/CardRewards.h"
#include "mechanics/StreakManager.h"
#include "player/CurrencyManager.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"
#include "server/GameServer.h"
#include "server/subjects/Balances.h"

namespace {

BoosterManager& Boosters() { return *Manager::Get<BoosterManager>(); }

// The button that offers cards when the talon is empty.
Booster& MoreCards(Game& game) {
  return *game.manager().minigameState->connector()->extraCardsBooster;
}

}  // namespace

TEST_CASE(
    "who owns no undo pays the price that the button shows, and each one makes the next dearer") {
  // One undo is owned, so the first of the three is free and the other two are paid.
  Game game({.board = "7D, 8C, 9H, 2S", .talon = "KD 6H", .undos = 1});
  Manager::Get<StreakManager>()->areStreaksEnebled = false;  // they may pay coins
  const Booster& undo = *game.manager().minigameState->connector()->boosters[0];
  game.Tap("7D").Wait(1).Tap("8C").Wait(1).Tap("9H").Wait(1);

  OwnCoins(10000);
  game.Undo().Wait(1);
  CHECK(Coins() == 10000);
  CHECK(Boosters().GetBoosterCount("UNDO") == 0);

  const int price = Boosters().GetPrice(undo);
  game.Undo().Wait(1);
  CHECK(Coins() == 10000 - price);
  const int nextPrice = Boosters().GetPrice(undo);
  CHECK(nextPrice > price);
  game.Undo().Wait(1);
  CHECK(Coins() == 10000 - price - nextPrice);
  CHECK(game.Pile() == "6H");
}

TEST_CASE("a booster grows dearer four times, and the server hears which of these prices is paid") {
  Game game({.board = "2S, 9S", .talon = "KD 6H", .undos = 0});
  OwnCoins(10000);
  std::string steps;  // the first one, 0, isn't written
  game.server.log = [&steps](const std::string& line) {
    const size_t step = line.find("\"usageCnt\":");
    if (step != std::string::npos) steps += line.substr(step + 11, 1);
  };
  // Each round draws the King and takes it back. All six undos are paid, at steps 0, 1, 2, 3, 4
  // and 4, of which five are written.
  for (int i = 0; i < 6; ++i) game.Draw().Wait(1).Undo().Wait(1);
  CHECK(steps == "12344");
}

TEST_CASE("tools that come while a level is played are shown at once") {
  Game game({.board = "7D, 8C", .talon = "6H"});
  const auto shown = [] { return FindObject("Scissors")->At("Count/Text")->Get<Text>().GetText(); };
  OwnBoosters("SCISSORS", 5);
  CHECK(shown() == "5");
  game.Wait(0.1);
  game.server.server().LetHappen(1, [](Turn& turn) {
    AddBoosters(turn.player, messages::SCISSORS, 2);
    // The push carries the new count to the client: 5 + 2 = 7.
    turn.Push(PlayerRecord(turn.player), Keep::Not);
  });
  game.Wait(0.1);
  CHECK(shown() == "7");
}

TEST_CASE("an empty talon gets more cards for coins, and the level goes on") {
  Game game({.board = "7D, 8C, 9H, 2S", .talon = "6H"});
  OwnBoosters("ADDITIONAL_CARDS", 0);
  Booster& button = MoreCards(game);
  // The Six opens the pile, which leaves the talon empty, and the button comes. Each subcase below
  // gets a game of its own, dealt anew from the top of the test.
  game.WaitUntil([&] { return button.Owner().IsActive(); }).Wait(1);
  const int price = Boosters().GetPrice(button);

  SUBCASE("with enough of them") {
    OwnCoins(price);
    TestFinger{game.app}.Tap(button.Owner());
    game.Wait(3);
    CHECK(Coins() == 0);
    CHECK(game.manager().talon()->talonCards.size() == 5);
    CHECK_FALSE(button.Owner().IsActive());
    game.Draw().Wait(1);
    CHECK(game.manager().pile()->pilledCards.size() == 2);
  }
  SUBCASE("and without them nothing happens") {
    // One coin short is the nearest amount that has to fail.
    OwnCoins(price - 1);
    TestFinger{game.app}.Tap(button.Owner());
    game.Wait(1);
    CHECK(TheScreens().IsCurrentStateA<GenericPopupState>());
    CHECK(Coins() == price - 1);
    CHECK(game.manager().talon()->talonCards.empty());
    CHECK(game.manager().state() == GameState::Playing);
  }
}

TEST_CASE("extra cards fit on cards that lie open, each of them on another one") {
  Game game({.board = "5H, 9S, KD", .talon = "2C 6H"});
  CardOnTopReward& reward = App::State<Content>().Get<CardOnTopReward>("streaks/TwoCards");
  reward.matchCount = 2;
  reward.matchProbability = 100;
  reward.ClaimReward(2, false);
  game.Wait(3);

  const auto& talon = game.manager().talon()->talonCards;
  REQUIRE(talon.size() == 3);
  const auto fits = [&](const char* face, size_t place) {
    return CheckMatch(game.Card(face).cardValues.value, talon[place]->cardValues.value);
  };
  // The order is free, but one card can't serve for both: what fits on a Five is a Four or a Six,
  // on a Nine an Eight or a Ten.
  CHECK(((fits("5H", 1) && fits("9S", 2)) || (fits("5H", 2) && fits("9S", 1))));
}

TEST_CASE("a booster that the player's record doesn't know counts as one") {
  Game game({.board = "7D, 8C", .talon = "6H"});
  Boosters().playerBoosters.clear();
  CHECK(Boosters().GetBoosterCount("SHOVEL") == 1);
  // Counts down from the assumed one to 0, not from nothing to -1.
  Boosters().AddBoosterLocally("SHOVEL", -1);
  CHECK(Boosters().GetBoosterCount("SHOVEL") == 0);
}
