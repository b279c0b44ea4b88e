/*
 * Breaks the line at random moments and checks that game and server still agree on coins, stars,
 * tools and levels. The tests keep their own account of what should be owned, stop and start the
 * server in between, and leave time at the end for the game to log in and send what is still open.
 * Only then do they compare, in the game and, for the long runs, in a turn of the server too.
 */
#include <random>

#include "game/Game.h"
#include "game/WinGameState.h"
#include "hub/MainHubState.h"
#include "net/NetworkManager.h"
#include "screens/StateMachineManager.h"
#include "server/GameServer.h"
#include "story/EpisodeConfig.h"
#include "story/NotebookManager.h"

// The game's own way back after a broken line, against the server's memory of what it has answered.

TEST_CASE("whenever the server dies, what a player earns and spends is booked once") {
  // The seed is fixed, so a failure comes back in the same way with the next run.
  std::minstd_rand chance(1);
  Garden garden;
  // At most 3 times 45 coins are spent in each of 50 rounds, 6,750 in all, so the balance can't
  // run out.
  OwnCoins(20'000);
  garden.app.Play(1);
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  int owned = currency.coinsAmount;

  for (int deaths = 0; deaths < 50; ++deaths) {
    for (int i = chance() % 4; i > 0; --i) {
      const int coins = chance() % 2 ? 45 : -45;  // much the same each time
      owned += coins;
      currency.AddCurrency(coins);
      // Two frames at most, or none, so that several changes can be under way when the server
      // stops.
      if (chance() % 2) garden.app.Play(chance() % 3 / 60.0);
    }
    garden.server.Stop();
    garden.app.Play(chance() % 300 / 100.0);
    garden.server.Start();
    // Up to 12 seconds, but often much less, so the next stop may also hit the game while it is
    // still logging in.
    garden.app.Play(chance() % 1200 / 100.0);
  }
  garden.app.Play(60);
  CHECK(currency.coinsAmount == owned);
  garden.server.server().LetHappen(
      1, [&](Turn& turn) { CHECK(turn.player.player().currency() == owned); });
}

TEST_CASE("a new login during a story doesn't give back the stars that were paid for it") {
  Garden garden;
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  NotebookManager& notebook = *Manager::Get<NotebookManager>();
  notebook.AddTask("e1_gate", true);
  Manager::Get<PlayerDataManager>()->SaveStars(3);
  garden.app.Play(1);
  notebook.SetCurrentTask(notebook.GetTaskConfig("e1_gate"));
  // Of 3 stars one is paid, and the new login comes before the task is finished. The server's
  // number must not bring the star back, so 2 remain.
  REQUIRE(currency.TryToBuyStars(1));
  garden.server.Stop();
  garden.app.Play(5);
  garden.server.Start();
  garden.app.Play(30);
  notebook.OnTaskFinished({});
  garden.app.Play(1);
  CHECK(currency.starsAmount == 2);
}

TEST_CASE("a tool that was used while there was no line is used up") {
  Garden garden;
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  OwnBoosters("SCISSORS", 3);
  garden.app.Play(1);
  garden.server.Stop();
  garden.app.Play(10);
  boosters.AddBoosterAndSave("SCISSORS", -1);
  garden.server.Start();
  // He hears this late, and with it how much he owns.
  garden.server.server().LetHappen(1, [](Turn& turn) { turn.Push(messages::Ping()); });
  garden.app.Play(30);
  CHECK(boosters.GetBoosterCount("SCISSORS") == 2);
}

namespace {

// Enters a level, wins it and is back in the garden. Meanwhile `anything` may happen, at any time.
void WinLevel(Game& game, const std::function<void()>& anything) {
  // `anything` gets its chance at five points: after entering, after each of the two cards, once
  // the win shows and after the finish was requested.
  Manager::Get<NetworkManager>()->EnterLevel(game.manager().levelProgress, {});
  anything();
  game.Start();
  for (const std::string card : {"8C", "9S"}) {
    // While the game waits for its server, nothing can be tapped.
    for (; !game.Pile().ends_with(card); game.Wait(0.5)) game.Tap(card);
    anything();
  }
  game.WaitFor<WinGameState>();
  anything();
  TheScreens().GetStateInstance<WinGameState>()->Perform("LevelFinishRequest");
  anything();
  game.WaitUntil([] { return TheScreens().IsStateInStack(MainHubState::type); });
  game.Wait(1);
  TheScreens().PopStatesUntil<MainHubState>();  // it may ask for a rating
}

}  // namespace

TEST_CASE("whenever the server dies during a level, its entry and reward are booked once") {
  Game game({.board = "8C, 9S", .talon = "2H 7D"});
  const CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  const int free = game.manager().freeEntries;
  // The free entries are used up first, because a level that costs nothing would spoil the
  // comparison of prices.
  for (int i = 0; i < free; ++i) WinLevel(game, [] {});
  const int before = currency.coinsAmount;
  WinLevel(game, [] {});
  // One undisturbed win gives the measure: its reward less the price of entry.
  const int earned = currency.coinsAmount - before;
  const int progress = game.manager().levelProgress;

  std::minstd_rand chance(1);
  constexpr int levels = 8;  // all of one price
  for (int level = 0; level < levels; ++level) {
    WinLevel(game, [&] {
      if (chance() % 2) game.Wait(chance() % 10 / 60.0);
      // About half of the calls leave the line alone. The others take the server away for up to
      // two seconds.
      if (chance() % 2) return;
      game.server.Stop();
      game.Wait(chance() % 200 / 100.0);
      game.server.Start();
    });
  }
  game.Wait(30);
  CHECK(game.manager().levelProgress == progress + levels);
  // `before` was taken ahead of the undisturbed win, so that one counts as well: 8 + 1 times the
  // same sum.
  CHECK(currency.coinsAmount == before + (levels + 1) * earned);
  game.server.server().LetHappen(1, [&](Turn& turn) {
    CHECK(turn.player.player().currency() == currency.coinsAmount);
    CHECK(turn.player.player().stars() == currency.starsAmount);
  });
}
