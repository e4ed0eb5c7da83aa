/*
 * Stores achievements and ranks players by stars, in tables keyed by the account. A player enters
 * the leaderboard through StoreScore, which makes sure that they have a random name and a row with
 * 0 stars, and then counts the stars in their stored document. After that, UpdateScore replaces
 * the number with the count from the document it is given, and ListScores reads the rows.
 */
#include "service/requests/GameRequests.h"

#include <algorithm>
#include <random>

#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/values/Guid.h"

namespace {

using DataMap = AnyValue::Map;

constexpr int MaxAchievements = 100;
constexpr size_t MaxAchievementLength = 50;

/// Strangers see only the random id and name of a player.
const std::vector<std::string> GameTables = {R"(
  CREATE TABLE GamePlayers (Account TEXT PRIMARY KEY, Id TEXT NOT NULL, Name TEXT NOT NULL);
  CREATE TABLE GameProgresses (
    Account TEXT, Achievement TEXT, Percent INTEGER NOT NULL, PRIMARY KEY (Account, Achievement));
  CREATE TABLE GameStars (Account TEXT PRIMARY KEY, Stars BIGINT NOT NULL);
  CREATE INDEX MostGameStars ON GameStars (Stars, Account);
)"};

// Makes names such as "SunnyOtter427". There are 8 * 8 * 900 = 57,600 of them, so two players can
// get the same one.
std::string MakePlayerName() {
  static constexpr const char* Kinds[] = {"Sunny", "Merry",  "Minty", "Frosty",
                                          "Swift", "Fluffy", "Lucky", "Bold"};
  static constexpr const char* Animals[] = {"Otter", "Gull", "Panda", "Koala",
                                            "Heron", "Seal", "Lynx",  "Finch"};
  std::random_device chance;
  return Kinds[chance() % std::size(Kinds)] + std::string(Animals[chance() % std::size(Animals)]) +
         std::to_string(chance() % 900 + 100);
}

DataMap SignIn(OnlineDatabase& data, const std::string& user, const DataMap&) {
  // The new id and name are dropped if the player already has a row, so the first ones stay.
  // Either way there is a row afterwards, which at(0) below relies on.
  data.Run("INSERT INTO GamePlayers VALUES (?, ?, ?) ON CONFLICT DO NOTHING", user, MakeGuid(),
           MakePlayerName());
  const OnlineRow player = data.Run("SELECT * FROM GamePlayers WHERE Account = ?", user).at(0);
  return {{"id", player.Text("Id")}, {"name", player.Text("Name")}};
}

DataMap StoreAchievement(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  const std::string id = TextIn(said, "achievement");
  const auto* percent = FindIn<int64_t>(said, "percent");
  if (!percent || id.empty() || id.size() > MaxAchievementLength) throw OnlineRefusal("no such achievement");
  // The stored percent only rises: with 40 stored, 30 changes nothing and 70 replaces it. A value
  // such as 250 is stored as 100.
  data.Run(
      "INSERT INTO GameProgresses VALUES (?, ?, ?) ON CONFLICT (Account, Achievement)"
      " DO UPDATE SET Percent = excluded.Percent WHERE GameProgresses.Percent < excluded.Percent",
      user, id, std::clamp<int64_t>(*percent, 0, 100));
  // Counted after the insert, so that a player with 100 achievements can still raise one of them:
  // the count stays 100. A new one makes it 101 and is refused.
  const auto count = data.Run("SELECT count(*) AS Count FROM GameProgresses WHERE Account = ?", user);
  if (count[0].Number("Count") > MaxAchievements) throw OnlineRefusal("too many achievements");
  return {};
}

DataMap ListAchievements(OnlineDatabase& data, const std::string& user, const DataMap&) {
  AnyValue::List achievements;
  for (const OnlineRow& row : data.Run("SELECT * FROM GameProgresses WHERE Account = ?", user)) {
    achievements.push_back(DataMap{{"id", row.Text("Achievement")}, {"percent", row.Number("Percent")}});
  }
  return {{"achievements", std::move(achievements)}};
}

// Walks down the document to the nodes of the map. If a level is missing, the result is 0.
int64_t CountStars(const DataMap& document) {
  const auto* maps = FindIn<DataMap>(document, "UniverseProgresses");
  const auto* map = maps ? FindIn<DataMap>(*maps, "main") : nullptr;
  const auto* nodes = map ? FindIn<DataMap>(*map, "NodeProgressProfiles") : nullptr;
  int64_t stars = 0;
  if (!nodes) return stars;
  for (const auto& [place, result] : *nodes) {
    const auto* node = result.As<DataMap>();
    const auto* earned = node ? FindIn<int64_t>(*node, "NumberOfStars") : nullptr;
    // Each node adds 0 to 3 stars, whatever the document says: 3, 2, 7 and -1 give 3 + 2 + 3 + 0 =
    // 8.
    if (earned) stars += std::clamp<int64_t>(*earned, 0, 3);
  }
  return stars;
}

/// Adds the player to the leaderboard. The score in the request proves nothing; the stored document counts.
DataMap StoreScore(OnlineDatabase& data, const std::string& user, const DataMap&) {
  // Players on the leaderboard need nothing more here, since UpdateScore keeps their stars.
  if (!data.Run("SELECT 1 FROM GameStars WHERE Account = ?", user).empty()) return {};
  // ListScores joins GamePlayers, so a player without a row there would be missing from the list.
  SignIn(data, user, {});
  // The row must exist before UpdateScore runs, which changes rows but adds none. Without a stored
  // document the player stays at 0.
  data.Run("INSERT INTO GameStars VALUES (?, 0) ON CONFLICT DO NOTHING", user);
  const std::string document =
      data.Run("SELECT Document FROM Accounts WHERE Id = ?", user).at(0).Text("Document");
  if (document.empty()) return {};
  const AnyValue read = ParseJson(document);
  if (const auto* members = read.As<DataMap>()) GameRequests::UpdateScore(data, user, *members);
  return {};
}

/// The player and friends have their own names. In the order of the index, since very many players can have
/// the same stars.
DataMap ListScores(OnlineDatabase& data, const std::string& user, const DataMap&) {
  AnyValue::List scores;
  // The subquery finds the circle of the player who asks. If they have none, no friend matches,
  // and coalesce falls back to the random names. The id is the random one for friends, too.
  for (const OnlineRow& row :
       data.Run("SELECT p.Id, coalesce(friend.Name, p.Name) AS Name, s.Stars FROM GameStars s"
                " JOIN GamePlayers p ON p.Account = s.Account JOIN Accounts a ON a.Id = s.Account"
                " LEFT JOIN SocialPeople friend ON friend.Id = a.SocialId AND friend.Circle ="
                " (SELECT own.Circle FROM SocialPeople own JOIN Accounts mine ON mine.SocialId = own.Id"
                " WHERE mine.Id = ?) ORDER BY s.Stars DESC, s.Account DESC LIMIT 100",
                user)) {
    scores.push_back(
        DataMap{{"id", row.Text("Id")}, {"name", row.Text("Name")}, {"points", row.Number("Stars")}});
  }
  return {{"scores", std::move(scores)}};
}

}  // namespace

void GameRequests::Add(OnlineRequests& requests) {
  requests.AddTables("Games", GameTables);
  requests.On("GameSignIn", SignIn);
  requests.On("GameProgress", StoreAchievement);
  requests.On("GameAchievements", ListAchievements);
  requests.On("GameScore", StoreScore);
  requests.On("GameLeaderboard", ListScores);
}

void GameRequests::UpdateScore(OnlineDatabase& data, const std::string& account, const DataMap& document) {
  // Changes nothing for accounts that aren't on the leaderboard. The count replaces the old one,
  // so the whole document is needed, not just the changed nodes.
  data.Run("UPDATE GameStars SET Stars = ? WHERE Account = ?", CountStars(document), account);
}

void GameRequests::RemoveScore(OnlineDatabase& data, const std::string& account) {
  // The row in GamePlayers stays, so a player who comes back has the same id and name.
  data.Run("DELETE FROM GameStars WHERE Account = ?", account);
}
