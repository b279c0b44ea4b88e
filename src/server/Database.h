#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>

struct sqlite3;
struct sqlite3_stmt;

// One file of tables. What has been committed survives a killed server.
//
//   Database::Transaction both(database);
//   database.Run("UPDATE purses SET coins = coins - ? WHERE owner = ?", 5, "Anna");
//   database.Run("UPDATE purses SET coins = coins + ? WHERE owner = ?", 5, "Ben");
//   both.Commit();
class Database {
 public:
  explicit Database(const std::string& file);  // made when missing

  // Another program is writing, or the disk is full. Nothing has happened, and what failed may work
  // a moment later.
  struct NotNow : std::runtime_error {
    using runtime_error::runtime_error;
  };

  // Until Commit() nothing of it has happened. One at a time.
  class Transaction {
   public:
    explicit Transaction(Database& database);
    ~Transaction();
    void Commit();

   private:
    Database& database;
    bool open = true;
  };

  // What a SELECT has found, one row after the other. Columns count from 0.
  class Rows {
   public:
    ~Rows();
    Rows(Rows&& other) noexcept;

    explicit operator bool() const { return hasRow; }
    void Next();
    int64_t Int(int column) const;
    double Number(int column) const;
    std::string Bytes(int column) const;

   private:
    friend Database;
    Rows(Database& database, sqlite3_stmt* statement);

    Database& database;
    sqlite3_stmt* statement;
    bool hasRow = false;
  };

  // `sql` is a literal: its statement is kept for the next time.
  template <class... Values>
  Rows Run(const char* sql, const Values&... values) {
    sqlite3_stmt* statement = Prepare(sql);
    int place = 0;
    (Bind(statement, ++place, values), ...);
    return Rows(*this, statement);
  }

 private:
  struct Close {
    void operator()(sqlite3* database) const;
    void operator()(sqlite3_stmt* statement) const;
  };

  sqlite3_stmt* Prepare(const char* sql);
  void Bind(sqlite3_stmt* statement, int place, int64_t value);
  void Bind(sqlite3_stmt* statement, int place, int value) {
    Bind(statement, place, int64_t{value});
  }
  void Bind(sqlite3_stmt* statement, int place, double value);
  void Bind(sqlite3_stmt* statement, int place, const std::string& bytes);
  [[noreturn]] void Fail(int result) const;

  std::unique_ptr<sqlite3, Close> database;
  std::map<const char*, std::unique_ptr<sqlite3_stmt, Close>> statements;
};
