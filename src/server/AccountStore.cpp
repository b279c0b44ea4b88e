/*
 * Keeps one serialized record per player in an SQL table and finds the player by the digest of a
 * credential. The credential given to Create stands in the player's own row, those added later
 * stand in a second table that points back to it, and Find looks through both. Save writes over a
 * row that must exist already, so Create comes first. A third table holds records by name, without
 * a player.
 */
#include "server/AccountStore.h"

#include <stdexcept>

#include "protocol/FrameCodec.h"
#include "server/Database.h"
#include "server/RandomKey.h"

// Half a message: all that a game is told of its account fits into one. And everybody waits while
// an account is read.
static constexpr size_t largestAccount = FrameCodec::MAX_LENGTH / 2;

AccountStore::AccountStore(Database& database) : database(database) {
  database.Run(
      "CREATE TABLE IF NOT EXISTS accounts"
      " (id INTEGER PRIMARY KEY AUTOINCREMENT, credential BLOB UNIQUE, record BLOB)");
  database.Run(
      "CREATE TABLE IF NOT EXISTS furtherCredentials (credential BLOB PRIMARY KEY, player "
      "INTEGER)");
  database.Run("CREATE TABLE IF NOT EXISTS shared (name BLOB PRIMARY KEY, record BLOB)");
}

std::optional<int64_t> AccountStore::Find(const std::string& credential) {
  const std::string digest = Digest(credential);
  // The digest is bound twice, once for each half of the UNION.
  const auto found = database.Run(
      "SELECT id FROM accounts WHERE credential = ?"
      " UNION SELECT player FROM furtherCredentials WHERE credential = ?",
      digest, digest);
  if (!found) return std::nullopt;
  return found.Int(0);
}

int64_t AccountStore::Create(const std::string& credential, const records::Account& account) {
  return database
      .Run("INSERT INTO accounts (credential, record) VALUES (?, ?) RETURNING id",
          Digest(credential), account.SerializeAsString())
      .Int(0);
}

void AccountStore::AddCredential(int64_t player, const std::string& credential) {
  // A digest that is in this table already breaks its primary key, and Run throws.
  database.Run("INSERT INTO furtherCredentials VALUES (?, ?)", Digest(credential), player);
}

records::Account AccountStore::Read(int64_t player) {
  const auto found = database.Run("SELECT record FROM accounts WHERE id = ?", player);
  if (!found) throw std::runtime_error("There is no player " + std::to_string(player));

  records::Account account;
  if (!account.ParseFromString(found.Bytes(0)))
    throw std::runtime_error("The account of player " + std::to_string(player) + " is damaged");

  // The id comes from the row: when Create serialized the account, the database had not given it a
  // number yet. Save needs it to find the row again.
  account.mutable_player()->set_id(player);
  return account;
}

void AccountStore::Save(const records::Account& account) {
  const std::string bytes = account.SerializeAsString();
  if (bytes.size() > largestAccount) throw std::runtime_error("An account can't hold that much");
  // An id without a row changes nothing, and no error tells of it.
  database.Run("UPDATE accounts SET record = ? WHERE id = ?", bytes, account.player().id());
}

std::string AccountStore::ReadShared(const std::string& name) {
  const auto found = database.Run("SELECT record FROM shared WHERE name = ?", name);
  return found ? found.Bytes(0) : "";
}

void AccountStore::SaveShared(const std::string& name, const std::string& record) {
  database.Run("INSERT OR REPLACE INTO shared VALUES (?, ?)", name, record);
}
