/*
 * Sends five requests through a Cutter that breaks the line three times, and repeats this with the
 * break one byte later each time. The server counts what it handles and the client what arrives,
 * so a lost or doubled frame shows in either map.
 */
#include <map>

#include "server/BottleServer.h"
#include "transport/Cutter.h"
#include "transport/TestNetwork.h"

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
    Cutter cutter(network.loop, server.Listen(0));
    cutter.CutLines(3, cutAfter);

    ZiviveVidazu client(
        network.loop, {.host = "127.0.0.1", .port = cutter.Port(), .encrypted = false}, 30);
    client.Start();
    std::map<int, int> answered;
    for (int i = 1; i <= requests; ++i) {
      client.SendRequest(91, i, std::string(i, 'x'));
      // The last wait gives the client time to connect again after the cuts.
      network.Wait(i == requests ? 10s : 0s);
      while (const auto frame = client.PollNextFrame()) ++answered[frame->requestNo];
    }

    const std::map<int, int> onceEach{{1, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}};
    CHECK(handled == onceEach);
    // Takes the pushes, which have number 0, out of the map, so that the next line compares
    // answers alone.
    CHECK(answered.extract(0).mapped() == requests);  // the pushes
    CHECK(answered == onceEach);
    CHECK(client.GetState() == ZiviveVidazu::State::CONNECTED);
    // Bytes on the last line set how far the loop must go.
    wholeExchange = std::max(wholeExchange, cutter.bytesPassed);
  }
  CHECK(wholeExchange > 300);
}
