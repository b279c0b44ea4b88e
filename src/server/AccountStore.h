#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "server/Records.pb.h"

struct sqlite3;
struct sqlite3_stmt;

// All accounts, in one file. What has been saved survives a killed server.
class AccountStore {
 public:
  explicit AccountStore(const std::string& file);  // made when missing

  // By what the player logs in with; only a digest of that is stored.
  std::optional<records::Account> Find(const std::string& credential);
  records::Account Create(const std::string& credential, records::Account account);

  void Save(const records::Account& account);

 private:
  struct Close {
    void operator()(sqlite3* database) const;
    void operator()(sqlite3_stmt* statement) const;
  };
  using Statement = std::unique_ptr<sqlite3_stmt, Close>;

  Statement Prepare(const char* sql);
  bool Step(sqlite3_stmt* statement);  // whether there is a row

  std::unique_ptr<sqlite3, Close> database;
};
