/*
 * Shows the amount of each reward that the player owns, and on Erase starts the new game with the
 * network manager before the progress here is forgotten and the game restarts.
 */
#include "services/EraseAccountState.h"

#include "framework/PlayerId.h"
#include "game/MinigameManager.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/Reward.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "player/RewardSlot.h"

DESCRIBE(EraseAccountInfoState)
DESCRIBE(EraseAccountStateConnector, rewards, belongings)
DESCRIBE(EraseAccountState, Erase)

static int OwnedAmount(const std::string& reward) {
  if (reward == "CURRENCY") return Manager::Get<CurrencyManager>()->coinsAmount;
  if (reward == "ENTRIES") return TheLevel().freeEntries;
  // Every other id is taken for a booster.
  return Manager::Get<BoosterManager>()->GetBoosterCount(reward);
}

void EraseAccountState::Fill(EraseAccountStateConnector& ui) {
  for (size_t i = 0; i < ui.rewards.size(); ++i) {
    const Ref<Reward> reward = ui.rewards[i];
    // Slots match rewards by position; at() throws when there are fewer slots than rewards.
    ui.belongings.at(i)->InitSlot({OwnedAmount(reward->id), reward});
  }
}

void EraseAccountState::Erase() {
  NetworkManager& network = *Manager::Get<NetworkManager>();
  if (!network.StartNewGamePlus()) {
    // Nothing may look as if it were erased. The player sees that the server is awaited.
    network.PingServer({});
    return;
  }
  // Must come before the restart, which would otherwise begin with the old progress.
  PlayerId::ForgetProgress();
  network.ReconnectByRestarting();
}
