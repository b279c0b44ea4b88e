#pragma once

#include <asio/ip/tcp.hpp>
#include <functional>
#include <map>
#include <memory>
#include <optional>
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
// lost sessions up again. Whatever the line does, each frame is handled once and in order.
class BottleServer {
 public:
  using OnFrame = std::function<void(ServerSession& session, const Frame& frame)>;
  using Now = std::function<double()>;  // in seconds

  BottleServer(asio::io_context& context, Now now, OnFrame onFrame);
  ~BottleServer();

  // Port 0 finds a free one. Returns the port.
  uint16_t Listen(uint16_t port);
  uint16_t ListenEncrypted(uint16_t port, asio::ssl::context& tls);

  // The last frame that a client had of a session which it tried in vain to take up again. Nothing
  // when no client came back for it.
  std::optional<int> LastFrameSeenOf(const std::string& lostSession) const;

 private:
  struct Client;  // one connection; its session goes on after it

  uint16_t Accept(uint16_t port, asio::ssl::context* tls);
  void AcceptNext(std::shared_ptr<asio::ip::tcp::acceptor> acceptor, asio::ssl::context* tls);
  void ReadUpgrade(std::shared_ptr<Client> client);
  void Upgrade(std::shared_ptr<Client> client, const std::string& text);
  std::shared_ptr<ServerSession> FindSession(const HttpRequest& request);
  void ReadFrames(std::shared_ptr<Client> client);
  void TakeFrames(std::shared_ptr<Client> client);
  void Drop(std::shared_ptr<Client> client);

  asio::io_context& context;
  const Now now;
  const OnFrame onFrame;
  std::vector<std::shared_ptr<asio::ip::tcp::acceptor>> acceptors;
  std::set<std::shared_ptr<Client>> clients;
  std::map<std::string, std::shared_ptr<ServerSession>> sessions;
  std::map<std::string, int> lastSeqOfLostSessions;
};
