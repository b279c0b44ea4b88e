/*
 * Locks all input and pings the server when the screen fills, and can turn into a final message
 * after which retrying does nothing.
 */
#include "services/ConnectionState.h"

#include "model/TranslateText.h"
#include "net/NetworkManager.h"
#include "screens/BlockInputType.h"

DESCRIBE(ConnectionStateConnector, titleText, descriptionText, retryButtonText)
DESCRIBE(ConnectionState, Retry)

void ConnectionState::Fill(ConnectionStateConnector&) {
  canRetry = true;
  // The lock lasts as long as this Hold; FinishState releases it.
  inputLock = App::State<InputLocks>().Take(BlockInputType::All);
  Retry();
}

void ConnectionState::Retry() {
  if (canRetry) Manager::Get<NetworkManager>()->PingServer({});
}

void ConnectionState::ShowRestartPopup() {
  // From here on Retry sends nothing, until Fill allows it again.
  canRetry = false;
  connector()->titleText->Show("no.restart.title", "Oh! An unexpected error has occurred");
  connector()->descriptionText->Show("no.restart.info",
      "We can't take you to the garden you're working on! Please restart the game.");
  connector()->retryButtonText->Show("ok", "OK");
}
