#include <map>

#include "server/BottleServer.h"
#include "transport/TestNetwork.h"

namespace {

// Stands between client and server and cuts the first lines after some bytes, whoever sent them.
class Cutter {
 public:
  Cutter(TestNetwork& network, uint16_t serverPort, int cuts, size_t cutAfter)
      : network(network),
        server(asio::ip::address_v4::loopback(), serverPort),
        acceptor(network.loop.Context(), {asio::ip::address_v4::loopback(), 0}),
        cuts(cuts),
        cutAfter(cutAfter) {
    Accept();
  }
  ~Cutter() {
    acceptor.close();
    Cut();
    network.Settle();
  }

  uint16_t Port() const { return acceptor.local_endpoint().port(); }

  size_t bytesPassed = 0;  // on the last line

 private:
  void Accept() {
    acceptor.async_accept([this](asio::error_code error, asio::ip::tcp::socket socket) {
      if (error) return;
      asio::ip::tcp::socket toServer(network.loop.Context());
      toServer.connect(server);
      bytesPassed = 0;
      wires[0] = std::make_shared<Wire>(std::move(socket));
      wires[1] = std::make_shared<Wire>(std::move(toServer));
      Pass(0);
      Pass(1);
      Accept();
    });
  }

  void Pass(int from) {
    wires[from]->Read(buffers[from], [this, from](size_t count) {
      if (count == 0) return Cut();

      if (cuts > 0) count = std::min(count, cutAfter - bytesPassed);
      bytesPassed += count;
      wires[1 - from]->Send({buffers[from], count});
      if (cuts == 0 || bytesPassed < cutAfter) return Pass(from);
      --cuts;
      Cut();
    });
  }

  void Cut() {
    for (const auto& wire : wires)
      if (wire) wire->CloseAfterSend();
  }

  TestNetwork& network;
  asio::ip::tcp::endpoint server;
  asio::ip::tcp::acceptor acceptor;
  int cuts;
  size_t cutAfter;
  std::shared_ptr<Wire> wires[2];
  char buffers[2][4096];
};

}  // namespace

TEST_CASE("wherever the line breaks, each request is handled once and answered once") {
  constexpr int requests = 5;
  size_t wholeExchange = 1;
  for (size_t cutAfter = 1; cutAfter <= wholeExchange; ++cutAfter) {
    CAPTURE(cutAfter);
    TestNetwork network;
    std::map<int, int> handled;
    BottleServer server(
        network.loop.Context(), [&] { return network.Seconds(); },
        [&](ServerSession& session, const Frame& frame) {
          ++handled[frame.requestNo];
          session.Send(90, 0, "push");
          session.Send(frame.code, frame.requestNo, frame.payload);
        });
    Cutter cutter(network, server.Listen(0), 3, cutAfter);

    ZiviveVidazu client(
        network.loop, {.host = "127.0.0.1", .port = cutter.Port(), .encrypted = false}, 30);
    client.Start();
    std::map<int, int> answered;
    for (int i = 1; i <= requests; ++i) {
      client.SendRequest(91, i, std::string(i, 'x'));
      network.Wait(i == requests ? 10s : 0s);
      while (const auto frame = client.PollNextFrame()) ++answered[frame->requestNo];
    }

    const std::map<int, int> onceEach{{1, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}};
    CHECK(handled == onceEach);
    CHECK(answered.extract(0).mapped() == requests);  // the pushes
    CHECK(answered == onceEach);
    CHECK(client.GetState() == ZiviveVidazu::State::CONNECTED);
    wholeExchange = std::max(wholeExchange, cutter.bytesPassed);
  }
  CHECK(wholeExchange > 300);
}
