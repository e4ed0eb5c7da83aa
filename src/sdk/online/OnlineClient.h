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
  explicit OnlineClient(OnlineStore& store) : _store(store) {}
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
    _store.Ask(
        name, std::move(said),
        [answer = std::move(answer), isWanted = std::weak_ptr(_isWanted)](OnlineAnswer<AnyValue::Map> came) {
          if (!isWanted.expired()) SafeInvoke(answer, std::move(came));
        });
  }

 private:
  OnlineStore& _store;
  const std::shared_ptr<bool> _isWanted = std::make_shared<bool>(true);
};
