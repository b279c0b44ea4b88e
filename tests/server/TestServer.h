#pragma once

#include <fstream>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "TemporaryFolder.h"
#include "protocol/Messages.h"
#include "rules/ModelDocuments.h"
#include "server/GameServer.h"
#include "transport/TestNetwork.h"

// A small world: two levels at 100 coins an entry and 50 for winning, two dearer ones after them.
inline void WriteContent(const std::filesystem::path& folder, int coins = 1000) {
  std::filesystem::create_directories(folder / "model");
  std::filesystem::create_directories(folder / "texts");
  std::filesystem::create_directories(folder / "levels");
  for (const char* name : rules::modelDocumentNames)
    std::ofstream(folder / "model" / (name + std::string(".json"))) << "{}";
  std::ofstream(folder / "model/level.json") << R"({  // a comment
    "level.progress.to.tier.2": 2, "level.progress.to.tier.3": 1000,
    "level.price.tier.1": 100, "level.price.tier.2": 300,
    "level.reward.tier.1": 50, "level.reward.tier.2": 70,
    "level.order.number.1": "first", "level.order.number.2": "second",
    "level.order.number.3": "third", "level.order.number.4": "fourth",
    "level.order.number.5": "still to be drawn",
    "SCISSORS.tier.1": 200, "SCISSORS.tier.2": 350, "SCISSORS_PRC": 50, "BOOSTER_PRC_ADDON_CAP": 2,
    "watering.reward.tier.1": 500, "plant_roses": 1 })";
  for (const char* level : {"first", "second", "third", "fourth"})
    std::ofstream(folder / "levels" / (level + std::string(".json"))) << "{}";
  std::ofstream(folder / "texts/en.json") << R"({"hello": "Hello"})";
  std::ofstream(folder / "texts/de.json") << R"({"hello": "Hallo"})";
  std::ofstream(folder / "deal.json") << R"({"0": {"winRate": 70}})";
  std::ofstream(folder / "server.json") << R"({
    "newPlayer": {"player": {"currency": )"
                                        << coins << R"(}, "progress": {"difficultyEvents": "[]"}},
    "levels": {"backgrounds": ["pond"]},
    "watering": {"waitSeconds": 60} })";
}

struct TestServer {
  TestServer() {
    WriteContent(folder.path / "content");
    Start();
  }

  void Start() {
    server.reset();
    server = std::make_unique<GameServer>(network.loop.Context(),
        GameServer::Options{.contentFolder = folder.path / "content",
            .dataFolder = folder.path / "data",
            .now = [this] { return network.Seconds(); },
            .log = [this](const std::string& line) { log += line + "\n"; },
            .events = [this](const std::string& line) { events.push_back(line); }});
    port = server->Listen(port);
  }

  TemporaryFolder folder;
  std::string log;
  std::vector<std::string> events;
  TestNetwork network;
  std::unique_ptr<GameServer> server;
  uint16_t port = 0;
};

// The game's side, as far as the server sees it. Messages are written as in the server's console.
class TestPlayer {
 public:
  explicit TestPlayer(TestServer& server) : server(server) { StartGame(); }

  // The game starts and logs in with what it has kept.
  void StartGame() {
    requests = 0;
    Connect();
  }

  // The last questions of a start. From now on the server tells what runs.
  void ReachGarden() {
    for (const char* question : {"CheckVersionRequest", "InitRequest", "GetLevelsGradingRequest"})
      Ask(question);
  }

  // The game goes on, on a new connection, as after one that couldn't be resumed.
  void Connect() {
    client = std::make_unique<ZiviveVidazu>(server.network.loop,
        Endpoint{.host = "127.0.0.1", .port = server.port, .encrypted = false}, 30);
    client->Start();
    messages::LoginRequest login;
    login.set_id(credential);
    login.set_appversionid(gameVersion);
    loginAnswer = Ask(login);
    player = LastAnswer<messages::LoginResponse>().player();
    credential = player.authid();
  }

  std::string Ask(const std::string& name, const std::string& json = "{}") {
    return Ask(*ReadMessage(name, json));
  }

  std::string Ask(const Message& message) {
    answers.clear();
    Send(message);
    Receive();
    REQUIRE(answers.size() == 1);
    CHECK(answers[0].requestNo == requests);
    return TextForLog(*ParseMessage(answers[0].code, answers[0].payload));
  }

  void Tell(const std::string& name, const std::string& json = "{}") {
    Tell(*ReadMessage(name, json));
  }

  void Tell(
      const Message& message, const std::function<void()>& meanwhile = [] {}) {
    lastPush = {};
    client->SendNotification(CodeOf(message), message.SerializeAsString());
    meanwhile();
    Receive();
  }

  // Sends a request, and forgets about its answer.
  void Send(const Message& message) {
    client->SendRequest(CodeOf(message), ++requests, message.SerializeAsString());
  }

  int Coins() {  // the server's opinion
    Ask("PlayerCurrencyRequest");
    return LastAnswer<messages::PlayerCurrencyResponse>().amount();
  }

  // The answer to the last question and what the server has said last, to be looked into.
  template <class Reply>
  Reply LastAnswer() const {
    return Read<Reply>(answers.back());
  }
  template <class Reply>
  Reply LastPush() const {  // empty when it was something else
    return lastPush.code == CodeOf<Reply>() ? Read<Reply>(lastPush) : Reply();
  }

  std::string credential;
  std::string gameVersion = "1.0";
  std::string loginAnswer;
  messages::PlayerMessage player;  // as of the last login
  std::vector<std::string> pushes;
  std::vector<Frame> answers;  // to the last question
  std::unique_ptr<ZiviveVidazu> client;

 private:
  template <class Reply>
  static Reply Read(const Frame& frame) {
    return dynamic_cast<const Reply&>(*ParseMessage(frame.code, frame.payload));
  }

  void Receive() {
    server.network.Settle();
    while (const auto frame = client->PollNextFrame()) {
      if (frame->requestNo) {
        answers.push_back(*frame);
      } else {
        lastPush = *frame;
        pushes.push_back(TextForLog(*ParseMessage(frame->code, frame->payload)));
      }
    }
  }

  TestServer& server;
  Frame lastPush;
  int requests = 0;
};
