#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/Messages.h"
#include "server/Turn.h"

class Database;

// What players were told and may not have heard, because the line or the server failed. A game asks
// again for the answers that it misses, and nothing may be booked twice, so it gets the old ones.
//
// Before a game logs in anew, it asks for its old session and tells the last frame that it had:
// what came later is lost for sure. A game that found no server to tell leaves it to time: the line
// still carried the request before the last answer, so what was sent well before that has arrived.
class SentMessages {
 public:
  explicit SentMessages(Database& database);

  // The frame that carried a message last.
  struct Carrier {
    std::string session;  // "": the player is away
    int sequenceNo;
    double sentAt;  // seconds since 1970
  };
  void AddAnswer(
      int64_t player, const std::string& request, const Message& answer, const Carrier& carrier);
  void AddPush(int64_t player, const Message& push, Keep keep, const Carrier& carrier);

  // What is known about a session that has ended.
  void OnLostSession(const std::string& session, int lastSeqReceived);

  struct Answer {
    int64_t number;       // the player's own count
    std::string request;  // as it was given to AddAnswer
    int code;
    std::string payload;
    bool isLost;  // for sure
  };
  std::vector<Answer> AnswersMaybeLost(int64_t player);  // in the order of their requests
  void SentAgain(int64_t player, const Answer& answer, const Carrier& carrier);

  // Those that `session` hasn't carried. Takes them out: sent again, they are added anew.
  std::vector<Turn::Pushed> TakePushesMaybeLost(int64_t player, const std::string& session);

  void ForgetAnswersBefore(int64_t player, const std::string& session);  // the game has them all
  void OnSignOfLife(const std::string& session, double now);  // it has what was said well before
  void OnGameEnds(int64_t player);  // only what waits for another start stays

 private:
  void Add(int64_t player, const std::string& request, const Message& message, Keep keep,
      const Carrier& carrier);
  double ArrivedBefore(int64_t player);

  Database& database;
};
