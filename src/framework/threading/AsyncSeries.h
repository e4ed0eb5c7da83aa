#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>

/// A service that starts in its own time.
class IAsyncInitializable {
 public:
  virtual ~IAsyncInitializable() = default;
  /// Calls back once when the service is ready.
  virtual void AsyncInitialize(std::function<void()> callback) = 0;
};

/// Runs named steps one after another, each when the one before it reports that it is done. The steps under
/// way keep the series alive. One that throws is noted, and the next one starts.
class AsyncSeries {
 public:
  using Callback = std::function<void()>;
  /// Must call its argument exactly once.
  using Step = std::function<void(Callback)>;

  explicit AsyncSeries(std::string logTitle);

  /// Whether each step starts on the main thread (the default) or on the one that ended the step before it.
  AsyncSeries& SetExecuteOnMainThread(bool executeOnMainThread);
  /// How long the steps that are added from now on may take before the next one starts without their answer.
  /// None, as at the beginning: as long as they like. Asks the main thread.
  AsyncSeries& SetLongestWait(std::optional<std::chrono::milliseconds> longestWait);
  /// Names are for the log: the owner and the operation, as "Store.Load". Empty steps are left out.
  AsyncSeries& Add(std::string name, Step step);
  AsyncSeries& Add(std::string name, Callback task);
  /// The target must live until it has called back.
  AsyncSeries& Add(std::string owner, IAsyncInitializable* target);

  void Run(Callback callback);
  /// Drops the steps that have not started.
  void Stop(bool invokeFinishedCallback);

 private:
  struct State;
  std::shared_ptr<State> _state;
};
