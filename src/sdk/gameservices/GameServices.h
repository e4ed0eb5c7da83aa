#pragma once

#include <vector>

#include "sdk/online/OnlineClient.h"

/// The device's game services: an account of their own for each device, with what was achieved and lists of
/// the best players. Answers come later, on the main thread.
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

  /// The same device has the same account whenever it comes back.
  GameServices(OnlineStore& store, std::string deviceId);

  bool IsAuthenticated() const { return !_user.Id.empty(); }
  /// Empty while nobody is signed in.
  const User& LocalUser() const { return _user; }

  void Authenticate(Callback<User> callback);
  void SignOut() { _user = {}; }
  /// In percent; never goes back.
  void ReportProgress(const std::string& achievement, double percent, Callback<bool> callback);
  /// Only the best score counts.
  void ReportScore(int64_t points, const std::string& leaderboard, Callback<bool> callback);
  /// The best first.
  void LoadScores(const std::string& leaderboard, Callback<std::vector<Score>> callback);
  /// Those that were begun.
  void LoadAchievements(Callback<std::vector<Achievement>> callback);

 private:
  std::string _deviceId;
  User _user;
};
