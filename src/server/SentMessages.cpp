#include "server/SentMessages.h"

#include "server/Database.h"

namespace {

// Whoever gets an answer has got it by then. If this is too short, a slow line has things booked
// twice; if it is too long, the second of two equal requests isn't booked.
constexpr double longestWaySeconds = 5;

constexpr int running = static_cast<int>(Keep::Running);
constexpr int tillHeard = static_cast<int>(Keep::TillHeard);

}  // namespace

SentMessages::SentMessages(Database& database) : database(database) {
  database.Run(
      "CREATE TABLE IF NOT EXISTS sent"
      " (player INTEGER, number INTEGER, request BLOB, keep INTEGER, code INTEGER, payload BLOB,"
      " session BLOB, sequenceNo INTEGER, sentAt REAL, isLost INTEGER,"
      " PRIMARY KEY (player, number)) WITHOUT ROWID");
  database.Run("CREATE INDEX IF NOT EXISTS sentBySession ON sent (session)");
}

void SentMessages::AddAnswer(
    int64_t player, const std::string& request, const Message& answer, const Carrier& carrier) {
  Add(player, request, answer, Keep::Running, carrier);
}

void SentMessages::AddPush(int64_t player, const Message& push, Keep keep, const Carrier& carrier) {
  Add(player, "", push, keep, carrier);
}

void SentMessages::Add(int64_t player, const std::string& request, const Message& message,
    Keep keep, const Carrier& carrier) {
  const int64_t number =
      database.Run("SELECT ifnull(max(number), 0) + 1 FROM sent WHERE player = ?", player).Int(0);
  database.Run("INSERT INTO sent VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)", player, number, request,
      static_cast<int>(keep), CodeOf(message), message.SerializeAsString(), carrier.session,
      carrier.sequenceNo, carrier.sentAt, carrier.session.empty() ? 1 : 0);

  constexpr int longestMemory = 100;  // more than a game ever waits for at a time
  database.Run("DELETE FROM sent WHERE player = ? AND number <= ?", player, number - longestMemory);
}

void SentMessages::OnLostSession(const std::string& session, int lastSeqReceived) {
  database.Run("DELETE FROM sent WHERE session = ? AND sequenceNo <= ?", session, lastSeqReceived);
  database.Run("UPDATE sent SET isLost = 1 WHERE session = ?", session);
}

double SentMessages::ArrivedBefore(int64_t player) {
  return database.Run("SELECT ifnull(max(sentAt), 0) FROM sent WHERE player = ?", player)
             .Number(0) -
         longestWaySeconds;
}

std::vector<SentMessages::Answer> SentMessages::AnswersMaybeLost(int64_t player) {
  std::vector<Answer> answers;
  for (auto row = database.Run(
           "SELECT number, request, code, payload, isLost FROM sent"
           " WHERE player = ? AND request != x'' AND (isLost OR sentAt >= ?) ORDER BY number",
           player, ArrivedBefore(player));
       row; row.Next()) {
    answers.push_back({.number = row.Int(0),
        .request = row.Bytes(1),
        .code = static_cast<int>(row.Int(2)),
        .payload = row.Bytes(3),
        .isLost = row.Int(4) != 0});
  }
  return answers;
}

void SentMessages::SentAgain(int64_t player, const Answer& answer, const Carrier& carrier) {
  database.Run(
      "UPDATE sent SET session = ?, sequenceNo = ?, sentAt = ?, isLost = 0"
      " WHERE player = ? AND number = ?",
      carrier.session, carrier.sequenceNo, carrier.sentAt, player, answer.number);
}

std::vector<Turn::Pushed> SentMessages::TakePushesMaybeLost(
    int64_t player, const std::string& session) {
  std::vector<Turn::Pushed> pushes;
  const double arrivedBefore = ArrivedBefore(player);
  for (auto row = database.Run(
           "SELECT code, payload, keep FROM sent"
           " WHERE player = ? AND request = x'' AND session != ? AND (isLost OR sentAt >= ?)"
           " ORDER BY number",
           player, session, arrivedBefore);
       row; row.Next()) {
    pushes.push_back(
        {ParseMessage(static_cast<int>(row.Int(0)), row.Bytes(1)), static_cast<Keep>(row.Int(2))});
  }
  database.Run(
      "DELETE FROM sent WHERE player = ? AND request = x'' AND session != ?", player, session);
  return pushes;
}

void SentMessages::ForgetAnswersBefore(int64_t player, const std::string& session) {
  database.Run(
      "DELETE FROM sent WHERE player = ? AND request != x'' AND session != ?", player, session);
}

void SentMessages::OnSignOfLife(const std::string& session, double now) {
  database.Run("UPDATE sent SET keep = ? WHERE session = ? AND keep = ? AND sentAt < ?", running,
      session, tillHeard, now - longestWaySeconds);
}

void SentMessages::OnGameEnds(int64_t player) {
  database.Run("UPDATE sent SET isLost = 1 WHERE player = ? AND keep = ? AND sentAt >= ?", player,
      tillHeard, ArrivedBefore(player));
  database.Run(
      "DELETE FROM sent WHERE player = ? AND NOT (keep = ? AND isLost)", player, tillHeard);
}
