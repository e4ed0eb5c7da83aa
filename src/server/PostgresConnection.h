#pragma once

#include <map>

#include "service/ServiceDatabase.h"

struct pg_conn;
struct pg_result;

/// A connection to a PostgreSQL database, which several servers can use at once.
class PostgresConnection : public ServiceDatabase {
 public:
  /// address: for example "postgresql://user@host/name".
  explicit PostgresConnection(std::string address);
  ~PostgresConnection() override;
  PostgresConnection(const PostgresConnection&) = delete;
  PostgresConnection& operator=(const PostgresConnection&) = delete;

  void RunScript(const std::string& script) override;
  /// Connects again if the database was restarted.
  void Begin() override;
  void Commit() override;
  void Rollback() noexcept override;
  int ChangedRows() const override { return _changedRows; }

  bool IsShared() const override { return true; }
  void PrepareTables() override;
  std::vector<ServiceMessage> ReadMessages() override;

 protected:
  std::vector<OnlineRow> RunWith(const std::string& text, const std::vector<OnlineValue>& values) override;

 private:
  using Result = std::unique_ptr<pg_result, void (*)(pg_result*)>;

  void Connect();
  void BeginWith(const char* isolation);
  /// Throws unless the result is a success.
  Result Check(pg_result* result) const;
  const std::string& Prepare(const std::string& text);

  const std::string _address;
  pg_conn* _connection = nullptr;
  /// Names of the prepared statements, by their text.
  std::map<std::string, std::string> _statements;
  int _changedRows = 0;
  /// Transactions before this one have been read by `ReadMessages`. 0 before the first call.
  int64_t _nextTransaction = 0;
  int _readings = 0;
};
