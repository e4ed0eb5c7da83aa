#pragma once

#include "framework/values/Guid.h"
#include "server/PostgresConnection.h"
#include "service/SqliteConnection.h"

/// A new database for a test: in PostgreSQL if GAME_TEST_DATABASE has its address, as in tools/with-postgres;
/// otherwise in an SQLite file.
class TestDatabase {
 public:
  explicit TestDatabase(const std::string& folder) : _address(folder + "/service.sqlite") {
    const char* const postgres = getenv("GAME_TEST_DATABASE");
    if (!postgres) return;
    const std::string schema = "test_" + MakeGuid().substr(0, 8);
    PostgresConnection(postgres).RunScript("CREATE SCHEMA " + schema);
    _address = std::string(postgres) + "&options=-csearch_path%3D" + schema;
    _isPostgres = true;
  }

  std::unique_ptr<ServiceDatabase> Open() const {
    if (_isPostgres) return std::make_unique<PostgresConnection>(_address);
    return std::make_unique<SqliteConnection>(_address);
  }
  bool IsPostgres() const { return _isPostgres; }
  /// For the server's option `--database`, if this is PostgreSQL.
  const std::string& Address() const { return _address; }

 private:
  std::string _address;
  bool _isPostgres = false;
};
