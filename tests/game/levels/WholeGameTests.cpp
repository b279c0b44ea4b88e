// Real levels, played from their first card to their last.

#include <optional>

#include "engine/Button.h"
#include "engine/TestFinger.h"
#include "game/BoardCard.h"
#include "game/Garden.h"
#include "game/LoadLevelState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "game/WinGameState.h"
#include "hub/MainHubState.h"
#include "levels/AdhocMinigameController.h"
#include "levels/MinigameBotController.h"
#include "levels/SolitaireBot.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "screens/StateMachineManager.h"
#include "solo/HastyPlayer.h"

namespace {

struct PlayedCards {
  std::string faces;
  std::vector<int> ids;

  PlayedCards() {
    for (const auto& card : TheLevel().pile()->pilledCards) {
      faces += card->cardValues.ToString() + ", ";
      ids.push_back(card->GetElementId());
    }
  }
};

void PlayFor(App& app, double seconds) {
  for (int frame = 0; frame < seconds * 60; ++frame) app.Step(1 / 60.0);
}

// Plays the opened level with a finger: takes the card that comes next in the list, else the first
// one that fits, or else draws.
void PlayByHand(App& app, const std::vector<int>& ids = {}) {
  PlayFor(app, 10);  // until the cards lie
  MinigameManager& game = TheLevel();
  while (!game.gameFinished()) {
    auto cards = game.minigameBotController().bot().GetFirstMatches();
    const size_t played = game.pile()->pilledCards.size();
    if (played < ids.size()) {
      std::erase_if(cards, [&](const auto& card) { return card->GetElementId() != ids[played]; });
    }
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
    std::optional<PlayedCards> byBot;
    {
      Garden garden;
      HastyPlayer player(garden.app, "t4_b24");
      player.StartAgain(seed);
      player.PlayToEnd();
      byBot.emplace();
    }
    Garden garden;
    garden.app.Play(1);
    TheLevel().adhocMinigameController().debugSeed = seed;
    LoadLevelState::Play("t4_b24", 5);
    PlayByHand(garden.app, byBot->ids);
    CHECK(byBot->faces.size() > 300);
    CHECK(PlayedCards().faces == byBot->faces);
  }
}

TEST_CASE("a level that was won is still won when the game is started again") {
  GardenLoop garden;
  AppLoop& loop = garden.loop;
  WinLevels(4);
  TakePresents(garden.server);
  Manager::Get<NetworkManager>()->EnterLevel(4, {});
  TheLevel().adhocMinigameController().debugSeed = 1;
  LoadLevelState::PlayNext();
  PlayByHand(loop.app());
  PlayFor(loop.app(), 20);  // the rest of the talon is counted
  REQUIRE(TheScreens().IsCurrentStateA<WinGameState>());
  TheScreens().GetStateInstance<WinGameState>()->Perform("LevelFinishRequest");
  PlayFor(loop.app(), 2);
  REQUIRE(TheScreens().IsCurrentStateA<MainHubState>());
  const int coins = Manager::Get<CurrencyManager>()->coinsAmount;
  CHECK(coins > 1000);

  garden.Restart();
  CHECK(TheLevel().levelProgress == 5);
  CHECK(Manager::Get<CurrencyManager>()->coinsAmount == coins);
  CHECK(Manager::Get<CurrencyManager>()->starsAmount == 1);
  CHECK(loop.app().logger->TakeErrors().empty());
}
