#include <random>

#include "game/Garden.h"
#include "server/GameServer.h"

// The game's own way back after a broken line, against the server's memory of what it has answered.
TEST_CASE("whenever the server dies, what a player earns and spends is booked once") {
  std::minstd_rand chance(1);
  Garden garden;
  OwnCoins(20'000);
  garden.app.Play(1);
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  int owned = currency.coinsAmount;

  for (int deaths = 0; deaths < 50; ++deaths) {
    for (int i = chance() % 4; i > 0; --i) {
      const int coins = chance() % 2 ? 45 : -45;  // much the same each time
      owned += coins;
      currency.AddCurrency(coins);
      if (chance() % 2) garden.app.Play(chance() % 3 / 60.0);
    }
    garden.server.Stop();
    garden.app.Play(chance() % 300 / 100.0);
    garden.server.Start();
    garden.app.Play(chance() % 1200 / 100.0);
  }
  garden.app.Play(60);
  CHECK(currency.coinsAmount == owned);
  garden.server.server().LetHappen(
      1, [&](Turn& turn) { CHECK(turn.player.player().currency() == owned); });
}
