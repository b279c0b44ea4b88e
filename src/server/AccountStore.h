#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "server/Records.pb.h"

class Database;

// What players own, and what they share.
class AccountStore {
 public:
  explicit AccountStore(Database& database);

  // Whom a credential belongs to. Only a digest of it is stored.
  std::optional<int64_t> Find(const std::string& credential);
  int64_t Create(const std::string& credential, const records::Account& account);
  void AddCredential(int64_t player, const std::string& credential);  // for one more device

  records::Account Read(int64_t player);
  void Save(const records::Account& account);  // throws when it has grown beyond all measure

  std::string ReadShared(const std::string& name);  // "" when there is none
  void SaveShared(const std::string& name, const std::string& record);

 private:
  Database& database;
};
