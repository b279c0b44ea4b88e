/*
 * Runs a server and raw clients on one event loop and checks what goes over the line, byte by
 * byte. A client asks for an upgrade, gets a session id, sends frames and may come back later with
 * that id and the number of the last frame it received. Time comes from the test network, so
 * minutes pass by a call to Wait, and the server drops what is overdue when TimeHasPassed is
 * called.
 */
#include "server/BottleServer.h"

#include "transport/TestNetwork.h"

namespace {

// A client that says exactly what it is told to.
struct RawClient {
  RawClient(TestNetwork& network, uint16_t port, const std::string& text) : network(network) {
    asio::ip::tcp::socket socket(network.loop.Context());
    socket.connect({asio::ip::address_v4::loopback(), port});
    wire = std::make_shared<Wire>(std::move(socket));
    // Reading starts before anything is said, so that the answer is already in heard when the
    // constructor returns.
    Read();
    Say(text);
  }
  ~RawClient() { wire->Close(); }

  void Say(const std::string& bytes) {
    wire->Send(bytes);
    network.Settle();
  }
  void Read() {
    // Each piece that arrives asks for the next one, until the line ends with a count of 0 or
    // reads is switched off. The callback keeps a bare this, so a client must stay in place while
    // a read is pending.
    wire->Read(buffer, [this](size_t count) {
      heard.append(buffer, count);
      hungUp = count == 0;
      if (!hungUp && reads) Read();
    });
  }

  TestNetwork& network;
  std::shared_ptr<Wire> wire;
  char buffer[1000];
  std::string heard;
  bool reads = true;
  bool hungUp = false;  // the server has
};

std::string Upgrade(const std::string& session = "", int lastSeqReceived = 0) {
  const std::string text =
      "GET / HTTP/1.1\r\nhost: x\r\nconnection: upgrade\r\nupgrade: bottle\r\n";
  // Without a session the request asks for a new one, and lastSeqReceived is ignored.
  if (session.empty()) return text + "\r\n";
  return text + "bottle-session: " + session +
         "\r\nbottle-last-seq-received: " + std::to_string(lastSeqReceived) + "\r\n\r\n";
}

constexpr char refused[] = "HTTP/1.1 400 Bad Request\r\n\r\n";

}  // namespace

TEST_CASE("a lost session is taken up again while the server remembers enough of it") {
  TestNetwork network;
  std::string handled;
  BottleServer server(
      network.loop.Context(), [&] { return network.Seconds(); },
      [&](ServerSession& session, const Frame& frame) {
        handled += std::to_string(frame.sequenceNo) + " ";
        // The code of a frame says how many empty frames the server sends back, so a test can
        // choose how far the server's numbers advance.
        for (int i = 0; i < frame.code; ++i) session.Send(1, 0, "");
      });
  const uint16_t port = server.Listen(0);

  RawClient first(network, port, Upgrade());
  const std::string upgraded =
      "HTTP/1.1 101 Switching Protocols\r\nconnection: upgrade\r\nupgrade: bottle\r\n"
      "bottle-session: ";
  REQUIRE(first.heard.starts_with(upgraded));
  const std::string session = first.heard.substr(upgraded.size(), 32);
  CHECK(first.heard == upgraded + session + "\r\n\r\n");

  first.heard.clear();
  first.Say(FrameCodec::Encode({3, 1, 0, ""}));
  CHECK(first.heard.size() == 3 * FrameCodec::FIXED_LENGTH);
  first.wire->Close();

  // Nothing is sent before the client has spoken, and then only what it has missed.
  RawClient second(network, port, Upgrade(session, 1));
  CHECK(second.heard == upgraded + session + "\r\n\r\n");
  second.heard.clear();
  // Frame 1 was handled on the first line, so its repetition is not handled again, but it does
  // bring the missed frames 2 and 3. Frame 5 is new and is accepted although 2 to 4 never came.
  second.Say(FrameCodec::Encode({3, 1, 0, ""}) + FrameCodec::Encode({0, 5, 0, ""}));
  CHECK(second.heard == FrameCodec::Encode({1, 2, 0, ""}) + FrameCodec::Encode({1, 3, 0, ""}));
  CHECK(handled == "1 5 ");

  CHECK(RawClient(network, port, Upgrade(session, 4)).heard == refused);  // never sent so many
  // The 500 new frames bring the server's last number to 503 and push out the older ones, so going
  // on after frame 3 is no longer possible.
  second.Say(FrameCodec::Encode({500, 6, 0, ""}));
  CHECK(RawClient(network, port, Upgrade(session, 3)).heard == refused);  // forgotten
  CHECK(RawClient(network, port, Upgrade("0123456789abcdef")).heard == refused);
  CHECK(RawClient(network, port, "GET /favicon.ico HTTP/1.1\r\n\r\n").heard == refused);

  second.wire->Close();
  network.Wait(15min);
  CHECK(RawClient(network, port, Upgrade(session, 503)).heard.starts_with(upgraded));
  network.Wait(16min);
  server.TimeHasPassed();
  CHECK(RawClient(network, port, Upgrade(session, 503)).heard == refused);
}

TEST_CASE("a session ends with its line once its game has said goodbye") {
  TestNetwork network;
  std::string id;
  BottleServer server(
      network.loop.Context(), [&] { return network.Seconds(); },
      [&](ServerSession& session, const Frame&) {
        session.saidGoodbye = true;
        id = session.id;
      });
  const uint16_t port = server.Listen(0);
  RawClient game(network, port, Upgrade());
  game.Say(FrameCodec::Encode({1, 1, 0, ""}));
  server.TimeHasPassed();
  // Saying goodbye is not enough while the line is open, so the id still works. This client takes
  // the session over and closes its line at the end of the statement.
  CHECK(RawClient(network, port, Upgrade(id)).heard != refused);
  // The server has to notice the closed line first, or the next call would find the session still
  // in use.
  network.Settle();
  server.TimeHasPassed();
  CHECK(RawClient(network, port, Upgrade(id)).heard == refused);
}

TEST_CASE("who connects and says nothing is let go after a while") {
  TestNetwork network;
  BottleServer server(
      network.loop.Context(), [&] { return network.Seconds(); },
      [](ServerSession&, const Frame&) {});
  const uint16_t port = server.Listen(0);
  RawClient silent(network, port, "");
  // The header never gets its empty line, so the upgrade stays unfinished and counts as silence.
  RawClient slow(network, port, "GET / HTTP/1.1\r\n");
  RawClient playing(network, port, Upgrade());
  network.Wait(11s);
  server.TimeHasPassed();
  network.Settle();
  CHECK(silent.hungUp);
  CHECK(slow.hungUp);
  CHECK(!playing.hungUp);
}

TEST_CASE("who reads no answers gets no more, and nobody else waits for it") {
  TestNetwork network;
  int handled = 0;
  BottleServer server(
      network.loop.Context(), [&] { return network.Seconds(); },
      [&](ServerSession& session, const Frame& frame) {
        ++handled;
        session.Send(frame.code, frame.requestNo, std::string(100'000, 'x'));
      });
  const uint16_t port = server.Listen(0);
  RawClient deaf(network, port, Upgrade());
  // A read that is already pending still takes one piece of up to 1000 bytes, and after that
  // nothing is read.
  deaf.reads = false;
  std::string questions;
  for (int i = 1; i <= 5000; ++i) questions += FrameCodec::Encode({7, i, i, ""});
  deaf.Say(questions);
  // All answers together would be 500 MB. The server must stop handling questions once answers
  // pile up, rather than keep them in memory.
  CHECK(handled < 500);

  RawClient other(network, port, Upgrade());
  other.heard.clear();
  other.Say(FrameCodec::Encode({7, 1, 1, ""}));
  CHECK(other.heard.size() > 100'000);

  const int before = handled;
  network.Wait(61s);
  server.TimeHasPassed();
  deaf.reads = true;
  // The end of the line shows only after the answers already under way have been read, so reading
  // has to start again.
  deaf.Read();
  network.Until([&] { return deaf.hungUp; });
  // The questions still waiting must not be handled when reading makes room again.
  CHECK(handled == before);
}
