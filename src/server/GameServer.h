#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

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
    std::function<void(const std::string& line)> log;  // failures, and a line for each message
    bool logsMessages = true;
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
    std::vector<records::SentAnswer> maybeLost;  // see Repeat()
    std::vector<size_t> mayComeNext;             // places in maybeLost
    double loggedInAt = 0;
  };

  void OnFrame(ServerSession& session, const Frame& frame);
  std::unique_ptr<Message> AnswerTo(
      ServerSession& session, const Frame& frame, const Message& message);
  std::unique_ptr<Message> Login(
      ServerSession& session, int requestNo, const messages::LoginRequest& request);
  std::unique_ptr<Message> Repeat(Player& player, const Frame& frame);
  std::unique_ptr<Message> Play(Player& player, const Frame& frame, const Message& message);
  void Remember(const Player& player, records::Account& account, const Frame& frame,
      const Message& answer) const;
  void ReloadContent();
  void LogMessage(const ServerSession& session, char direction, const Message& message) const;

  const Options options;
  GameContent content;
  AccountStore accounts;
  const ServerCertificate certificate;
  asio::ssl::context tls{asio::ssl::context::tls_server};
  std::map<int, const Answer*> answers;  // by the code of what they answer
  std::map<int64_t, Player> players;     // who has logged in since the server started
  BottleServer line;
};
