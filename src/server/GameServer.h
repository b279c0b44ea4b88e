#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "server/AccountStore.h"
#include "server/Answers.h"
#include "server/BottleServer.h"
#include "server/GameContent.h"
#include "server/ServerCertificate.h"

// The game's server, small enough for one machine. It is right about everything that a player owns.
//
// Every request gets exactly one answer, whatever happens, and an answer leaves only when what it
// says has been stored.
class GameServer {
 public:
  struct Options {
    std::filesystem::path contentFolder;
    std::filesystem::path dataFolder;                  // accounts and keys; made when missing
    std::function<double()> now;                       // seconds since 1970
    std::function<void(const std::string& line)> log;  // a line for each message
  };

  GameServer(asio::io_context& context, Options options);

  uint16_t Listen(uint16_t port);           // both take any free port for 0, and return the port
  uint16_t ListenEncrypted(uint16_t port);  // CertificatePin() tells clients whom to expect
  std::string CertificatePin() const { return certificate.Pin(); }

  // Says something to a player of its own accord. False when the player hasn't logged in yet.
  bool Push(int64_t playerId, const Message& message);

 private:
  struct Player {
    std::shared_ptr<ServerSession> session;  // the one that has logged in last
    std::string appVersion;
    records::Account account;
    std::deque<records::SentAnswer> maybeLost;  // see Repeat()
    bool isRepeating = false;                   // the first of them has come again
  };

  void OnFrame(ServerSession& session, const Frame& frame);
  std::unique_ptr<Message> AnswerTo(
      ServerSession& session, const Frame& frame, const Message& message);
  std::unique_ptr<Message> Login(
      ServerSession& session, int requestNo, const messages::LoginRequest& request);
  std::unique_ptr<Message> Repeat(Player& player, const Frame& frame);
  std::unique_ptr<Message> Play(Player& player, const Frame& frame, const Message& message);
  void ReloadContent();
  void Log(const ServerSession& session, const std::string& what);

  const Options options;
  GameContent content;
  AccountStore accounts;
  const ServerCertificate certificate;
  asio::ssl::context tls{asio::ssl::context::tls_server};
  std::map<int, const Answer*> answers;  // by the code of what they answer
  std::map<int64_t, Player> players;     // who has logged in since the server started
  BottleServer line;
};
