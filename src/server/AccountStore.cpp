#include "server/AccountStore.h"

#include <openssl/evp.h>
#include <sqlite3.h>

#include <stdexcept>

namespace {

std::string Digest(const std::string& credential) {
  unsigned char digest[32];
  EVP_Digest(credential.data(), credential.size(), digest, nullptr, EVP_sha256(), nullptr);
  return std::string(digest, digest + sizeof digest);
}

void Bind(sqlite3_stmt* statement, int place, const std::string& bytes) {
  sqlite3_bind_blob64(statement, place, bytes.data(), bytes.size(), SQLITE_TRANSIENT);
}

}  // namespace

AccountStore::AccountStore(const std::string& file) {
  sqlite3* opened = nullptr;
  const int result = sqlite3_open(file.c_str(), &opened);
  database.reset(opened);
  if (result != SQLITE_OK) throw std::runtime_error("The accounts can't be opened in " + file);

  // NORMAL outlives a killed process; only a power cut may cost the last moments.
  for (const char* sql : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL",
           "CREATE TABLE IF NOT EXISTS accounts"
           " (id INTEGER PRIMARY KEY AUTOINCREMENT, credential BLOB UNIQUE, record BLOB)"}) {
    const Statement statement = Prepare(sql);
    Step(statement.get());
  }
}

std::optional<records::Account> AccountStore::Find(const std::string& credential) {
  const Statement find = Prepare("SELECT id, record FROM accounts WHERE credential = ?");
  Bind(find.get(), 1, Digest(credential));
  if (!Step(find.get())) return std::nullopt;

  records::Account account;
  const int64_t id = sqlite3_column_int64(find.get(), 0);
  const void* record = sqlite3_column_blob(find.get(), 1);
  if (!account.ParseFromArray(record, sqlite3_column_bytes(find.get(), 1)))
    throw std::runtime_error("The account of player " + std::to_string(id) + " is damaged");

  account.mutable_player()->set_id(id);
  return account;
}

records::Account AccountStore::Create(const std::string& credential, records::Account account) {
  const Statement create = Prepare("INSERT INTO accounts (credential, record) VALUES (?, ?)");
  Bind(create.get(), 1, Digest(credential));
  Bind(create.get(), 2, account.SerializeAsString());
  Step(create.get());

  account.mutable_player()->set_id(sqlite3_last_insert_rowid(database.get()));
  return account;
}

void AccountStore::Save(const records::Account& account) {
  const Statement save = Prepare("UPDATE accounts SET record = ? WHERE id = ?");
  Bind(save.get(), 1, account.SerializeAsString());
  sqlite3_bind_int64(save.get(), 2, account.player().id());
  Step(save.get());
}

AccountStore::Statement AccountStore::Prepare(const char* sql) {
  sqlite3_stmt* statement = nullptr;
  if (sqlite3_prepare_v2(database.get(), sql, -1, &statement, nullptr) != SQLITE_OK)
    throw std::runtime_error(std::string("The accounts: ") + sqlite3_errmsg(database.get()));
  return Statement(statement);
}

bool AccountStore::Step(sqlite3_stmt* statement) {
  const int result = sqlite3_step(statement);
  if (result != SQLITE_ROW && result != SQLITE_DONE)
    throw std::runtime_error(std::string("The accounts: ") + sqlite3_errmsg(database.get()));
  return result == SQLITE_ROW;
}

void AccountStore::Close::operator()(sqlite3* database) const { sqlite3_close(database); }
void AccountStore::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
