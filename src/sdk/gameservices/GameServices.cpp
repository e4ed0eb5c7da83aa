#include "sdk/gameservices/GameServices.h"

#include <random>

#include "framework/values/Guid.h"

namespace {

const std::vector<std::string> Tables = {R"(
  CREATE TABLE GameUsers (Id TEXT PRIMARY KEY, Device TEXT UNIQUE NOT NULL, Name TEXT NOT NULL);
  CREATE TABLE GameAchievements (User TEXT, Id TEXT, Percent REAL, PRIMARY KEY (User, Id));
  CREATE TABLE GameScores (Leaderboard TEXT, User TEXT, Points INTEGER, PRIMARY KEY (Leaderboard, User));
)"};

/// Creates a default player name.
std::string MakeName() {
  static constexpr const char* Kinds[] = {"Sunny", "Merry",  "Minty", "Frosty",
                                          "Swift", "Fluffy", "Lucky", "Bold"};
  static constexpr const char* Animals[] = {"Otter", "Gull", "Panda", "Koala",
                                            "Heron", "Seal", "Lynx",  "Finch"};
  std::random_device chance;
  return Kinds[chance() % std::size(Kinds)] + std::string(Animals[chance() % std::size(Animals)]) +
         std::to_string(chance() % 900 + 100);
}

}  // namespace

GameServices::GameServices(OnlineStore& store, std::string deviceId)
    : OnlineClient(store, "GameServices", Tables), _deviceId(std::move(deviceId)) {}

void GameServices::Authenticate(Callback<User> callback) {
  Send<User>(
      "GameSignIn",
      [device = _deviceId](OnlineDatabase& data) {
        data.Run("INSERT OR IGNORE INTO GameUsers VALUES (?, ?, ?)", MakeGuid(), device, MakeName());
        const OnlineRow row = data.Run("SELECT * FROM GameUsers WHERE Device = ?", device).at(0);
        return User{row.Text("Id"), row.Text("Name")};
      },
      [this, callback = std::move(callback)](OnlineAnswer<User> answer) {
        if (answer) _user = answer.Value;
        SafeInvoke(callback, std::move(answer));
      });
}

void GameServices::ReportProgress(const std::string& achievement, double percent, Callback<bool> callback) {
  Send<bool>(
      "GameProgress",
      [=, user = _user.Id](OnlineDatabase& data) {
        data.Run(
            "INSERT INTO GameAchievements VALUES (?, ?, ?)"
            " ON CONFLICT DO UPDATE SET Percent = max(Percent, excluded.Percent)",
            user, achievement, percent);
        return true;
      },
      std::move(callback));
}

void GameServices::ReportScore(int64_t points, const std::string& leaderboard, Callback<bool> callback) {
  Send<bool>(
      "GameScore",
      [=, user = _user.Id](OnlineDatabase& data) {
        data.Run(
            "INSERT INTO GameScores VALUES (?, ?, ?)"
            " ON CONFLICT DO UPDATE SET Points = max(Points, excluded.Points)",
            leaderboard, user, points);
        return true;
      },
      std::move(callback));
}

void GameServices::LoadScores(const std::string& leaderboard, Callback<std::vector<Score>> callback) {
  Send<std::vector<Score>>(
      "GameLeaderboard",
      [leaderboard](OnlineDatabase& data) {
        std::vector<Score> scores;
        for (const OnlineRow& row :
             data.Run("SELECT u.Id, u.Name, s.Points FROM GameScores s JOIN GameUsers u ON u.Id = s.User"
                      " WHERE Leaderboard = ? ORDER BY Points DESC LIMIT 100",
                      leaderboard)) {
          scores.push_back({{row.Text("Id"), row.Text("Name")}, row.Number("Points")});
        }
        return scores;
      },
      std::move(callback));
}

void GameServices::LoadAchievements(Callback<std::vector<Achievement>> callback) {
  Send<std::vector<Achievement>>(
      "GameAchievements",
      [user = _user.Id](OnlineDatabase& data) {
        std::vector<Achievement> achievements;
        for (const OnlineRow& row : data.Run("SELECT * FROM GameAchievements WHERE User = ?", user)) {
          achievements.push_back({row.Text("Id"), row.Fraction("Percent")});
        }
        return achievements;
      },
      std::move(callback));
}
