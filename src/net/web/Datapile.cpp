/*
 * Stores transactions as JSON text in the preferences, under keys numbered from 1 without gaps,
 * and posts them together to the web server. A DatapileTransaction gathers rows and commit() hands
 * them to add(), which saves them at once. send() posts all that is stored at that moment, and
 * RemoveFirst() deletes it only after success. The next number and the sending flag are shared
 * through App::State, so several Datapile objects work on the same store.
 */
#include "net/web/Datapile.h"

#include <nlohmann/json.hpp>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "net/downloads/SimpleRequestMaker.h"

using Json = nlohmann::ordered_json;

namespace {

// What all piles of an App share, beside the transactions in its preferences.
struct PileState {
  int nextId = 1;
  bool isSending = false;
};

Preferences& Stored() { return App::Current().preferences(); }

std::string AsText(const Json& json) {
  // Bytes that are no text become question marks.
  return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

// Visits a column's value: a reference to an earlier row is written as "ref", a plain value as
// "v". The second overload takes whatever isn't a DatapileIdRef.
struct ColumnValue {
  Json& column;

  void operator()(const DatapileIdRef& row) const { column["ref"] = row.getIdRef(); }
  void operator()(const auto& value) const { column["v"] = value; }
};

// Those behind move up.
void RemoveFirst(int count) {
  // With count 2 and nextId 5, rows 1 and 2 go, 3 becomes 1, 4 becomes 2, and nextId ends at 3.
  // Going upwards matters: each target has been read or dropped before it is overwritten.
  int& nextId = App::State<PileState>().nextId;
  for (int id = 1; id < nextId; ++id) {
    if (id > count) {
      const std::string rows = Stored().GetString(DatapileUtil::key(id));
      Stored().SetString(DatapileUtil::key(id - count), rows);
    }
    Stored().DeleteKey(DatapileUtil::key(id));
  }
  nextId = std::max(1, nextId - count);
  Stored().Save();
}

}  // namespace

// ---- DatapileTransaction

DatapileIdRef DatapileTransaction::insert(
    const std::string& schema, const std::string& table, const DatapileColumns& columns) {
  return Add(DatapileOperation::INSERT, schema, table, columns);
}

DatapileIdRef DatapileTransaction::lookup(
    const std::string& schema, const std::string& table, const DatapileColumns& columns) {
  return Add(DatapileOperation::LOOKUP, schema, table, columns);
}

DatapileIdRef DatapileTransaction::ensure(
    const std::string& schema, const std::string& table, const DatapileColumns& columns) {
  return Add(DatapileOperation::ENSURE, schema, table, columns);
}

DatapileIdRef DatapileTransaction::Add(DatapileOperation operation, const std::string& schema,
    const std::string& table, const DatapileColumns& columns) {
  // In the order of DatapileOperation, whose value is the index.
  constexpr const char* names[] = {"insert", "lookup", "ensure"};
  Json written = Json::array();
  for (const auto& [name, value] : columns) {
    Json& column = written.emplace_back();
    column["n"] = name;
    std::visit(ColumnValue{column}, value);
  }
  rows.push_back(AsText({{"ts", Util::now()}, {"sch", schema}, {"tbl", table},
      {"op", names[static_cast<int>(operation)]}, {"col", written}}));
  // The index of the row just added: 0 for the first, which a later column then names as its
  // "ref".
  return {static_cast<int>(rows.size()) - 1};
}

void DatapileTransaction::commit() {
  std::string all;
  // Rows a and b become "[a,b]"; a transaction without rows is stored as "null".
  for (const std::string& row : rows) all += (all.empty() ? "[" : ",") + row;
  datapile.add(all.empty() ? "null" : all + "]");
}

// ---- Datapile

Datapile::Datapile(std::string homeUrl) : homeUrl(std::move(homeUrl)) {
  int& nextId = App::State<PileState>().nextId;
  // Finds the first free number, which works because add() and RemoveFirst() leave no gaps.
  nextId = 1;
  while (Stored().HasKey(DatapileUtil::key(nextId))) ++nextId;
}

DatapileTransaction Datapile::transaction() const { return DatapileTransaction(*this); }

int Datapile::nextId() const { return App::State<PileState>().nextId; }
int Datapile::generateId() { return App::State<PileState>().nextId++; }
void Datapile::resetId() { App::State<PileState>().nextId = 1; }

void Datapile::add(const std::string& rows) {
  Stored().SetString(DatapileUtil::key(nextId()), rows);
  generateId();
  Stored().Save();
}

void Datapile::send(const Action& then) {
  PileState& state = App::State<PileState>();
  if (state.isSending) return then();
  state.isSending = true;

  // Fixed now: with 3 stored, one added during the request becomes number 4 and survives
  // RemoveFirst(3).
  const int count = state.nextId - 1;
  Json transactions = Json::array();
  for (int id = 1; id <= count; ++id) {
    // Each transaction goes in as a string, so the server gets an array of JSON texts, not of
    // nested arrays.
    transactions.push_back(Stored().GetString(DatapileUtil::key(id)));
  }
  WebForm form;
  form.AddField("data", AsText(transactions));
  Log("Event Data sending: " + AsText(transactions));

  const auto end = [count, then](const std::string& error) {
    // Cleared before then(), so that the callback may send again.
    App::State<PileState>().isSending = false;
    if (error.empty()) {
      RemoveFirst(count);
      Log("Event Data Sent");
    } else {
      LogError("Event Data not sent: " + error);
    }
    then();
  };
  SimpleRequestMaker::MakePost(
      homeUrl + (homeUrl.ends_with('/') ? "event/track" : "/event/track"), form,
      [end](const WebRequest& request) { end(request.error()); }, end);
}
