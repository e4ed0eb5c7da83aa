#include "server/PostgresConnection.h"

#include <libpq-fe.h>

#include <optional>

#include "framework/core/Json.h"

namespace {

/// Types of result columns, as in PostgreSQL's pg_type.h.
enum ColumnTypes : Oid { Int8 = 20, Int2 = 21, Int4 = 23 };

constexpr int ReadingsPerCleanup = 600;

/// Replaces each ? by $1, $2 and so on.
std::string NumberPlaces(const std::string& text) {
  std::string made;
  int number = 0;
  bool isQuoted = false;
  for (const char letter : text) {
    if (letter == '\'') isQuoted = !isQuoted;
    if (letter == '?' && !isQuoted) {
      made += "$" + std::to_string(++number);
    } else {
      made += letter;
    }
  }
  return made;
}

/// Returns nothing for null.
std::optional<std::string> WriteValue(const OnlineValue& value) {
  if (const auto* text = std::get_if<std::string>(&value.Value)) return *text;
  if (const auto* number = std::get_if<int64_t>(&value.Value)) return std::to_string(*number);
  return std::nullopt;
}

OnlineValue ReadValue(const PGresult* result, int row, int column) {
  if (PQgetisnull(result, row, column)) return {};
  const char* const text = PQgetvalue(result, row, column);
  switch (PQftype(result, column)) {
    case Int8:
    case Int4:
    case Int2:
      return std::atoll(text);
    default:
      return std::string(text, static_cast<size_t>(PQgetlength(result, row, column)));
  }
}

}  // namespace

PostgresConnection::PostgresConnection(std::string address) : _address(std::move(address)) {
  Connect();
}

PostgresConnection::~PostgresConnection() {
  PQfinish(_connection);
}

void PostgresConnection::Connect() {
  PQfinish(_connection);
  _statements.clear();
  _connection = PQconnectdb(_address.c_str());
  if (PQstatus(_connection) != CONNECTION_OK) {
    const std::string problem = PQerrorMessage(_connection);
    PQfinish(std::exchange(_connection, nullptr));
    throw OnlineFailure(problem);
  }
  PQsetNoticeProcessor(
      _connection, [](void*, const char*) {}, nullptr);
}

void PostgresConnection::RunScript(const std::string& script) {
  Check(PQexec(_connection, script.c_str()));
}

void PostgresConnection::BeginWith(const char* isolation) {
  const std::string begin = std::string("BEGIN ISOLATION LEVEL ") + isolation;
  // Only a statement shows that the connection is lost.
  if (PQstatus(_connection) == CONNECTION_OK) PQclear(PQexec(_connection, begin.c_str()));
  if (PQtransactionStatus(_connection) == PQTRANS_INTRANS) return;
  Connect();
  RunScript(begin);
}

/// If two transactions change the same row, the second one fails and is repeated. With the default isolation
/// it would overwrite the first one's change.
void PostgresConnection::Begin() {
  BeginWith("REPEATABLE READ");
}

void PostgresConnection::Commit() {
  AnyValue::List rows;
  for (const ServiceMessage& one : Messages) {
    rows.push_back(AnyValue::Map{
        {"player", one.Player}, {"message", one.Message}, {"text", one.Text}, {"sender", one.Sender}});
  }
  // A single statement, since some messages go to a thousand friends.
  if (!rows.empty()) {
    Run("INSERT INTO Messages (Player, Message, Text, Sender) SELECT Player, Message, Text, Sender"
        " FROM json_to_recordset(CAST(? AS json)) AS one (Player TEXT, Message TEXT, Text TEXT, Sender TEXT)",
        WriteJson(AnyValue(std::move(rows))));
  }
  RunScript("COMMIT");
}

void PostgresConnection::Rollback() noexcept {
  PQclear(PQexec(_connection, "ROLLBACK"));
}

void PostgresConnection::PrepareTables() {
  // In this mode each statement sees what other servers have done while this one waited for the lock.
  RunScript("ROLLBACK");
  BeginWith("READ COMMITTED");
  // Held until the end of the transaction.
  RunScript("SELECT pg_advisory_xact_lock(1)");
  RunScript(
      "CREATE UNLOGGED TABLE IF NOT EXISTS Messages (Player TEXT, Message TEXT, Text TEXT, Sender TEXT,"
      " Transaction BIGINT NOT NULL DEFAULT (pg_current_xact_id()::text)::bigint,"
      " Time TIMESTAMPTZ NOT NULL DEFAULT now());"
      "CREATE INDEX IF NOT EXISTS MessagesInOrder ON Messages (Transaction)");
}

/// Reads up to the oldest running transaction. All earlier ones are complete, so that none is missed.
std::vector<ServiceMessage> PostgresConnection::ReadMessages() {
  std::vector<ServiceMessage> messages;
  BeginWith("READ COMMITTED");
  const int64_t end =
      Run("SELECT (pg_snapshot_xmin(pg_current_snapshot())::text)::bigint AS Oldest")[0].Number("Oldest");
  if (_nextTransaction > 0 && end > _nextTransaction) {
    for (const OnlineRow& row :
         Run("SELECT Player, Message, Text, Sender FROM Messages WHERE Transaction >= ? AND Transaction < ?",
             _nextTransaction, end)) {
      messages.push_back({row.Text("Player"), row.Text("Message"), row.Text("Text"), row.Text("Sender")});
    }
  }
  if (++_readings % ReadingsPerCleanup == 0) {
    Run("DELETE FROM Messages WHERE Time < now() - interval '1 minute'");
  }
  RunScript("COMMIT");
  _nextTransaction = end;
  return messages;
}

const std::string& PostgresConnection::Prepare(const std::string& text) {
  const auto known = _statements.find(text);
  if (known != _statements.end()) return known->second;
  const std::string name = "s" + std::to_string(_statements.size());
  Check(PQprepare(_connection, name.c_str(), NumberPlaces(text).c_str(), 0, nullptr));
  return _statements[text] = name;
}

std::vector<OnlineRow> PostgresConnection::RunWith(const std::string& text,
                                                   const std::vector<OnlineValue>& values) {
  const std::string& name = Prepare(text);
  std::vector<std::optional<std::string>> texts;
  for (const OnlineValue& value : values) {
    texts.push_back(WriteValue(value));
    // PostgreSQL would ignore the rest of the text.
    if (texts.back() && texts.back()->find('\0') != std::string::npos) {
      throw OnlineRefusal("texts can't contain null characters");
    }
  }
  std::vector<const char*> places;
  for (const auto& one : texts) places.push_back(one ? one->c_str() : nullptr);
  const Result result = Check(PQexecPrepared(_connection, name.c_str(), static_cast<int>(places.size()),
                                             places.data(), nullptr, nullptr, 0));
  _changedRows = std::atoi(PQcmdTuples(result.get()));
  const int columns = PQnfields(result.get());
  auto names = std::make_shared<std::vector<std::string>>();
  for (int i = 0; i < columns; ++i) names->emplace_back(PQfname(result.get(), i));
  std::vector<OnlineRow> rows;
  for (int row = 0; row < PQntuples(result.get()); ++row) {
    std::vector<OnlineValue> read;
    for (int i = 0; i < columns; ++i) read.push_back(ReadValue(result.get(), row, i));
    rows.emplace_back(names, std::move(read));
  }
  return rows;
}

PostgresConnection::Result PostgresConnection::Check(PGresult* made) const {
  Result result(made, &PQclear);
  const ExecStatusType status = PQresultStatus(made);
  if (status == PGRES_COMMAND_OK || status == PGRES_TUPLES_OK) return result;
  const char* const code = PQresultErrorField(made, PG_DIAG_SQLSTATE);
  const std::string kind = code ? code : "", text = PQerrorMessage(_connection);
  // Serialization failure, deadlock, and a key that another transaction inserted first.
  if (kind == "40001" || kind == "40P01" || kind == "23505") throw TransactionCollision(text);
  // Connection failures, lack of resources, and a server that shuts down.
  if (kind.empty() || kind.starts_with("08") || kind.starts_with("53") || kind.starts_with("57")) {
    throw OnlineFailure(text);
  }
  throw std::runtime_error(text);
}
