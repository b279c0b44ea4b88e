/*
 * Wraps one SQLite connection. Run takes a prepared statement from the cache, binds the values and
 * returns Rows that have made the first step already, so an INSERT or UPDATE is done when Run
 * returns. Rows only borrow the statement and reset it at their end; until then the same literal
 * must not be run again. Errors of preparing and stepping go through Fail, which tells what may
 * work later from what won't.
 */
#include "server/Database.h"

#include <sqlite3.h>

#include <utility>

Database::Database(const std::string& file) {
  sqlite3* opened = nullptr;
  const int result = sqlite3_open(file.c_str(), &opened);
  // SQLite usually hands out a handle even when opening fails, and that must be closed, too. So it
  // gets its owner before the result is looked at.
  database.reset(opened);
  if (result != SQLITE_OK) throw std::runtime_error(file + " can't be opened");

  // NORMAL outlives a killed process; only a power cut may cost the last moments. To wait for
  // another program would make everybody wait, so that is for the start alone.
  sqlite3_busy_timeout(database.get(), 5000);
  Run("PRAGMA journal_mode = WAL");
  Run("PRAGMA synchronous = NORMAL");
}

sqlite3_stmt* Database::Prepare(const char* sql) {
  // The key is the address and not the text. A literal keeps its address, while a buffer's could
  // come back with another text.
  auto& known = statements[sql];
  if (!known) {
    sqlite3_stmt* statement = nullptr;
    const int result = sqlite3_prepare_v2(database.get(), sql, -1, &statement, nullptr);
    if (result != SQLITE_OK) Fail(result);
    known.reset(statement);
  }
  return known.get();
}

void Database::Bind(sqlite3_stmt* statement, int place, int64_t value) {
  sqlite3_bind_int64(statement, place, value);
}

void Database::Bind(sqlite3_stmt* statement, int place, double value) {
  sqlite3_bind_double(statement, place, value);
}

void Database::Bind(sqlite3_stmt* statement, int place, const std::string& bytes) {
  // TRANSIENT makes SQLite copy the bytes: the string may be a temporary that is gone while Rows
  // still hold the statement.
  sqlite3_bind_blob64(statement, place, bytes.data(), bytes.size(), SQLITE_TRANSIENT);
}

void Database::Fail(int result) const {
  const std::string reason = std::string("The accounts: ") + sqlite3_errmsg(database.get());
  // Extended codes have the plain one in their low byte: 517, a kind of BUSY, becomes 5.
  switch (result & 0xFF) {
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
    case SQLITE_FULL:
    case SQLITE_IOERR: throw NotNow(reason);
    default: throw std::runtime_error(reason);
  }
}

Database::Rows::Rows(Database& database, sqlite3_stmt* statement)
    : database(database), statement(statement) {
  Next();
}

Database::Rows::Rows(Rows&& other) noexcept
    : database(other.database),
      statement(std::exchange(other.statement, nullptr)),
      hasRow(other.hasRow) {}

Database::Rows::~Rows() {
  if (statement) sqlite3_reset(statement);
}

void Database::Rows::Next() {
  const int result = sqlite3_step(statement);
  hasRow = result == SQLITE_ROW;
  if (hasRow || result == SQLITE_DONE) return;

  // When the constructor throws, no destructor runs, so the reset happens here. The null keeps the
  // destructor from repeating it after a later Next() has failed.
  sqlite3_reset(std::exchange(statement, nullptr));
  database.Fail(result);
}

int64_t Database::Rows::Int(int column) const { return sqlite3_column_int64(statement, column); }

double Database::Rows::Number(int column) const { return sqlite3_column_double(statement, column); }

std::string Database::Rows::Bytes(int column) const {
  const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
  return bytes ? std::string(bytes, sqlite3_column_bytes(statement, column)) : std::string();
}

Database::Transaction::Transaction(Database& database) : database(database) {
  // Stays at 0 afterwards: from the first transaction on, another program's lock gives NotNow at
  // once.
  sqlite3_busy_timeout(database.database.get(), 0);
  // IMMEDIATE takes the write lock now, so that another writer is noticed before any work is done.
  database.Run("BEGIN IMMEDIATE");
}

Database::Transaction::~Transaction() {
  // Some failures have ended it already: this one then fails, too, and does no harm.
  if (open) sqlite3_exec(database.database.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit() {
  database.Run("COMMIT");
  // When COMMIT throws, this isn't reached, and the destructor rolls back.
  open = false;
}

// SQLite doesn't close while statements are left. They are declared after the connection and
// therefore finalized before it.
void Database::Close::operator()(sqlite3* database) const { sqlite3_close(database); }
void Database::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
