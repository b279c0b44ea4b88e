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

// Earns coins all the time and never waits long for the answers.
struct BusyPlayer {
  void Connect(TestNetwork& network, uint16_t port) {
    client = std::make_unique<ZiviveVidazu>(
        network.loop, Endpoint{.host = "127.0.0.1", .port = port, .encrypted = false}, 30);
    client->Start();
    messages::LoginRequest login;
    login.set_id(credential);
    Send(login);
    network.Until([&] { return Receive() > 0; });
    for (const int coinsEarned : std::exchange(unanswered, {})) Earn(coinsEarned);  // once more
    client->SendNotification(CodeOf<messages::ReconnectNotification>(), "");
  }

  void Earn(int delta) {
    messages::PlayerCurrencyRequest request;
    request.set_delta(delta);
    Send(request);
    unanswered.push_back(delta);
  }

  int Receive() {
    int received = 0;
    for (; const auto frame = client->PollNextFrame(); ++received) {
      const auto message = ParseMessage(frame->code, frame->payload);
      if (const auto* login = dynamic_cast<const messages::LoginResponse*>(message.get())) {
        credential = login->player().authid();
        CHECK(login->player().currency() >= coins);  // all that was answered, and maybe more
        coins = std::max(coins, 1000);
      } else {
        coins += unanswered.front();
        unanswered.erase(unanswered.begin());
        CHECK(dynamic_cast<const messages::PlayerCurrencyResponse&>(*message).amount() == coins);
      }
    }
    return received;
  }

  std::unique_ptr<ZiviveVidazu> client;
  std::string credential;
  std::vector<int> unanswered;
  int coins = 0;
  int earned = 0;  // last

 private:
  void Send(const Message& message) {
    client->SendRequest(CodeOf(message), ++requests, message.SerializeAsString());
  }

  int requests = 0;
};

}  // namespace

TEST_CASE("a server killed while twenty play has lost and doubled nothing") {
  TemporaryFolder folder;
  WriteContent(folder.path / "content");
  ServerProcess server(folder.path);
  TestNetwork network;
  std::vector<BusyPlayer> players(20);
  std::minstd_rand chance(1);

  for (int round = 0; round < 10; ++round) {
    for (BusyPlayer& player : players) player.Connect(network, server.port);

    const int killedAfter = static_cast<int>(chance() % 500);
    for (int answers = 0; answers < killedAfter;) {
      network.loop.RunReady();
      for (BusyPlayer& player : players) {
        answers += player.Receive();
        if (player.unanswered.size() < 5) player.Earn(++player.earned);
      }
    }
    server.Kill();
    for (BusyPlayer& player : players) player.client = nullptr;
    server.Start();
  }
  for (BusyPlayer& player : players) {
    player.Connect(network, server.port);
    network.Until([&] {
      player.Receive();
      return player.unanswered.empty();
    });
  }
}
