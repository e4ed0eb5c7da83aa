#pragma once

#include <gmock/gmock.h>

#include <filesystem>

#include "framework/core/MapValue.h"
#include "service/SqliteConnection.h"
#include "service/requests/AllRequests.h"

/// Runs requests of the service with a database in memory. `Folder` has the service's files.
class RequestsTest : public testing::Test {
 protected:
  using DataMap = AnyValue::Map;

  RequestsTest() {
    EXPECT_TRUE(mkdtemp(Folder.data()));
    _requests = AllRequests(Folder);
    for (const auto& [group, scripts] : _requests.Tables()) {
      for (const std::string& script : scripts) Data.RunScript(script);
    }
  }
  ~RequestsTest() override { std::filesystem::remove_all(Folder); }

  /// Returns the new account's id.
  std::string AddAccount(const std::string& id) {
    Data.Run("INSERT INTO Accounts (Id) VALUES (?)", id);
    return id;
  }
  /// Returns the answer, or {"error": text} if the request was refused.
  DataMap Ask(const std::string& user, const std::string& name, const DataMap& said = {}) {
    Data.Begin();
    try {
      DataMap answer = _requests.Run(Data, name, user, said);
      Data.Commit();
      return answer;
    } catch (const OnlineRefusal& refusal) {
      Data.Rollback();
      return {{"error", refusal.what()}};
    }
  }
  std::string ErrorOf(const std::string& user, const std::string& name, const DataMap& said = {}) {
    return TextIn(Ask(user, name, said), "error");
  }

  std::string Folder = std::filesystem::temp_directory_path() / "requests-test-XXXXXX";
  SqliteConnection Data{":memory:"};

 private:
  OnlineRequests _requests;
};
