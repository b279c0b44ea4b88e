#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/Action.h"
#include "library/Misc.h"

class DatapileTransaction;

struct Util {
  static int now() { return Misc::GetTimeStamp(); }  // whole seconds since 1970
};

// A row that an operation of the same transaction has produced, for columns of later ones.
struct DatapileIdRef {
  int getIdRef() const { return idx; }

  int idx = 0;  // counts from 0
};

using DatapileValue =
    std::variant<std::nullptr_t, bool, int64_t, double, std::string, DatapileIdRef>;
using DatapileColumns = std::vector<std::pair<std::string, DatapileValue>>;  // sent in this order

enum class DatapileOperation { INSERT, LOOKUP, ENSURE };

struct DatapileUtil {
  static std::string key(int id) { return "stats.datapile." + std::to_string(id); }
};

// Keeps what is committed on the device until the web server has it:
//
//   Datapile pile(ServerURL::Get().GetProductionServerURL());
//   DatapileTransaction login = pile.transaction();
//   const DatapileIdRef system = login.ensure("mobile", "os", {{"name", "Android"}});
//   login.insert("mobile", "login_event", {{"player_id", 17}, {"os_id", system}});
//   login.commit();
//   pile.send();
//
// All piles of an App are one: they differ in the server that they send it to.
class Datapile {
 public:
  explicit Datapile(std::string homeUrl);

  DatapileTransaction transaction() const;
  void add(const std::string& rows);  // of one transaction, as JSON

  // Calls back when it has ended. What the server didn't get stays for the next time, and so does
  // what is added meanwhile. While one is under way another does nothing.
  void send(const Action& then = {});

  int nextId() const;  // under which the next transaction is kept; they count from 1
  int generateId();
  void resetId();

  std::string homeUrl;  // with or without a slash at its end
};

// Rows for the tables of the web server's statistics, which are sent together or not at all.
class DatapileTransaction {
 public:
  explicit DatapileTransaction(Datapile datapile) : datapile(std::move(datapile)) {}

  DatapileIdRef insert(
      const std::string& schema, const std::string& table, const DatapileColumns& columns);
  DatapileIdRef lookup(
      const std::string& schema, const std::string& table, const DatapileColumns& columns);
  DatapileIdRef ensure(
      const std::string& schema, const std::string& table, const DatapileColumns& columns);
  void commit();

 private:
  DatapileIdRef Add(DatapileOperation operation, const std::string& schema,
      const std::string& table, const DatapileColumns& columns);

  Datapile datapile;
  std::vector<std::string> rows;  // as JSON
};
