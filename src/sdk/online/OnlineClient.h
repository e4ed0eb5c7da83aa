#pragma once

#include "framework/core/SafeInvoke.h"
#include "sdk/online/OnlineStore.h"

/// Base class for clients of the online service:
///
///     void ScoreClient::Post(const std::string& level, int64_t score, Callback callback) {
///       Ask("PostScore", {{"level", level}, {"score", score}},
///           [callback](const OnlineAnswer<AnyValue::Map>& answer) { callback(answer.Error); });
///     }
///
/// A request is executed completely or not at all, even if the game is killed. If the response is lost, the
/// outcome is unknown. A request that must take effect only once therefore needs an id that is stored on the
/// device before sending, so that a repetition can be recognised.
class OnlineClient {
 public:
  /// name, tables: for clients whose requests aren't part of the service yet. Scripts that create and change
  /// the client's tables, see `OnlineRequests::AddTables`.
  explicit OnlineClient(OnlineStore& store, const std::string& name = "",
                        std::vector<std::string> tables = {})
      : _store(store), _tables(MakeTables(name, std::move(tables))) {}
  virtual ~OnlineClient() = default;
  OnlineClient(const OnlineClient&) = delete;
  OnlineClient& operator=(const OnlineClient&) = delete;

  OnlineStore& Store() const { return _store; }

 protected:
  /// Sends a request to the service, which runs its handler (`OnlineRequests::On`) for the logged-in user.
  /// `answer` is called once on the main thread, never during this call, and not after the client was
  /// destroyed. Can be called on any thread.
  void Ask(const std::string& name, AnyValue::Map said,
           std::function<void(OnlineAnswer<AnyValue::Map>)> answer) {
    const auto value = std::make_shared<AnyValue::Map>();
    _store.Ask(name, std::move(said), value, Give(std::move(answer), value));
  }

  /// Like `Ask`, for requests that aren't part of the service yet: `run` uses the database of the online
  /// folder. It is executed on the store's thread in a transaction, and must capture copies and never `this`.
  template <class T>
  void Send(const std::string& request, std::type_identity_t<std::function<T(OnlineDatabase&)>> run,
            std::function<void(OnlineAnswer<T>)> answer) {
    const auto value = std::make_shared<T>();
    _store.Run(
        request, _tables, [run = std::move(run), value](OnlineDatabase& data) { *value = run(data); },
        Give(std::move(answer), value));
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
  template <class T>
  std::function<void(OnlineStore::Reply)> Give(std::function<void(OnlineAnswer<T>)> answer,
                                               std::shared_ptr<T> value) const {
    return [answer = std::move(answer), value = std::move(value),
            isWanted = std::weak_ptr(_isWanted)](OnlineStore::Reply reply) {
      if (isWanted.expired()) return;
      const bool isDone = reply.Outcome == OnlineOutcome::Done;
      SafeInvoke(answer, OnlineAnswer<T>{reply.Outcome, std::move(reply.Error), reply.Time,
                                         isDone ? std::move(*value) : T{}});
    };
  }
  static std::shared_ptr<const OnlineRequests::TableScripts> MakeTables(const std::string& name,
                                                                        std::vector<std::string> tables) {
    auto made = std::make_shared<OnlineRequests::TableScripts>();
    made->Set(name, std::move(tables));
    return made;
  }

  OnlineStore& _store;
  const std::shared_ptr<const OnlineRequests::TableScripts> _tables;
  const std::shared_ptr<bool> _isWanted = std::make_shared<bool>(true);
};
