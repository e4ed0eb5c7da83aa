/*
 * Turns calls for sign-in, achievements and scores into requests to the online service, and the
 * maps in the answers into typed values. `WithValue` and `WithList` keep outcome, error and time,
 * so a failure reaches the callback like a success, just with empty values. Only the signed-in
 * user is stored here; scores and achievements are requested anew each time.
 */
#include "sdk/gameservices/GameServices.h"

#include "framework/core/MapValue.h"

namespace {

using Answer = OnlineAnswer<AnyValue::Map>;

/// Returns the same answer with another value.
template <class T>
OnlineAnswer<T> WithValue(const Answer& answer, T value) {
  return {answer.Outcome, answer.Error, answer.Time, std::move(value)};
}

/// Converts the answer's list of maps.
template <class T>
OnlineAnswer<std::vector<T>> WithList(const Answer& answer, const char* key,
                                      T (*read)(const AnyValue::Map&)) {
  std::vector<T> values;
  const auto* list = FindIn<AnyValue::List>(answer.Value, key);
  // A missing list counts as an empty one.
  for (const AnyValue& one : list ? *list : AnyValue::List()) {
    // Entries that aren't maps are left out, so the result can be shorter than the list.
    if (const auto* said = one.As<AnyValue::Map>()) values.push_back(read(*said));
  }
  return WithValue(answer, std::move(values));
}

GameServices::User ReadUser(const AnyValue::Map& said) {
  return {TextIn(said, "id"), TextIn(said, "name")};
}

int64_t ReadNumber(const AnyValue::Map& said, const char* key) {
  const auto* number = FindIn<int64_t>(said, key);
  // A missing number reads as 0, the same as a real 0.
  return number ? *number : 0;
}

}  // namespace

void GameServices::Authenticate(Callback<User> callback) {
  Ask("GameSignIn", {}, [this, callback = std::move(callback)](const Answer& answer) {
    const User user = ReadUser(answer.Value);
    // A failed sign-in leaves the earlier user in place. The user is stored before the callback
    // runs, so `LocalUser` is already up to date there.
    if (answer) _user = user;
    SafeInvoke(callback, WithValue(answer, user));
  });
}

void GameServices::ReportProgress(const std::string& achievement, double percent, Callback<bool> callback) {
  // The cast drops the fraction: 99.9 is sent as 99, so only a full 100 arrives as 100.
  Ask("GameProgress", {{"achievement", achievement}, {"percent", static_cast<int64_t>(percent)}},
      [callback = std::move(callback)](const Answer& answer) {
        // The value repeats whether the request succeeded, for callers that look at nothing else.
        SafeInvoke(callback, WithValue(answer, static_cast<bool>(answer)));
      });
}

void GameServices::ReportScore(int64_t points, const std::string& leaderboard, Callback<bool> callback) {
  Ask("GameScore", {{"leaderboard", leaderboard}, {"points", points}},
      [callback = std::move(callback)](const Answer& answer) {
        SafeInvoke(callback, WithValue(answer, static_cast<bool>(answer)));
      });
}

void GameServices::LoadScores(const std::string& leaderboard, Callback<std::vector<Score>> callback) {
  Ask("GameLeaderboard", {{"leaderboard", leaderboard}},
      [callback = std::move(callback)](const Answer& answer) {
        // `Score` must be named here, because it can't be deduced from a lambda. The lambda must
        // not capture anything, or it wouldn't convert to the function pointer that `WithList`
        // takes.
        SafeInvoke(callback, WithList<Score>(answer, "scores", [](const AnyValue::Map& said) {
                     return Score{ReadUser(said), ReadNumber(said, "points")};
                   }));
      });
}

void GameServices::LoadAchievements(Callback<std::vector<Achievement>> callback) {
  Ask("GameAchievements", {}, [callback = std::move(callback)](const Answer& answer) {
    SafeInvoke(callback, WithList<Achievement>(answer, "achievements", [](const AnyValue::Map& said) {
                 // Percentages come as whole numbers, and only the type is a `double`.
                 return Achievement{TextIn(said, "id"), static_cast<double>(ReadNumber(said, "percent"))};
               }));
  });
}
