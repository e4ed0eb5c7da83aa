#pragma once

#include "framework/core/SafeInvoke.h"
#include "sdk/online/OnlineStore.h"

/// Base class for clients of the online store. A client defines its tables and sends requests. The tables of
/// all clients are in one database, so a client can also read those of others.
///
///     class ScoreClient : public OnlineClient {
///      public:
///       explicit ScoreClient(OnlineStore& store)
///           : OnlineClient(store, "Scores",
///                          {"CREATE TABLE Scores (Player TEXT, Level TEXT, Score INTEGER,"
///                           " PRIMARY KEY (Player, Level))"}) {}
///
///       void Post(const std::string& player, const std::string& level, int64_t score,
///                 std::function<void(OnlineAnswer<int64_t>)> answer) {
///         Send<int64_t>("PostScore", [=](OnlineDatabase& data) {
///           if (score < 0) throw OnlineRefusal("no such score");
///           data.Run("INSERT INTO Scores VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET Score = max(Score, ?)",
///                    player, level, score, score);
///           data.Notify(player, "ScoreChanged", level);
///           return data.Run("SELECT Score FROM Scores WHERE Player = ? AND Level = ?", player, level)[0]
///               .Number("Score");
///         }, std::move(answer));
///       }
///     };
///
/// A request is executed completely or not at all, even if the game is killed. If the response is lost, the
/// outcome is unknown. A request that must take effect only once therefore needs an id that is stored on the
/// device before sending, so that a repetition can be recognised.
class OnlineClient {
 public:
  /// tables: scripts that create and change the client's tables, normally run once per database. To change
  /// tables later, append a script; never change an existing one.
  OnlineClient(OnlineStore& store, std::string name, std::vector<std::string> tables)
      : _store(store),
        _name(std::move(name)),
        _tables(std::make_shared<const std::vector<std::string>>(std::move(tables))) {}
  virtual ~OnlineClient() = default;
  OnlineClient(const OnlineClient&) = delete;
  OnlineClient& operator=(const OnlineClient&) = delete;

  OnlineStore& Store() const { return _store; }

 protected:
  /// `run` is executed on the store's thread in a transaction. It must capture copies and never `this`;
  /// exceptions undo the transaction. `answer` is called once on the main thread, never during this call, and
  /// not after the client was destroyed. Can be called on any thread.
  template <class T>
  void Send(const std::string& request, std::type_identity_t<std::function<T(OnlineDatabase&)>> run,
            std::function<void(OnlineAnswer<T>)> answer) {
    const auto value = std::make_shared<T>();
    _store.Send(
        {request, _name, _tables, [run = std::move(run), value](OnlineDatabase& data) { *value = run(data); },
         [answer = std::move(answer), value, isWanted = std::weak_ptr(_isWanted)](OnlineStore::Reply reply) {
           if (isWanted.expired()) return;
           const bool isDone = reply.Outcome == OnlineOutcome::Done;
           SafeInvoke(answer, OnlineAnswer<T>{reply.Outcome, std::move(reply.Error), reply.Time,
                                              isDone ? std::move(*value) : T{}});
         }});
  }

  /// For requests without a return value.
  void Send(const std::string& request, std::function<void(OnlineDatabase&)> run,
            std::function<void(OnlineAnswer<std::monostate>)> answer) {
    Send<std::monostate>(
        request,
        [run = std::move(run)](OnlineDatabase& data) {
          run(data);
          return std::monostate();
        },
        std::move(answer));
  }

 private:
  OnlineStore& _store;
  const std::string _name;
  const std::shared_ptr<const std::vector<std::string>> _tables;
  const std::shared_ptr<bool> _isWanted = std::make_shared<bool>(true);
};
