/*
 * Asks the server for a level and applies its answer to the running game. Ask notes what the
 * player had at that moment in a ticket, sends one of two requests, and Enter handles either
 * answer: it sets up the deal, the items and the payment, and calls back last, so the callback
 * finds all of it in place.
 */
#include "game/LevelEntry.h"

#include <algorithm>

#include "engine/App.h"
#include "game/MinigameManager.h"
#include "levels/AdhocMinigameController.h"
#include "levels/DealSettings.h"
#include "mechanics/SpecialItemsManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "player/LeagueStanding.h"
#include "protocol/Messages.h"

// How the player pays.
struct LevelTicket {
  // As of the request. The answer is judged by this and not by the count at its arrival, which may
  // have changed.
  int freeEntries;  // that he had
  int levelCost;
  Callback<const std::string&> entered;
};

// A template because the two requests are answered by different message types with the same
// fields.
template <class Answer>
static void Enter(const Answer& answer, const LevelTicket& ticket) {
  if (!answer.success()) {
    // He has fewer coins than he was shown.
    Manager::Get<CurrencyManager>()->SetCurrency(answer.currency());
    return ticket.entered("");
  }
  MinigameManager& game = TheLevel();
  game.adhocMinigameController().InitDynamicSystemData(
      DealSettingsFrom(answer.adhocconfig()), answer.name());
  Manager::Get<SpecialItemsManager>()->SetData(
      {answer.adhocconfig().itemweights().begin(), answer.adhocconfig().itemweights().end()});
  game.entryPaid = ticket.freeEntries > 0 ? 0 : ticket.levelCost;
  // Who had 3 when he asked has at most 2 now; if the count has already dropped to 1, it stays 1.
  if (ticket.freeEntries > 0) {
    // After a login in between, this one is gone already.
    game.freeEntries = std::min(game.freeEntries, ticket.freeEntries - 1);
  } else {
    CurrencyManager& currency = *Manager::Get<CurrencyManager>();
    // The counter moves by the price, while the balance itself is the one the server reports.
    currency.AnimateCounter(-ticket.levelCost);
    currency.SetCurrency(answer.currency());
  }
  game.SetDoubleCurrency(answer.doublecurrency());
  game.levelBackgroundName = answer.background();
  ticket.entered(answer.name());
}

bool LevelEntry::Ask(
    int levelNum, int levelCost, Callback<const std::string&> entered, Action failed) {
  MinigameManager& game = TheLevel();
  NetworkManager& network = *Manager::Get<NetworkManager>();
  const LevelTicket ticket{game.freeEntries, levelCost, std::move(entered)};
  const auto enter = [ticket](const auto& answer) { Enter(answer, ticket); };
  // Here the level number isn't sent along.
  if (App::State<LeagueStanding>().hasOwnLevels) {
    return network.EnterLeagueLevel({game.Do(enter), std::move(failed)});
  }
  return network.EnterLevel(levelNum, {game.Do(enter), std::move(failed)});
}
