#include <algorithm>
#include <csignal>
#include <random>

#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include "server/TestServer.h"

namespace {

// The server as a process of its own, so that it can be killed like one.
class ServerProcess {
 public:
  explicit ServerProcess(std::filesystem::path folder) : folder(std::move(folder)) { Start(); }
  ~ServerProcess() { Kill(); }

  void Start() {
    int ends[2];
    REQUIRE(socketpair(AF_UNIX, SOCK_STREAM, 0, ends) == 0);
    process = fork();
    if (process == 0) {
      close(ends[0]);
      Serve(ends[1]);
      _exit(1);
    }
    close(ends[1]);
    toServer = ends[0];
    CHECK(read(toServer, &port, sizeof port) == sizeof port);
  }

  void Kill() {
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
    close(toServer);
  }

  uint16_t port = 0;

 private:
  void Serve(int toTest) {
    asio::io_context context;
    GameServer server(context, {.contentFolder = folder / "content",
                                   .dataFolder = folder / "data",
                                   .now = [] { return 0.0; },
                                   .log = [](const std::string&) {}});
    port = server.Listen(port);
    if (write(toTest, &port, sizeof port) != sizeof port) return;

    asio::posix::stream_descriptor testLives(context, toTest);  // a crashed test leaves no server
    testLives.async_wait(asio::posix::stream_descriptor::wait_read,
        [&context](asio::error_code) { context.stop(); });
    context.run();
  }

  std::filesystem::path folder;
  pid_t process = 0;
  int toServer = 0;
};

// Earns and spends equal amounts all the time, never waits long for the answers, and behaves as the
// game does when the line breaks.
class BusyPlayer {
 public:
  BusyPlayer(TestNetwork& network, uint16_t port) : network(network), port(port) { Login(); }

  void Earn() {
    messages::PlayerCurrencyRequest coins;
    coins.set_delta(200);
    expected += 200;
    Ask(coins);
  }

  void Spend() {
    messages::PurchaseBoosterRequest booster;
    booster.set_boosterid(messages::SCISSORS);
    expected -= 200;
    Ask(booster);
  }

  void Receive() {
    while (const auto frame = client->PollNextFrame()) {
      const auto message = ParseMessage(frame->code, frame->payload);
      if (const auto* login = dynamic_cast<const messages::LoginResponse*>(message.get())) {
        OnLogin(*login);
      } else {
        REQUIRE(!unanswered.empty());
        REQUIRE(frame->requestNo == unanswered.begin()->first);
        CHECK(Balance(*message) == unanswered.begin()->second.balance);
        unanswered.erase(unanswered.begin());
      }
    }
    if (client->GetState() == ZiviveVidazu::State::ERROR) Login();
  }

  bool IsLoggedIn() const { return isLoggedIn; }
  size_t Unanswered() const { return unanswered.size(); }

 private:
  struct Question {
    std::shared_ptr<Message> message;
    int balance;  // what the answer has to say
  };

  void Login() {
    isLoggedIn = false;
    client = std::make_unique<ZiviveVidazu>(
        network.loop, Endpoint{.host = "127.0.0.1", .port = port, .encrypted = false}, 30);
    client->Start();
    messages::LoginRequest login;
    login.set_id(credential);
    client->SendRequest(CodeOf(login), ++requests, login.SerializeAsString());
  }

  void OnLogin(const messages::LoginResponse& login) {
    isLoggedIn = true;
    credential = login.player().authid();
    for (const auto& [number, question] : std::exchange(unanswered, {})) Send(question);
    client->SendNotification(CodeOf<messages::ReconnectNotification>(), "");
  }

  void Ask(const Message& message) {
    std::shared_ptr<Message> copy(message.New());
    copy->CopyFrom(message);
    Send({copy, expected});
  }

  void Send(const Question& question) {
    client->SendRequest(
        CodeOf(*question.message), ++requests, question.message->SerializeAsString());
    unanswered[requests] = question;
  }

  static int Balance(const Message& answer) {
    if (const auto* coins = dynamic_cast<const messages::PlayerCurrencyResponse*>(&answer))
      return coins->amount();
    return dynamic_cast<const messages::PurchaseBoosterResponse&>(answer).currency();
  }

  TestNetwork& network;
  const uint16_t port;
  std::unique_ptr<ZiviveVidazu> client;
  std::string credential;
  std::map<int, Question> unanswered;  // by request number
  bool isLoggedIn = false;
  int requests = 0;
  int expected = 1'000'000;
};

}  // namespace

// The server once remembered only until it died again which answers a game had read. Two deaths
// within seconds then gave boosters away and lost coins.
TEST_CASE("a server that is killed again and again loses and doubles nothing") {
  TemporaryFolder folder;
  WriteContent(folder.path / "content", 1'000'000);
  ServerProcess server(folder.path);
  TestNetwork network;
  std::vector<std::unique_ptr<BusyPlayer>> players;
  for (int i = 0; i < 8; ++i) players.push_back(std::make_unique<BusyPlayer>(network, server.port));

  // The server needs real time, of which there is little: for the players it runs ten times faster.
  // Their clock stands still while a slow machine starts it, or they would have given up by then.
  const auto passTime = [&] {
    std::this_thread::sleep_for(500us);
    network.time += 5ms;
    network.Settle();
    for (const auto& player : players) player->Receive();
  };
  std::minstd_rand chance(1);
  const auto playFor = [&](std::chrono::milliseconds duration) {
    for (const auto end = network.time + duration; network.time < end; passTime()) {
      for (const auto& player : players) {
        if (!player->IsLoggedIn() || player->Unanswered() > 8) continue;
        if (chance() % 3 == 0) player->Earn();
        if (chance() % 3 == 0) player->Spend();
      }
    }
  };
  for (int kills = 0; kills < 30; ++kills) {
    playFor(100ms + std::chrono::milliseconds(chance() % 1700));
    server.Kill();
    playFor(std::chrono::milliseconds(chance() % 500));
    server.Start();
  }
  network.Until([&] {
    passTime();
    return std::ranges::all_of(
        players, [](const auto& player) { return player->IsLoggedIn() && !player->Unanswered(); });
  });
}
