/*
 * Signs the player in to Play Games and has the game's server look up the account's garden. The
 * answer arrives as a message in GetConnection, which keeps it in GPGSReply and links, does
 * nothing or lets the player choose. ConnectAccounts needs the signature from that reply, so it
 * can work only after one has come. Signing in silently ends with a log line and starts none of
 * this.
 */
#include "services/GooglePlayGamesServicePlatform.h"

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "net/NetworkManager.h"
#include "protocol/Messages.h"
#include "services/SignInServices.h"
#include "services/SocialPlatformManager.h"

DESCRIBE(GooglePlayGamesServicePlatform)

static std::string OwnAuthId() { return App::Current().preferences().GetString("player auth id"); }

// Defined where Messages.h is included, because the unique_ptr member can only delete a complete
// type.
GooglePlayGamesServicePlatform::GooglePlayGamesServicePlatform() = default;
GooglePlayGamesServicePlatform::~GooglePlayGamesServicePlatform() = default;

void GooglePlayGamesServicePlatform::Init() {
  // Has to be registered before the server is asked, or its answer finds no listener.
  NetworkManager::Hear<messages::GetConnectionUsingGpgsReply>(
      Do(&GooglePlayGamesServicePlatform::GetConnection));
}

bool GooglePlayGamesServicePlatform::Authenticated() const {
  return Get<IPlayGames>()->IsAuthenticated();
}

void GooglePlayGamesServicePlatform::AuthenticateSilently() {
  Get<IPlayGames>()->Authenticate(true, Do([](bool) { Log("[GPGS] Authenticated silently"); }));
}

void GooglePlayGamesServicePlatform::Authenticate() {
  Get<IPlayGames>()->Authenticate(false, Do(&GooglePlayGamesServicePlatform::OnAuthenticated));
}

void GooglePlayGamesServicePlatform::OnAuthenticated(bool success) {
  if (!success) return Log("[GPGS] Failed to authenticate");
  Log("[GPGS] Authentication succeeded, connecting accounts...");
  const IPlayGames& player = *Get<IPlayGames>();
  Get<NetworkManager>()->SendGetConnectionUsingGPGSNotification(
      player.UserId(), player.ServerAuthCode());
}

void GooglePlayGamesServicePlatform::GetConnection(
    const messages::GetConnectionUsingGpgsReply& reply) {
  // Kept before the cases are told apart: the first one calls ConnectAccounts at once, and that
  // reads the signature from here. A copy also serves a later call, when the reply itself may be
  // gone.
  GPGSReply = std::make_unique<messages::GetConnectionUsingGpgsReply>(reply);
  if (reply.auth_id().empty()) {
    Log("[GPGS] ...no connected account has been found, creating new connection...");
    ConnectAccounts();
  } else if (reply.auth_id() == OwnAuthId()) {
    Log("[GPGS] ...accounts are already connected");
  } else {
    Log("[GPGS] ...existing account found, resolving accounts...");
    // Nothing is linked yet; the resolver gets what describes the other garden, its level,
    // currency and keys among them.
    Get<SocialPlatformManager>()->OpenAccountResolver({.authId = reply.auth_id(),
        .id = std::to_string(reply.playerid()),
        .name = reply.name(),
        .level = reply.lvl(),
        .currency = reply.currency(),
        .keys = reply.keys()});
  }
}

void GooglePlayGamesServicePlatform::ConnectAccounts() {
  if (!GPGSReply) return LogWarning("[GPGS] The server hasn't said yet whose account this is");
  Get<NetworkManager>()->ConnectUsingGPGS(OwnAuthId(), Get<IPlayGames>()->UserId(),
      GPGSReply->signature(),
      Do([](const messages::ConnectUsingGpgsResponse&) { Log("[GPGS] ...accounts connected"); }));
}

void GooglePlayGamesServicePlatform::Signout() {
  if (!Authenticated()) return;
  Log("[GPGS] Signning out");
  Get<IPlayGames>()->SignOut();
}
