/*
 * Tests the client's session against a ScriptedServer, which sends a fixed answer to each upgrade
 * and records when clients came, what they asked for and which frames followed. From these records
 * and the client's state the tests tell when it tries again, which frames it repeats and when it
 * gives up. The clock moves only through Wait, so the times are exact. The server's record of
 * frames starts afresh with each connection, so what is found there after a break was sent on the
 * new line.
 */
#include "net/transport/ZiviveVidazu.h"

#include "server/BottleServer.h"
#include "server/ServerCertificate.h"
#include "transport/TestNetwork.h"

using State = ZiviveVidazu::State;

namespace {

// The client keeps the session's name in small letters: the next upgrade asks for ab1.
constexpr char upgraded[] =
    "HTTP/1.1 101 Switching Protocols\r\n"
    "Connection: Upgrade\r\nUpgrade: BOTTLE\r\nBottle-Session: Ab1\r\n\r\n";

// The numbers of the frames in `bytes`.
std::string Sequence(const std::string& bytes) {
  std::string numbers;
  size_t read = 0;
  for (size_t at = 0; at < bytes.size(); at += read) {
    // Decode reports through `read` how long the frame was, and the loop moves on by that much, so
    // `bytes` must consist of whole frames. Two frames without payload are read at 0 and 12.
    const Frame frame = FrameCodec::Decode(bytes.data() + at, bytes.size() - at, read);
    numbers += std::to_string(frame.sequenceNo) + " ";
  }
  return numbers;
}

}  // namespace

TEST_CASE("while nothing answers, the client tries less and less often, then gives up") {
  TestNetwork network;
  ScriptedServer server(network, "");
  ZiviveVidazu client(network.loop, server.Address());
  client.Start();

  network.Wait(54s);
  CHECK(client.GetState() == State::CONNECTING);
  network.Wait(60s);
  CHECK(client.GetState() == State::ERROR);
  // The pauses grow by a second each time, from 1 to 10, which puts the last of the eleven
  // attempts at 55. The minute after it adds none.
  CHECK(server.connectedAt == std::vector<double>{0, 1, 3, 6, 10, 15, 21, 28, 36, 45, 55});
}

TEST_CASE("a machine on which nothing listens is given up as well") {
  TestNetwork network;
  // The server is a temporary and is gone after this line, which leaves an address where nobody
  // listens.
  const Endpoint address = ScriptedServer(network, "").Address();
  ZiviveVidazu client(network.loop, address);
  client.Start();

  network.Wait(54s);
  CHECK(client.GetState() == State::CONNECTING);
  CHECK(client.GetLastFailure().starts_with("unable to connect to any address"));
  // The pauses of 1 to 10 seconds add up to 55, and the attempt after the last of them ends it.
  network.Wait(1s);
  CHECK(client.GetState() == State::ERROR);
}

TEST_CASE("what is sent before there is a line leaves as soon as there is one") {
  const struct {
    int window;
    int sent;
    // Frames are numbered from 1 as they are sent, and only the newest `window` of them are kept:
    // with 9 sent and room for 3, those from 7 on arrive.
    std::string arrives;
  } cases[] = {{30, 3, "1 2 3 "}, {2, 3, "2 3 "}, {3, 9, "7 8 9 "}};

  for (const auto& expected : cases) {
    CAPTURE(expected.window);
    TestNetwork network;
    ScriptedServer server(network, upgraded);
    ZiviveVidazu client(network.loop, server.Address(), expected.window);
    client.Start();
    for (int i = 1; i <= expected.sent; ++i) client.SendRequest(91, i, "");

    network.Settle();
    CHECK(client.GetState() == State::CONNECTED);
    CHECK(Sequence(server.frames) == expected.arrives);
    CHECK(server.upgrades[0] ==
          "GET / HTTP/1.1\r\nhost: 127.0.0.1\r\nconnection: upgrade\r\nupgrade: bottle");
  }
}

TEST_CASE("after a broken line the session goes on, with the same frames") {
  TestNetwork network;
  ScriptedServer server(network, upgraded);
  ZiviveVidazu client(network.loop, server.Address(), 30);
  client.Start();
  client.SendNotification(91, "");
  network.Settle();
  // The 17 is the sequence number, which the client must name as the last one seen when it comes
  // back.
  server.wire->Send(FrameCodec::Encode({91, 17, 0, ""}));
  network.Settle();

  server.HangUp();
  network.Settle();
  CHECK(client.GetState() == State::CONNECTING);
  client.SendNotification(91, "");
  network.Wait(1s);
  CHECK(server.upgrades[1].ends_with("bottle-session: ab1\r\nbottle-last-seq-received: 17"));
  // Frame 1 had already arrived on the first line. It comes again because the client repeats what
  // it still keeps, and the server sorts out what it knows.
  CHECK(Sequence(server.frames) == "1 2 ");

  // A server that answers with another session has lost the old one, so the client can't go on and
  // ends at once.
  server.answer =
      "HTTP/1.1 101 Switching Protocols\r\nconnection: upgrade\r\n"
      "upgrade: bottle\r\nbottle-session: another\r\n\r\n";
  server.HangUp();
  network.Wait(1s);
  CHECK(client.GetState() == State::ERROR);
}

TEST_CASE("what the server answers to the upgrade decides how it goes on") {
  const struct {
    std::string answer;
    State state;        // at once
    double triesAgain;  // after so many seconds, 0 never
  } cases[] = {
      {"HTTP/1.1 400 Bad Request\r\n\r\n", State::ERROR, 0},
      {"HTTP/1.1 503 Service Unavailable\r\n\r\n", State::CONNECTING, 11},
      {"HTTP/1.1 101 Switching Protocols\r\nupgrade: bottle\r\n\r\n", State::CONNECTING, 11},
      {"HTTP/1.1 101 Switching Protocols\r\nno colon\r\n\r\n", State::CONNECTING, 1},
      {"220 mail.example.org\r\n\r\n", State::CONNECTING, 1},
      {upgraded, State::CONNECTED, 0},
  };

  for (const auto& expected : cases) {
    CAPTURE(expected.answer);
    TestNetwork network;
    ScriptedServer server(network, expected.answer);
    ZiviveVidazu client(network.loop, server.Address());
    client.Start();
    network.Settle();
    CHECK(client.GetState() == expected.state);

    network.Wait(11s);
    // Ensures that there is a second entry: it is this 0 if the client came only once, and
    // otherwise the time of its second attempt.
    server.connectedAt.push_back(0);  // never
    CHECK(server.connectedAt[1] == expected.triesAgain);
  }
}

TEST_CASE("frames that come in one piece with the upgrade are not lost") {
  TestNetwork network;
  // The server sends all of this at once, so the frames may already be in the buffer when the
  // client has read the upgrade.
  ScriptedServer server(network,
      upgraded + FrameCodec::Encode({3, 1, 0, "first"}) + FrameCodec::Encode({90, 2, 0, "second"}));
  ZiviveVidazu client(network.loop, server.Address());
  client.Start();
  network.Settle();

  CHECK(client.PollNextFrame()->payload == "first");
  CHECK(client.PollNextFrame()->payload == "second");
  CHECK(!client.PollNextFrame());
}

TEST_CASE("an answer that nobody asked for ends the client, but is still delivered") {
  TestNetwork network;
  ScriptedServer server(network, upgraded + FrameCodec::Encode({3, 1, 5, ""}));
  ZiviveVidazu client(network.loop, server.Address());
  client.Start();
  network.Settle();

  // Number 5 was never asked for. The state changes at once, but frames already received can still
  // be fetched.
  CHECK(client.GetState() == State::ERROR);
  CHECK(client.PollNextFrame()->requestNo == 5);
}

TEST_CASE("a request without answer is sent again, or ends the client once that can't help") {
  TestNetwork network;
  ScriptedServer server(network, upgraded);
  ZiviveVidazu client(network.loop, server.Address(), 2);
  client.Start();
  client.SendRequest(91, 1, "");
  network.Wait(29s);
  // Sent at 29 seconds, it moves the end of the 30 seconds' wait to 59. At 58 there is still one
  // upgrade; the line is then dropped, and the second upgrade comes by 60.
  client.SendNotification(91, "");  // the wait begins anew
  network.Wait(29s);
  CHECK(server.upgrades.size() == 1);

  network.Wait(2s);
  CHECK(server.upgrades.size() == 2);
  CHECK(Sequence(server.frames) == "1 2 ");

  // The window holds two frames, so this third one leaves 2 and 3. Request 1 can't be repeated any
  // more, and another 30 seconds without its answer end the client.
  client.SendNotification(91, "");  // pushes the request out of the window
  network.Wait(30s);
  CHECK(client.GetState() == State::ERROR);
}

TEST_CASE("bytes that can't be a frame cost the line, not the session") {
  TestNetwork network;
  ScriptedServer server(network, upgraded + std::string(12, '\0'));
  ZiviveVidazu client(network.loop, server.Address());
  client.Start();
  network.Settle();
  // Must change before the client returns, or the new line would bring the same bad bytes.
  server.answer = upgraded;
  network.Wait(1s);

  CHECK(client.GetState() == State::CONNECTED);
  CHECK(server.upgrades.size() == 2);
}

TEST_CASE("a payload that is too long is refused and leaves no trace") {
  TestNetwork network;
  ScriptedServer server(network, upgraded);
  ZiviveVidazu client(network.loop, server.Address());
  client.Start();
  CHECK_THROWS_WITH(client.SendRequest(1, 1, std::string(1 << 20, 'x')), "frame payload too long");
  client.SendNotification(91, "");
  network.Wait(100s);

  CHECK(client.GetState() == State::CONNECTED);
  // The refused request has used up no sequence number, and nobody waits for its answer: 100
  // seconds are far more than the 30 after which a missing one costs the line.
  CHECK(Sequence(server.frames) == "1 ");
}

TEST_CASE("the last words of a client still arrive") {
  TestNetwork network;
  ScriptedServer server(network, upgraded);
  ZiviveVidazu client(network.loop, server.Address());
  client.Start();
  network.Settle();

  client.SendRequest(92, 1, std::string(500'000, 'x'));
  // The client counts as ended at once, while the request is still on its way out.
  client.Dispose();
  CHECK(client.GetState() == State::ERROR);
  network.Settle();
  // The payload and the 12 bytes in front of it, so nothing was cut off.
  CHECK(server.frames.size() == 500'012);
}
