/*
 * Keeps the line to the game server: connects, logs in, sends what others ask and hands out what
 * comes back. Say decides whether a message goes at once, waits in saidMeanwhile or is refused. A
 * request gets a number and is kept in queuedRequests, where its answer finds it again; a
 * notification gets neither. Update drives the rest: incoming frames first, then the waiting
 * messages, then the watch over the connection.
 */
#include "net/NetworkManager.h"

#include "engine/App.h"
#include "engine/Log.h"
#include "net/ConnectionInfoManager.h"
#include "net/IConnectionDisplay.h"
#include "net/ProductionSettings.h"
#include "net/ServerAccess.h"
#include "net/ServerURL.h"
#include "net/transport/ZiviveVidazu.h"
#include "protocol/Messages.h"

DESCRIBE(NetworkManager, useLocalDev, useProduction, port, logMessages, OnInitData)

namespace {

// Kept for a line that breaks. Of a request that finds no room there the server never hears: the
// game waits 30 seconds for its answer, and then logs in anew.
constexpr int maxMessagesInBuffer = 30;

std::shared_ptr<const Message> CopyOf(const Message& message) {
  // Callers pass locals and temporaries, while the message may have to wait, so it needs a copy.
  // New makes an empty one of the same actual type.
  std::shared_ptr<Message> copy(message.New());
  copy->CopyFrom(message);
  return copy;
}

}  // namespace

NetworkManager::NetworkManager() = default;
NetworkManager::~NetworkManager() = default;

void NetworkManager::Init() {
  if (!Get<ConnectionInfoManager>()->IsGameCustom()) {
    useProduction = ProductionSettings::Get().useProductionServer;
  }
  Hear<messages::ServerErrorResponse>(Do(&NetworkManager::OnServerError));
  Connect();
  Login();
}

void NetworkManager::Connect() {
  ServerAccess& access = App::State<ServerAccess>();
  // Made only if ServerAccess holds none, so a later Connect uses the same loop.
  if (!access.loop) access.loop = std::make_shared<NetworkLoop>();
  client = std::make_unique<ZiviveVidazu>(*access.loop, Server(), maxMessagesInBuffer);
  client->Start();
}

Endpoint NetworkManager::Server() const {
  // The first match wins: a server set in ServerAccess, then production, then the local one, then
  // development. With port 7 the last gets the path "/bottle/7".
  if (const auto& own = App::State<ServerAccess>().server) return *own;

  const ServerURL& servers = ServerURL::Get();
  const auto securePort = static_cast<uint16_t>(servers.gameServerPort);
  if (useProduction) {
    const bool isProA = ProductionSettings::Get().isProA;
    return {.host = isProA ? servers.gameServerA : servers.gameServerB,
        .port = securePort,
        .certificatePins = servers.productionPins};
  }
  if (useLocalDev) {
    return {.host = servers.localGameServer,
        .port = static_cast<uint16_t>(servers.localGameServerPort),
        .encrypted = false};
  }
  return {.host = servers.developmentGameServer,
      .port = securePort,
      .certificatePins = servers.developmentPins,
      .path = "/bottle/" + std::to_string(port)};
}

void NetworkManager::OnLogin(const messages::LoginResponse& answer) {
  if (!answer.has_player()) return OnStartFailed();
  // Both flags are set before OnReconnect, since HasLine says no without isLogged.
  isLogged = handleDisconnectedPlayer = true;
  if (isInit) return OnReconnect();
  isReconnecting = false;  // whoever starts the game hears this answer, too
}

// ---- Asking

bool NetworkManager::SendRequest(const Message& request, Listener then, bool countsTime) {
  // A refused request leaves countResponseTime as it was.
  if (!Say({.message = CopyOf(request), .then = std::move(then)})) return false;
  countResponseTime = countsTime;
  return true;
}

bool NetworkManager::SendNotification(const Message& notification) {
  return Say({.message = CopyOf(notification), .wantsAnswer = false});
}

bool NetworkManager::Say(Request said) {
  if (!isLogged && !isInit) return false;
  // Once isInit is set, a message lines up if there is no line or if others still wait. Suppose A
  // waits and the line returns: B, said before Update has sent A, goes behind it, and the order
  // stays.
  if (isInit && (!HasLine() || !saidMeanwhile.empty())) {
    saidMeanwhile.push_back(std::move(said));
  } else {
    SendRequestDirectly(std::move(said));
  }
  return true;
}

void NetworkManager::SendWhatHasWaited() {
  if (!HasLine()) return;
  // The exchange empties the list first, so its messages are not found there again by the next
  // call.
  for (Request& said : std::exchange(saidMeanwhile, {})) {
    Guarded(*this, [&] { SendRequestDirectly(std::move(said)); });
  }
}

bool NetworkManager::HasLine() const {
  return isLogged && client->GetState() == ZiviveVidazu::State::CONNECTED;
}

void NetworkManager::SendRequestDirectly(Request request) {
  const Message& message = *request.message;
  const std::string waiting = " " + std::to_string(responseTime);
  if (!request.wantsAnswer) {
    LogMessage("[NETWORK_SENDING] Sending notification: ", message, waiting);
    return client->SendNotification(CodeOf(message), message.SerializeAsString());
  }
  LogMessage("[NETWORK_SENDING] Sending request: ", message,
      waiting + " curreqnum: " + std::to_string(currentRequestNumber));
  client->SendRequest(CodeOf(message), currentRequestNumber, message.SerializeAsString());
  // With the number at 7, the request goes out and is stored as 7, and the next gets 8. Answers
  // are looked up only when Update polls a frame, so the entry is there in time.
  queuedRequests.emplace(currentRequestNumber++, std::move(request));
}

// ---- Hearing

void NetworkManager::Update() {
  if (!client) return;  // the start has failed
  if (const auto& play = App::State<ServerAccess>().play) play(App::Current().realFrameTime);

  // What a frame sets going may replace the client.
  while (const auto frame = client->PollNextFrame()) {
    // Each frame stops the clock, whether or not it answers a request.
    countResponseTime = false;
    responseTime = 0;
    Guarded(*this, [&] { HandleFrame(*frame); });
  }
  SendWhatHasWaited();
  WatchConnection();
}

void NetworkManager::HandleFrame(const Frame& frame) {
  const std::unique_ptr<Message> message = ParseMessage(frame.code, frame.payload);
  LogMessage("[NETWORK_RECEIVED] Received: ", *message);

  // Whatever comes of the answer, its request is never sent again.
  const auto request = queuedRequests.extract(frame.requestNo);
  // A frame whose number belongs to no queued request skips this and goes on to the listeners.
  if (request) HandleAnswer(request.mapped(), *message);

  // A copy, so that the loop stays valid if a listener changes the list while it runs.
  const std::vector<Listener> hearing = listeners[message->GetDescriptor()->index()];
  for (const Listener& listener : hearing) listener(*message);
  if (isIndicatorShown) OnConnectionEstablished();
}

void NetworkManager::HandleAnswer(const Request& request, const Message& answer) {
  const bool isError = dynamic_cast<const messages::ServerErrorResponse*>(&answer) != nullptr;
  // Done if the listener accepts the answer or, without a listener, if it is no error. An error
  // without a listener is only logged; a listener that returns false also leads to OnStartFailed.
  if (request.then ? request.then(answer) : !isError) return;
  LogError("To " + TextForLog(*request.message) + " the server answered " + TextForLog(answer));
  if (request.then) OnStartFailed();  // the game begins with what it asks for until then
}

void NetworkManager::LogMessage(
    const char* what, const Message& message, const std::string& more) const {
  if (logMessages) Log(what + TextForLog(message) + more);
}

void NetworkManager::OnServerError(const messages::ServerErrorResponse& error) {
  if (error.error() != "SessionSupersededException") return;
  // Another login from here would take the garden away from the other device.
  if (std::exchange(isWaitingForRestart, true)) return;
  // The flag above stays set, so a repeated error shows no second popup.
  if (IConnectionDisplay* display = Get<IConnectionDisplay>()) display->ShowDoubleSessionPopup();
}
