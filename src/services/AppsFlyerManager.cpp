#include "services/AppsFlyerManager.h"

#include <fmt/format.h>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"

DESCRIBE(AppsFlyerManager, inviteLink, OnInit)

void AppsFlyerManager::Track(
    const std::string& event, const std::map<std::string, std::string>& values) {
  std::string line = "[ATTRIBUTION] " + event;
  for (const auto& [name, value] : values) line += " " + name + "=" + value;
  Log(line);
}

void AppsFlyerManager::OnInit() {
  const bool isFirstStart = App::Current().legacy.try_emplace("launch was reported", true).second;
  if (isFirstStart) Track("af_launch");
  constexpr const char* isRegistered = "registration_send_apps_flyer";
  Preferences& stored = App::Current().preferences();
  if (stored.GetInt(isRegistered) == 0) {
    Track("af_complete_registration");
    stored.SetInt(isRegistered, 1);
  }
  Track("af_login");
}

void AppsFlyerManager::OnIAP(const std::string& price, const std::string& isoCurrencyCode) {
  Track("af_purchase",
      {{"af_currency", isoCurrencyCode}, {"af_revenue", price}, {"af_quantity", "1"}});
}

void AppsFlyerManager::GenerateInviteLink(
    const std::string& playerId, Callback<const std::string&> onLinkGenerated) {
  if (!inviteLink.empty()) onLinkGenerated(fmt::format(fmt::runtime(inviteLink), playerId));
}
