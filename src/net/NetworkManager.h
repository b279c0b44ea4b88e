#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"

// The one gateway to the game server. So far it keeps what is reported; the session that sends it
// comes with the login.
class NetworkManager : public Manager {
  COMPONENT(NetworkManager, Manager)

 public:
  void Init() override {}
  void OnInitData() {}  // the player's data are there

  void SendPopupStartedEvent(
      const std::string& popupId, const std::string& popupName, bool wasAutomatic);
  void SendPopupFinishedEvent(
      const std::string& popupId, const std::string& popupName, bool wasAutomatic);
  void SendUIUsageDataPileEvent(const std::vector<std::string>& clickedButtons);

  void ShowWifiIndicator() { isIndicatorShown = true; }

  bool isIndicatorShown = false;  // the player waits for the server

  // What waits to be sent.
  struct PopupReport {
    bool opened;
    std::string popupId, popupName;
    bool automatic;
  };
  std::vector<PopupReport> popupReports;
  std::vector<std::vector<std::string>> clickReports;
};
