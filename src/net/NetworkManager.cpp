#include "net/NetworkManager.h"

DESCRIBE(NetworkManager, OnInitData)

void NetworkManager::SendPopupStartedEvent(
    const std::string& popupId, const std::string& popupName, bool wasAutomatic) {
  popupReports.push_back({true, popupId, popupName, wasAutomatic});
}

void NetworkManager::SendPopupFinishedEvent(
    const std::string& popupId, const std::string& popupName, bool wasAutomatic) {
  popupReports.push_back({false, popupId, popupName, wasAutomatic});
}

void NetworkManager::SendUIUsageDataPileEvent(const std::vector<std::string>& clickedButtons) {
  if (!clickedButtons.empty()) clickReports.push_back(clickedButtons);
}
