#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <string>

#include "framework/core/AnyValue.h"

/// The game's connection to the online service: over the network (`ServiceConnection`), or within its own
/// process (`EmbeddedService`). Used by one thread.
class ServiceLink {
 public:
  /// run: id of this run of the game, which doesn't receive its own messages.
  using Factory = std::function<std::unique_ptr<ServiceLink>(const std::string& run)>;

  virtual ~ServiceLink() = default;
  /// Throws OnlineRefusal, or OnlineFailure if the outcome is unknown.
  virtual AnyValue::Map Ask(const std::string& name, const AnyValue::Map& said,
                            const std::string& credentials, std::chrono::seconds timeout) = 0;
  /// The service's time of the last answer in Unix milliseconds; 0 if unknown. Only for the thread that asks.
  int64_t AnswerTime = 0;
  /// Base address of the service's files. Any thread.
  virtual std::string FilesAddress() const = 0;
  /// Any thread: ends the running request, and all others until `Resume`, with an OnlineFailure.
  void Cancel() {
    _isCancelled = true;
    Wake();
  }
  void Resume() { _isCancelled = false; }

 protected:
  /// Any thread: makes a waiting request check whether it is cancelled.
  virtual void Wake() = 0;
  bool IsCancelled() const { return _isCancelled; }
  /// Converts the service's answer, see `Service::Answer`.
  static AnyValue::Map Read(int status, const std::string& body);

 private:
  std::atomic<bool> _isCancelled = false;
};
