#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "protocol/TestStoreKey.h"
#include "server/AccountStore.h"
#include "server/BottleServer.h"
#include "server/Database.h"
#include "server/GameContent.h"
#include "server/SentMessages.h"
#include "server/ServerCertificate.h"
#include "server/Subject.h"

// The game's server, small enough for one machine. It is right about everything that a player owns.
//
// Every request gets exactly one answer, whatever happens, and an answer leaves only when what it
// says has been stored. What is answered stands in subjects/.
class GameServer {
 public:
  struct Options {
    std::filesystem::path contentFolder;
    std::filesystem::path dataFolder;                  // accounts and keys; made when missing
    std::function<double()> now;                       // seconds since 1970
    std::function<void(const std::string& line)> log;  // failures, and a line for each message
    bool logsMessages = true;
    // What games report without wanting an answer, as a line of JSON each: for statistics.
    std::function<void(const std::string& line)> events = [](const std::string&) {};
  };

  GameServer(asio::io_context& context, Options options);

  uint16_t Listen(uint16_t port);           // both take any free port for 0, and return the port
  uint16_t ListenEncrypted(uint16_t port);  // CertificatePin() tells clients whom to expect
  std::string CertificatePin() const { return certificate.Pin(); }
  const std::filesystem::path& DataFolder() const { return options.dataFolder; }

  void TimeHasPassed();  // to be called about once a second

  // Says something to a player, and nothing more: what it speaks of isn't booked. False when the
  // player isn't there.
  bool Push(int64_t playerId, const Message& message);

  void OnSurveyTaken(const std::string& playerId);  // see subjects/PartnerSurvey.h

  // Lets something happen to a player, who may be away.
  void LetHappen(int64_t playerId, const std::function<void(Turn& turn)>& act);

  std::map<int, const Answer*> answers;  // by the code of what they answer

 private:
  struct Player {
    int64_t id = 0;
    std::weak_ptr<ServerSession> session;  // the one that has logged in last
    std::string appVersion;
    std::string credential;

    std::vector<SentMessages::Answer> maybeLost;  // see Repeat()
    std::vector<size_t> mayComeNext;              // places in maybeLost, rising
    bool hasAskedForAll = false;
    bool hasToHear = false;    // something was said with Keep::TillHeard
    bool needsRecord = false;  // it has heard late what its last one held, and counts that twice
  };
  struct Request {
    const Frame& frame;
    const Message& message;
  };
  using Act = std::function<std::unique_ptr<Message>(Turn& turn)>;

  void PassTime();
  void PassTime(Player& player);
  void KeepSurveysTaken();

  void OnFrame(ServerSession& session, const Frame& frame);
  void Hear(ServerSession& session, const Request& request);
  void Login(ServerSession& session, const Request& request, const messages::LoginRequest& login);
  bool Repeat(Player& player, ServerSession& session, const Request& request);
  void AnswerTo(Player& player, ServerSession& session, const Request& request);
  std::unique_ptr<Message> Book(Player& player, Turn& turn, ServerSession& session,
      const Request& request, const Answer& answer);

  Turn TurnOf(const Player& player);
  void TakeTurn(Player& player, const Request* request, const Act& act);
  void Reply(ServerSession& session, const Request& request, const Message& answer) const;
  void Say(ServerSession& session, int requestNo, const Message& message) const;

  void ReloadContent();
  void LogMessage(const ServerSession& session, char direction, const Message& message) const;
  void LogEvent(const Player& player, const Message& notification) const;

  asio::io_context& context;
  const Options options;
  GameContent content;
  Database database;
  AccountStore accounts;
  SentMessages sent;
  const TestStoreKey testStore;
  const ServerCertificate certificate;
  asio::ssl::context tls{asio::ssl::context::tls_server};
  std::map<int64_t, Player> players;      // who is there
  std::string trouble;                    // why nothing can be stored at the moment
  std::vector<std::string> surveysTaken;  // and not stored yet, by the partner's names for players
  // Whose turn it still is in this second.
  const std::shared_ptr<std::vector<int64_t>> waitingForTime =
      std::make_shared<std::vector<int64_t>>();
  BottleServer line;
};
