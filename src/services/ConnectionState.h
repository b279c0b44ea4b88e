#pragma once

#include "engine/Hold.h"
#include "screens/UIConnectedState.h"

class TranslateText;

class ConnectionStateConnector : public UIConnector {
  COMPONENT(ConnectionStateConnector, UIConnector)

 public:
  Ref<TranslateText> titleText, descriptionText, retryButtonText;
};

// Nothing goes on without the server. So far no part of the game opens this: a lost line is mended
// while the player plays.
class ConnectionState : public SolitaireState<ConnectionStateConnector> {
  COMPONENT(ConnectionState, SolitaireState<ConnectionStateConnector>)

 public:
  void ShowRestartPopup();  // trying again won't help any more
  void FinishState() override { inputLock.reset(); }

 private:
  void Fill(ConnectionStateConnector& ui) override;
  void Retry();

  bool canRetry = true;
  Hold inputLock;
};
