#pragma once

#include <vector>

#include "sdk/online/OnlineClient.h"

/// Stand-in for the device's game services, with an account per device, achievements and leaderboards.
/// Responses arrive later on the main thread.
class GameServices : public OnlineClient {
 public:
  struct User {
    std::string Id, Name;
  };
  struct Score {
    User Player;
    int64_t Points = 0;
  };
  struct Achievement {
    std::string Id;
    double Percent = 0;
  };
  template <class T>
  using Callback = std::function<void(OnlineAnswer<T>)>;

  /// A device always gets the same account.
  GameServices(OnlineStore& store, std::string deviceId);

  bool IsAuthenticated() const { return !_user.Id.empty(); }
  /// Empty if nobody is signed in.
  const User& LocalUser() const { return _user; }

  void Authenticate(Callback<User> callback);
  void SignOut() { _user = {}; }
  /// Ignores a lower percentage than the stored one.
  void ReportProgress(const std::string& achievement, double percent, Callback<bool> callback);
  /// Keeps only the best score.
  void ReportScore(int64_t points, const std::string& leaderboard, Callback<bool> callback);
  /// Best scores first.
  void LoadScores(const std::string& leaderboard, Callback<std::vector<Score>> callback);
  /// Returns only achievements with progress.
  void LoadAchievements(Callback<std::vector<Achievement>> callback);

 private:
  std::string _deviceId;
  User _user;
};
