// How many small frames a second go through one encrypted line on this machine, there and back.

#include <asio.hpp>
#include <chrono>
#include <cstdio>
#include <thread>

#include "net/transport/ZiviveVidazu.h"
#include "server/BottleServer.h"
#include "server/ServerCertificate.h"

// A server that echoes each frame runs on a second thread, while this one plays the client: it
// tops up the requests under way, polls the answers and counts them until a million are back.
int main() {
  asio::io_context context;
  asio::ssl::context tls(asio::ssl::context::tls_server);
  const ServerCertificate certificate = ServerCertificate::Make();
  certificate.Use(tls);
  BottleServer server(
      context, [] { return 0.0; },
      [](ServerSession& session, const Frame& frame) {
        session.Send(frame.code, frame.requestNo, frame.payload);
      });
  // Port 0 lets the system pick a free one, which the client below is then given.
  const uint16_t port = server.ListenEncrypted(0, tls);
  std::thread serverThread([&] { context.run(); });

  NetworkLoop loop;
  ZiviveVidazu client(
      loop, {.host = "127.0.0.1", .port = port, .certificatePins = {certificate.Pin()}}, 30);
  client.Start();
  while (client.GetState() != ZiviveVidazu::State::CONNECTED) std::this_thread::yield();

  constexpr int frames = 1'000'000;
  constexpr int mostUnderWay = 10'000;
  const auto start = std::chrono::steady_clock::now();
  int answered = 0;
  for (int sent = 0; answered < frames;) {
    // Pauses at 10,000 unanswered frames, so that what waits in between stays bounded; 300 answers
    // polled make room for 300 more.
    for (; sent < frames && sent - answered < mostUnderWay; ++sent)
      client.SendRequest(91, sent + 1, "twenty bytes of data");
    while (client.PollNextFrame()) ++answered;
  }
  const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
  std::printf("%.0f frames a second, there and back\n", frames / seconds.count());

  client.Dispose();
  // Lets run() return on the server's thread; without it join() could wait forever.
  context.stop();
  serverThread.join();
}
