/*
 * Shows two accounts side by side and carries out the player's choice. Keeping the current one
 * connects the accounts and closes the screen; taking the other one stores its identity and
 * restarts the connection.
 */
#include "services/ChooseAccountState.h"

#include "engine/App.h"
#include "engine/Preferences.h"
#include "net/NetworkManager.h"
#include "services/GooglePlayGamesServicePlatform.h"

DESCRIBE(ChooseAccountStateConnector, current, detected)
DESCRIBE(ChooseAccountState, LeaveProgress, RestoreProgress)

void ChooseAccountState::Fill(ChooseAccountStateConnector& ui) {
  ui.current->Setup(startParam->current);
  ui.detected->Setup(startParam->connected);
}

void ChooseAccountState::LeaveProgress() {
  Manager::Get<GooglePlayGamesServicePlatform>()->ConnectAccounts();
  Close();
}

// The game starts anew as the other account.
void ChooseAccountState::RestoreProgress() {
  Preferences& stored = App::Current().preferences();
  stored.SetString("player auth id", startParam->connected.authId);
  stored.SetString("player name", startParam->connected.name);
  // Saved before the restart, so that the new id and name are already stored when the game comes
  // up again.
  stored.Save();
  Manager::Get<NetworkManager>()->ReconnectByRestarting();
}

StartParameterPtr ChooseAccountState::Sample() {
  auto accounts = std::make_shared<ChooseAccountStateParam>();
  // The ids stay empty here; the names carry an avatar behind the at sign, which
  // AccountSlot::Setup splits off.
  accounts->current = {.name = "Alice@alice", .level = 24, .currency = 12450, .keys = 3};
  accounts->connected = {.name = "Grandpa Tom@tom", .level = 187, .currency = 48200, .keys = 11};
  return accounts;
}
