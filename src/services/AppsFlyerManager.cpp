/*
 * Writes attribution events as log lines and handles invitations both ways: it fills a link
 * template for an inviter, and reads the inviter's number out of an incoming link. Flags in the
 * preferences keep the registration and the inviter from being reported again, while the launch is
 * remembered in the App's `legacy`.
 */
#include "services/AppsFlyerManager.h"

#include <fmt/format.h>

#include <charconv>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "net/NetworkManager.h"
#include "player/PlayerDataManager.h"

DESCRIBE(AppsFlyerManager, inviteLink, OnInit)

void AppsFlyerManager::Track(
    const std::string& event, const std::map<std::string, std::string>& values) {
  std::string line = "[ATTRIBUTION] " + event;
  for (const auto& [name, value] : values) line += " " + name + "=" + value;
  Log(line);
}

void AppsFlyerManager::OnInit() {
  // `second` is true only when the entry was inserted just now, so a later call that finds it
  // there doesn't report the launch again.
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

static constexpr std::string_view invitation = "solitaire://invite?playerId=";

bool AppsFlyerManager::IsMatch(const std::string& url) const { return url.starts_with(invitation); }

void AppsFlyerManager::OnDeeplink(const std::string& url) {
  constexpr const char* isInviterKnown = "registration_inviter_send_apps_flyer";
  Preferences& stored = App::Current().preferences();
  if (!Get<PlayerDataManager>()->isFirstSession || stored.GetInt(isInviterKnown) == 1) return;

  int inviter = 0;
  const char* end = url.data() + url.size();
  // Skips the prefix by its length, so the url must have passed IsMatch. "playerId=42" gives 42;
  // "playerId=42x" or nothing behind the equals sign is refused, and the flag stays unset for a
  // later link.
  const auto read = std::from_chars(url.data() + invitation.size(), end, inviter);
  if (read.ec != std::errc() || read.ptr != end) return LogWarning("Nobody invites with " + url);
  Get<NetworkManager>()->SendViralRegisterDatapileEvent(inviter);
  stored.SetInt(isInviterKnown, 1);
}
