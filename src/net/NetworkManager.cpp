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

constexpr int maxMessagesInBuffer = 30;
constexpr float longWaitForConnectionTime = 40;  // seconds, until the player's data are there

}  // namespace

NetworkManager::NetworkManager() = default;
NetworkManager::~NetworkManager() = default;

void NetworkManager::Init() {
  if (!Get<ConnectionInfoManager>()->IsGameCustom()) {
    useProduction = ProductionSettings::Get().useProductionServer;
  }
  currentWaitForConnectionTime = longWaitForConnectionTime;
  Hear<messages::ServerErrorResponse>(Do(&NetworkManager::OnServerError));
  Connect();
  Login();
}

void NetworkManager::Connect() {
  ServerAccess& access = App::State<ServerAccess>();
  if (!access.loop) access.loop = std::make_shared<NetworkLoop>();
  client = std::make_unique<ZiviveVidazu>(*access.loop, Server(), maxMessagesInBuffer);
  client->Start();
}

Endpoint NetworkManager::Server() const {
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

void NetworkManager::OnLogin(const messages::LoginResponse&) {
  isLogged = handleDisconnectedPlayer = true;
  if (isInit) return OnReconnect();
  isReconnecting = false;  // whoever starts the game hears this answer, too
}

// ---- Asking

bool NetworkManager::SendRequest(const Message& request, Listener then, bool countsTime) {
  std::shared_ptr<Message> message(request.New());
  message->CopyFrom(request);
  if (!isLogged && !(isInit && isReconnecting)) return false;

  countResponseTime = countsTime;
  if (isLogged) {
    SendRequestDirectly({std::move(message), std::move(then)});
  } else {
    requestsAfterLogin.push_back({std::move(message), std::move(then)});
  }
  return true;
}

void NetworkManager::SendRequestDirectly(Request request) {
  LogMessage("[NETWORK_SENDING] Sending request: ", *request.message);
  client->SendRequest(
      CodeOf(*request.message), currentRequestNumber, request.message->SerializeAsString());
  queuedRequests.emplace(currentRequestNumber++, std::move(request));
}

bool NetworkManager::SendNotification(const Message& notification) {
  if (!isLogged) return false;
  LogMessage("[NETWORK_SENDING] Sending notification: ", notification);
  client->SendNotification(CodeOf(notification), notification.SerializeAsString());
  return true;
}

// ---- Hearing

void NetworkManager::Update() {
  if (!client) return;  // the start has failed
  if (const auto& play = App::State<ServerAccess>().play) play(App::Current().realFrameTime);

  // What a frame sets going may replace the client.
  while (const auto frame = client->PollNextFrame()) {
    countResponseTime = false;
    responseTime = 0;
    Guarded(*this, [&] { HandleFrame(*frame); });
  }
  WatchConnection();
}

void NetworkManager::HandleFrame(const Frame& frame) {
  const std::unique_ptr<Message> message = ParseMessage(frame.code, frame.payload);
  LogMessage("[NETWORK_RECEIVED] Received: ", *message);

  // Whatever comes of the answer, its request is never sent again.
  const auto request = queuedRequests.extract(frame.requestNo);
  if (request && request.mapped().then) request.mapped().then(*message);

  const std::vector<Listener> hearing = listeners[message->GetDescriptor()->index()];
  for (const Listener& listener : hearing) listener(*message);
  if (isIndicatorShown) OnConnectionEstablished();
}

void NetworkManager::LogWrongAnswer(const Message& message, const std::string& wanted) {
  LogError("Instead of a " + wanted + " the server answered " + TextForLog(message));
}

void NetworkManager::LogMessage(const char* what, const Message& message) const {
  if (logMessages) Log(what + TextForLog(message));
}

void NetworkManager::OnServerError(const messages::ServerErrorResponse& error) {
  if (error.error() != "SessionSupersededException") return;
  if (IConnectionDisplay* display = Get<IConnectionDisplay>()) display->ShowDoubleSessionPopup();
}
