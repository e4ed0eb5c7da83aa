#pragma once

#include <vector>

#include "sdk/online/OnlineClient.h"

/// Stand-in for the device's game services: achievements and a leaderboard, which the online service keeps
/// for the logged-in account (`GameRequests`). Responses arrive later on the main thread.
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

  using OnlineClient::OnlineClient;

  bool IsAuthenticated() const { return !_user.Id.empty(); }
  /// Empty if nobody is signed in.
  const User& LocalUser() const { return _user; }

  /// Fails before the log-in to the online service.
  void Authenticate(Callback<User> callback);
  void SignOut() { _user = {}; }
  /// Ignores a lower percentage than the stored one.
  void ReportProgress(const std::string& achievement, double percent, Callback<bool> callback);
  /// The service counts the stars in the stored document, not the points.
  void ReportScore(int64_t points, const std::string& leaderboard, Callback<bool> callback);
  /// Best scores first.
  void LoadScores(const std::string& leaderboard, Callback<std::vector<Score>> callback);
  /// Returns only achievements with progress.
  void LoadAchievements(Callback<std::vector<Achievement>> callback);

 private:
  User _user;
};
