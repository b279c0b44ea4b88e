// Real levels, played from their first card to their last.

#include "engine/Button.h"
#include "engine/TestFinger.h"
#include "game/Garden.h"
#include "game/HastyPlayer.h"
#include "game/WinGameState.h"
#include "hub/MainHubState.h"
#include "levels/AdhocMinigameController.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"

namespace {

std::string PlayedFaces() {
  std::string faces;
  for (const auto& card : Manager::Get<MinigameManager>()->pile()->pilledCards) {
    faces += card->cardValues.ToString() + ", ";
  }
  return faces;
}

void PlayFor(App& app, double seconds) {
  for (int frame = 0; frame < seconds * 60; ++frame) app.Step(1 / 60.0);
}

// Plays the opened level like the bot, with a finger: takes the first card that fits, or else
// draws.
void PlayByHand(App& app) {
  PlayFor(app, 10);  // until the cards lie
  MinigameManager& game = *Manager::Get<MinigameManager>();
  while (!game.gameFinished()) {
    const auto cards = CardsThatFit(game);
    const bool draws = cards.empty();
    if (draws && game.talon()->talonCards.empty()) return;

    TestFinger{app}.Tap(draws ? game.talon()->PeekAtTopCard()->Owner() : cards[0]->Owner());
    PlayFor(app, 1.5);
  }
}

}  // namespace

// The bot's games say how hard a seed is.
TEST_CASE("a player gets the cards that the bot gets with the same seed") {
  for (const int seed : {1, 6}) {  // a win and a loss
    CAPTURE(seed);
    std::string byBot;
    {
      Garden garden;
      HastyPlayer player(garden.app, "t4_b24");
      player.StartAgain(seed);
      player.PlayToEnd();
      byBot = PlayedFaces();
    }
    Garden garden;
    garden.app.Play(1);
    Manager::Get<MinigameManager>()->adhocMinigameController().debugSeed = seed;
    LoadLevelState::Play("t4_b24", 5);
    PlayByHand(garden.app);
    CHECK(byBot.size() > 300);
    CHECK(PlayedFaces() == byBot);
  }
}

TEST_CASE("a level that was won is still won when the game is started again") {
  GardenLoop garden;
  AppLoop& loop = garden.loop;
  WinLevels(4);
  Manager::Get<NetworkManager>()->EnterLevel(4, {});
  Manager::Get<MinigameManager>()->adhocMinigameController().debugSeed = 1;
  LoadLevelState::PlayNext();
  PlayByHand(loop.app());
  PlayFor(loop.app(), 20);  // the rest of the talon is counted
  StateMachineManager& screens = *Manager::Get<StateMachineManager>();
  REQUIRE(screens.IsCurrentStateA<WinGameState>());
  screens.GetStateInstance<WinGameState>()->Perform("LevelFinishRequest");
  PlayFor(loop.app(), 2);
  REQUIRE(screens.IsCurrentStateA<MainHubState>());
  const int coins = Manager::Get<CurrencyManager>()->coinsAmount;
  CHECK(coins > 1000);

  garden.Restart();
  CHECK(Manager::Get<MinigameManager>()->levelProgress == 5);
  CHECK(Manager::Get<CurrencyManager>()->coinsAmount == coins);
  CHECK(Manager::Get<CurrencyManager>()->starsAmount == 1);
  CHECK(loop.app().logger->TakeErrors().empty());
}
