#pragma once

#include <asio/ip/tcp.hpp>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "protocol/FrameCodec.h"
#include "server/ServerSession.h"

class HttpRequest;

namespace asio::ssl {
class context;
}

// The server's end of the line: accepts clients on this machine, upgrades them to frames and takes
// lost sessions up again. Whatever the line does, each frame is handled once and in order. A client
// that asks for much, reads nothing or never says a word takes nothing from the others.
class BottleServer {
 public:
  // Whoever gets a frame, or hears of a lost session, may throw this: "it can't be done now". The
  // same comes again in a moment, and the client waits.
  struct NotNow {};

  using OnFrame = std::function<void(ServerSession& session, const Frame& frame)>;
  using Now = std::function<double()>;  // in seconds

  BottleServer(asio::io_context& context, Now now, OnFrame onFrame);
  ~BottleServer();

  // Port 0 finds a free one. Returns the port.
  uint16_t Listen(uint16_t port);
  uint16_t ListenEncrypted(uint16_t port, asio::ssl::context& tls);

  void TimeHasPassed();  // to be called every few seconds: lets go of who is silent or long gone

  // A client asks for a session that can't be taken up again, and tells the last frame that it had.
  // It hears the refusal after this call: nobody else will tell.
  std::function<void(const std::string& session, int lastSeqReceived)> onLostSession;

 private:
  struct Client;  // one connection; its session goes on after it
  using Step = void (BottleServer::*)(std::shared_ptr<Client> client);

  uint16_t Accept(uint16_t port, asio::ssl::context* tls);
  void AcceptNext(std::shared_ptr<asio::ip::tcp::acceptor> acceptor, asio::ssl::context* tls);
  void ReadUpgrade(std::shared_ptr<Client> client);
  void Upgrade(std::shared_ptr<Client> client);
  std::shared_ptr<ServerSession> FindSession(const HttpRequest& request);
  void ReadFrames(std::shared_ptr<Client> client);
  void TakeFrames(std::shared_ptr<Client> client);
  void HandleFrame(Client& client);
  void InAMoment(std::shared_ptr<Client> client, Step step);
  void Drop(std::shared_ptr<Client> client);

  asio::io_context& context;
  const Now now;
  const OnFrame onFrame;
  std::vector<std::shared_ptr<asio::ip::tcp::acceptor>> acceptors;
  std::set<std::shared_ptr<Client>> clients;
  std::map<std::string, std::shared_ptr<ServerSession>> sessions;
};
