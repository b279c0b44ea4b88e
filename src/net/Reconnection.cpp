// How NetworkManager mends the line. The client repairs short breaks by itself; what follows here
// is for when it has given up.

#include <ifaddrs.h>
#include <net/if.h>

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Scenes.h"
#include "model/ModelManager.h"
#include "model/SettingModule.h"
#include "net/IConnectionDisplay.h"
#include "net/NetworkManager.h"
#include "net/ResourcesManager.h"
#include "net/StatsManager.h"
#include "net/transport/ZiviveVidazu.h"
#include "protocol/Messages.h"

namespace {

// Kept in the preferences to outlive the restart: ReconnectByRestarting sets it to 1, and a report
// that finds it there sets it back to 0.
constexpr const char* wasTryingToReconnect = "was.trying.to.reconnect";

constexpr float longWaitForConnectionTime = 40;  // seconds, until the player's data are there
constexpr float shortWaitForConnectionTime = 3;  // seconds, from then on
constexpr float errorTimeBeforeReconnect = 3;    // seconds
constexpr double waitForNetwork = 3;             // seconds
constexpr double waitForLogin = 5;               // seconds

bool IsNetworkReachable() {
  ifaddrs* interfaces = nullptr;
  if (getifaddrs(&interfaces) != 0) return true;  // we can't tell: trying does no harm
  bool isOneUp = false;
  for (const ifaddrs* each = interfaces; each; each = each->ifa_next) {
    isOneUp = isOneUp || (each->ifa_flags & IFF_UP);
  }
  freeifaddrs(interfaces);
  return isOneUp;
}

bool IsStarting() { return App::State<Scenes>().ActiveName() == "Initial"; }

void Remember(bool isReconnecting) {
  Preferences& preferences = App::Current().preferences();
  preferences.SetInt(wasTryingToReconnect, isReconnecting);
  preferences.Save();
}

}  // namespace

void NetworkManager::OnInitData() {
  useRestartingReconnection =
      ModelManager::GetModule<SettingModule>()->GetUseRestartReconnection() == 1;
  // From here on WatchConnection waits 3 seconds instead of 40 before it shows the indicator, and
  // OnStartFailed opens no popup.
  hasPlayerData = true;
}

// Later the game goes on trying by itself.
void NetworkManager::OnStartFailed() {
  if (!hasPlayerData) ShowReconnectionPopup();
}

// ---- Each frame

void NetworkManager::WatchConnection() {
  if (isWaitingForRestart) return;

  const bool hasGivenUp = client->GetState() == ZiviveVidazu::State::ERROR;
  // The setting chooses what an ERROR state leads to. With restarting on, the popup comes if an
  // answer is due or the game is still in the Initial scene; otherwise Reconnect starts at once
  // and the player plays on. With it off, Reconnect starts after 3 seconds, whether or not an
  // answer is due.
  if (useRestartingReconnection) {
    if (isReconnecting) return;
    if (hasGivenUp) {
      if (IsAnswerDue() || IsStarting() || silentReconnectsAttempts > 1) {
        return ShowReconnectionPopup();
      }
      Reconnect();
    }
  } else if (handleDisconnectedPlayer) {
    // Only an unbroken stretch of ERROR counts: after 2.9 seconds of it, one frame in another
    // state puts this back to 0.
    currentErrorTime = hasGivenUp ? currentErrorTime + App::Current().realFrameTime : 0;
    if (currentErrorTime >= errorTimeBeforeReconnect) Reconnect();
  }

  if (!countResponseTime) return;
  responseTime += App::Current().realFrameTime;
  const float patience = hasPlayerData ? shortWaitForConnectionTime : longWaitForConnectionTime;
  if (responseTime > patience) ShowWifiIndicator();
}

void NetworkManager::ShowWifiIndicator() {
  if (isIndicatorShown || isWaitingForRestart) return;
  // Ends the count, so WatchConnection doesn't come here again for the same wait. wasReconnecting
  // is what lets OnConnectionEstablished report Restored later.
  countResponseTime = false;
  isIndicatorShown = wasReconnecting = true;
  if (IConnectionDisplay* display = Get<IConnectionDisplay>()) {
    display->HideThrobberWindow();
    display->ShowIndicator();
  }
}

void NetworkManager::OnConnectionEstablished() {
  IConnectionDisplay* display = Get<IConnectionDisplay>();
  if (display && isIndicatorShown) display->HideIndicator();
  isIndicatorShown = false;
  SendReconnectDataPileEvent(ErrorType::Restored);
  if (display) display->HideThrobberWindow();
}

// ---- A new line, and the player plays on

bool NetworkManager::IsAnswerDue() const {
  return !queuedRequests.empty() || std::ranges::any_of(saidMeanwhile, &Request::wantsAnswer);
}

void NetworkManager::Reconnect() {
  Log("The line to the server is lost (" + client->GetLastFailure() + "), the game logs in again");
  // ReconnectCO logs in until isLogged is true, so it has to be false before that starts. Clearing
  // handleDisconnectedPlayer keeps WatchConnection from starting a second routine when restarting
  // is off.
  isLogged = handleDisconnectedPlayer = false;
  isReconnecting = wasRestartingInBackground = true;
  currentErrorTime = 0;
  silentReconnectsAttempts = 0;
  ReconnectCO();
}

// First waits for a network, then logs in until it works. Each round without a network takes 3
// seconds and adds 1 to silentReconnectsAttempts, so an answer that is due opens the popup at the
// third failed check, after about 6 seconds. While none is due, it goes on checking.
Routine NetworkManager::ReconnectCO() {
  while (!IsNetworkReachable()) {
    if (silentReconnectsAttempts > 1 && IsAnswerDue()) {
      isReconnecting = false;
      ShowReconnectionPopup();  // nothing else would ever come to the player's help
      co_return;
    }
    ++silentReconnectsAttempts;
    co_await RealSeconds(waitForNetwork);
  }
  while (!isLogged) {
    Connect();
    Login();
    co_await RealSeconds(waitForLogin);
  }
}

void NetworkManager::OnReconnect() {
  // Under new numbers, in their old order. So the server recognises those that it has answered.
  for (auto& [number, request] : std::exchange(queuedRequests, {})) {
    // The map was emptied before the loop, so requests can be queued anew without disturbing it.
    // One with isAskedAgain false is dropped here, and its listener isn't called.
    if (request.isAskedAgain) SendRequestDirectly(std::move(request));
  }
  isReconnecting = false;
  currentErrorTime = 0;
  silentReconnectsAttempts = 0;
  // Has to come before OnConnectionEstablished: it lowers wasReconnecting too, so the Restored
  // report there finds nothing and one break isn't counted twice.
  SendReconnectDataPileEvent(ErrorType::RestartedInBackground);
  OnConnectionEstablished();
  countResponseTime = IsAnswerDue();  // this answer has ended the waiting for those
}

// ---- A new game

void NetworkManager::ShowReconnectionPopup() {
  // However many callers ask, one popup opens. From then on WatchConnection, ShowWifiIndicator and
  // OnPause return at once.
  if (std::exchange(isWaitingForRestart, true)) return;
  Log("The game has to start anew. " + client->GetLastFailure());
  if (IConnectionDisplay* display = Get<IConnectionDisplay>()) {
    display->HideThrobberWindow();
    display->ShowReconnectionPopup();
  }
}

void NetworkManager::ReconnectByRestarting() {
  // Has to come before Restart, or the next game wouldn't know that it should report Restarted.
  Remember(true);
  client->Dispose();
  App::Current().Restart();
}

const char* NetworkManager::GetClientState() const {
  if (!client) return "IDLE";
  switch (client->GetState()) {
    case ZiviveVidazu::State::IDLE: return "IDLE";
    case ZiviveVidazu::State::CONNECTING: return "CONNECTING";
    case ZiviveVidazu::State::CONNECTED: return "CONNECTED";
    case ZiviveVidazu::State::ERROR: return "ERROR";
  }
  return "";
}

void NetworkManager::SendReconnectDataPileEvent(ErrorType errorType) {
  // Restarted looks at the saved flag, the other two at the members that ShowWifiIndicator and
  // Reconnect raise. Without a trace nothing is sent, so callers needn't check first.
  const bool wasRestarted = App::Current().preferences().GetInt(wasTryingToReconnect) == 1;
  const bool hasHappened = errorType == ErrorType::Restarted  ? wasRestarted
                           : errorType == ErrorType::Restored ? wasReconnecting
                                                              : wasRestartingInBackground;
  if (!hasHappened) return;

  if (wasRestarted) Remember(false);
  if (errorType == ErrorType::Restarted) Get<ResourcesManager>()->OnGameRestarted();
  wasReconnecting = wasRestartingInBackground = false;
  messages::ReconnectNotification report;
  report.set_errortype(NameOf(errorType));
  if (const StatsManager* stats = Get<StatsManager>()) report.set_state(NameOf(stats->currentMode));
  // What was said while there was no line comes after it: the server takes that for new.
  if (isLogged)
    SendRequestDirectly({.message = std::make_shared<messages::ReconnectNotification>(report),
        .wantsAnswer = false});
}

// ---- Pause and quit

bool NetworkManager::PingServer(Reply<messages::Ping> onPing, bool countsTime) {
  return SendRequest(messages::Ping(), onPing ? Typed(std::move(onPing)) : Listener(), countsTime);
}

void NetworkManager::OnPause(bool paused) {
  if (paused || isIndicatorShown || isWaitingForRestart || !isLogged) return;
  if (!ModelManager::GetModule<SettingModule>()->UseThrobberBeforeRestart()) return;
  IConnectionDisplay* display = Get<IConnectionDisplay>();
  if (!display) return;
  display->ShowThrobberWindow();
  const Action hide = Do([] { Get<IConnectionDisplay>()->HideThrobberWindow(); });
  // The same action serves as answer and as otherwise, so the throbber also goes when something
  // other than a Ping comes back. The false keeps this check out of the response time.
  PingServer({Do([hide](const messages::Ping&) { hide(); }), hide}, false);
}

void NetworkManager::OnQuit() {
  if (!client) return;
  // The order matters: what has waited goes first, then Disconnect as the last message before
  // Dispose.
  SendWhatHasWaited();
  if (isLogged) SendRequest(messages::Disconnect());
  client->Dispose();  // what was sent still leaves
}
