/*
 * Runs single requests directly on a test database, without a `Service` around them. The
 * constructor creates the tables that the requests need, and `Ask` gives each request a
 * transaction of its own, so a test must not have one open when it calls `Ask`.
 */
#pragma once

#include <gmock/gmock.h>

#include <filesystem>

#include "TestDatabase.h"
#include "TestFolder.h"
#include "framework/core/MapValue.h"
#include "service/Secrets.h"
#include "service/requests/AllRequests.h"

/// Runs requests of the service. `Folder` has the service's files.
class RequestsTest : public testing::Test {
 protected:
  using DataMap = AnyValue::Map;

  RequestsTest() {
    _requests = AllRequests(Folder);
    Data.Begin();
    Data.PrepareTables();
    for (const auto& [group, scripts] : _requests.Tables()) {
      for (const std::string& script : scripts) Data.RunScript(script);
    }
    Data.Commit();
  }

  /// Returns the new account's id.
  std::string AddAccount(const std::string& id) {
    Data.Run("INSERT INTO Accounts (Id) VALUES (?)", id);
    return id;
  }
  /// Returns the answer, or {"error": text} if the request was refused.
  DataMap Ask(const std::string& user, const std::string& name, const DataMap& said = {}) {
    Data.Begin();
    try {
      DataMap answer = _requests.Run(Data, name, {user}, said);
      Data.Commit();
      return answer;
    } catch (const OnlineRefusal& refusal) {
      // Undoes what the request had written before it was refused, and lets the next `Ask` begin a
      // transaction.
      Data.Rollback();
      return {{"error", refusal.what()}};
    }
  }
  std::string ErrorOf(const std::string& user, const std::string& name, const DataMap& said = {}) {
    return TextIn(Ask(user, name, said), "error");
  }

  // Must stay above `_data`, since members are initialised in the order of their declaration.
  const std::string Folder = MakeTestFolder();

 private:
  const std::unique_ptr<ServiceDatabase> _data = TestDatabase(Folder).Open();

 protected:
  ServiceDatabase& Data = *_data;

 private:
  OnlineRequests _requests;
};
