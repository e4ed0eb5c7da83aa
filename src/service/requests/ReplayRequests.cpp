/*
 * Hands reported plays to running games through a table that works as a mailbox: SendLast puts a
 * play in, and the watcher's game takes it out with its next request.
 */
#include "service/requests/ReplayRequests.h"

namespace {

using DataMap = AnyValue::Map;

// The key allows one waiting play for each watcher.
const std::vector<std::string> ReplayTables = {
    "CREATE TABLE SentReplays (Account TEXT PRIMARY KEY, Data TEXT NOT NULL)"};

DataMap TakeReplay(OnlineDatabase& data, const std::string& user, const DataMap&) {
  const auto sent = data.Run("SELECT Data FROM SentReplays WHERE Account = ?", user);
  if (sent.empty()) return {};
  // Each play is handed out once. The next request gets an empty answer until another is sent.
  data.Run("DELETE FROM SentReplays WHERE Account = ?", user);
  return {{"data", sent[0].Text("Data")}};
}

}  // namespace

void ReplayRequests::Add(OnlineRequests& requests) {
  requests.AddTables("Replays", ReplayTables);
  requests.On("TakeInstantReplay", TakeReplay);
}

void ReplayRequests::SendLast(OnlineDatabase& data, const std::string& player, const std::string& watcher) {
  // An empty player matches every account.
  const auto plays = data.Run(
      "SELECT Account, Data FROM AccountReports WHERE Collection = 'playerReplayLog' AND ? IN ('', Account)"
      " ORDER BY Time DESC LIMIT 1",
      player);
  if (plays.empty()) throw OnlineRefusal("no such play has been reported");
  // Replaces a play that the watcher hasn't taken yet.
  data.Run("INSERT INTO SentReplays VALUES (?, ?) ON CONFLICT (Account) DO UPDATE SET Data = excluded.Data",
           watcher.empty() ? plays[0].Text("Account") : watcher, plays[0].Text("Data"));
}
