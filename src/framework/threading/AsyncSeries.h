#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>

/// A service that is initialised asynchronously.
class IAsyncInitializable {
 public:
  virtual ~IAsyncInitializable() = default;
  /// Calls back once when the service is ready.
  virtual void AsyncInitialize(std::function<void()> callback) = 0;
};

/// Runs named steps in sequence; each step reports its completion. Running steps keep the series alive. If a
/// step throws, the error is logged and the next one starts.
class AsyncSeries {
 public:
  using Callback = std::function<void()>;
  /// Must call its argument when it has finished. Further calls are ignored.
  using Step = std::function<void(Callback)>;

  explicit AsyncSeries(std::string logTitle);

  /// If true (the default), each step starts on the main thread, otherwise on the thread that completed the
  /// previous one.
  AsyncSeries& SetExecuteOnMainThread(bool executeOnMainThread);
  /// Timeout for each step that is added from now on. When it expires, the series continues with the next
  /// step. No timeout by default.
  AsyncSeries& SetTimeout(std::optional<std::chrono::milliseconds> timeout);
  /// Names are used in the log, for example "Store.Load". Empty steps are ignored.
  AsyncSeries& Add(std::string name, Step step);
  AsyncSeries& Add(std::string name, Callback task);
  /// The target must exist until it has called back.
  AsyncSeries& Add(std::string owner, IAsyncInitializable* target);

  void Run(Callback callback);
  /// Removes the remaining steps. The current step isn't interrupted.
  void Stop(bool invokeFinishedCallback);

 private:
  struct State;
  std::shared_ptr<State> _state;
};
