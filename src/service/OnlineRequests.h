#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"
#include "service/OnlineDatabase.h"

struct ServiceSession;

/// The requests that the online service answers, by name, with the tables that they use. Each group of
/// requests is a file in `service/requests`:
///
///     void ScoreRequests::Add(OnlineRequests& requests) {
///       requests.AddTables("Scores", {R"(
///         CREATE TABLE Scores (Account TEXT, Level TEXT, Score BIGINT NOT NULL,
///                              PRIMARY KEY (Account, Level)))"});
///       requests.On("PostScore", [](OnlineDatabase& data, const std::string& user,
///                                   const AnyValue::Map& said) {
///         const auto* score = FindIn<int64_t>(said, "score");
///         if (!score || *score < 0) throw OnlineRefusal("no score");
///         data.Run("INSERT INTO Scores VALUES (?, ?, ?)"
///                  " ON CONFLICT (Account, Level) DO UPDATE SET Score = excluded.Score",
///                  user, TextIn(said, "level"), *score);
///         return AnyValue::Map();
///       });
///     }
///
/// `FindIn` and `TextIn` are in `framework/core/MapValue.h`.
class OnlineRequests {
 public:
  /// Runs in a transaction, which an exception undoes; throw `OnlineRefusal` to reject the request. Runs
  /// again if its transaction collides with another one. user: the account that the caller has logged in to,
  /// or empty. Ids in `said` prove nothing.
  using Handler =
      std::function<AnyValue::Map(OnlineDatabase&, const std::string& user, const AnyValue::Map& said)>;
  static constexpr uint64_t UsualMaxLength = 100'000;
  /// The total length of the requests of a network address, and of what they add to documents.
  static constexpr int MaxBytesADay = 500'000'000;
  /// Group of tables -> scripts that create and change them.
  using TableScripts = OrderedMap<std::string, std::vector<std::string>>;

  /// Each script runs once per database. To change tables later, append a script; never change an existing
  /// one.
  void AddTables(const std::string& group, std::vector<std::string> scripts) {
    _tables.Set(group, std::move(scripts));
  }
  /// For logged-in users. Others are refused.
  /// maxLength: servers refuse longer requests.
  void On(const std::string& name, Handler handler, uint64_t maxLength = UsualMaxLength) {
    _requests.Set(name, {std::move(handler), true, maxLength});
  }
  /// Also without a valid session; `user` is empty then.
  void OnAnybody(const std::string& name, Handler handler, uint64_t maxLength = UsualMaxLength) {
    _requests.Set(name, {std::move(handler), false, maxLength});
  }

  /// Refuses JSON texts with more values, escaped characters and line breaks than any player has, since
  /// reading and writing them takes seconds and much memory. Also counts those of texts within the text, such
  /// as documents.
  static void CheckValues(const std::string& json);

  const TableScripts& Tables() const { return _tables; }
  bool Contains(const std::string& name) const { return _requests.Contains(name); }
  uint64_t MaxLengthOf(const std::string& name) const {
    const Request* request = _requests.Find(name);
    return request ? request->MaxLength : UsualMaxLength;
  }
  /// Runs the request's handler. Throws OnlineRefusal for unknown names, and if the user must log in first.
  AnyValue::Map Run(OnlineDatabase& data, const std::string& name, const ServiceSession& session,
                    const AnyValue::Map& said) const;

 private:
  struct Request {
    Handler Run;
    bool NeedsUser;
    uint64_t MaxLength;
  };
  TableScripts _tables;
  OrderedMap<std::string, Request> _requests;
};
