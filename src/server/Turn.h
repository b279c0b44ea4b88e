#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "protocol/Messages.h"
#include "server/Records.pb.h"

class AccountStore;
class GameContent;
class TestStoreKey;

// How long the server remembers to say something that the line may have lost.
enum class Keep {
  Not,       // every login tells it anyway
  Running,   // as long as the game runs: at its next start it is told anew
  TillHeard  // until it has arrived, also if that takes until a later start
};

// Something happens to a player: a request, a notification, a moment. It can read and change what
// the player owns, what all players share, and say something. All of it is stored before anybody
// hears of it, or nothing is.
class Turn {
 public:
  Turn(AccountStore& store, const GameContent& content, int64_t playerId, double now);

  const GameContent& content;
  const double now;         // seconds since 1970
  records::Account player;  // the place for changes

  const TestStoreKey* testStore = nullptr;  // none where real money is paid
  std::string appVersion;                   // of the player's game
  std::string credential;                   // what it has logged in with

  // Leaves after the answer, in the order of the calls.
  void Push(const Message& message, Keep keep = Keep::Running);

  // What players share, by any name: "league 7". New when nobody has used it yet.
  template <class Record>
  Record& Shared(const std::string& name) {
    std::unique_ptr<Message>& record = shared[name].record;
    if (!record) Load(name, record = std::make_unique<Record>());
    return static_cast<Record&>(*record);
  }

  records::Account Other(int64_t playerId) const;  // to be looked at
  std::string NewCredential(int64_t playerId);     // with which one more device can log in

  void Store();  // what has changed

  struct Pushed {
    std::unique_ptr<Message> message;
    Keep keep;
  };
  std::vector<Pushed> pushed;

 private:
  struct SharedRecord {
    std::unique_ptr<Message> record;
    std::string stored;  // as it was
  };

  void Load(const std::string& name, std::unique_ptr<Message>& record);

  AccountStore& store;
  std::string stored;  // the account as it was
  std::map<std::string, SharedRecord> shared;
};
