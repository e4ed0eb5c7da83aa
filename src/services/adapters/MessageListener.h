#pragma once

#include <functional>
#include <string>
#include <vector>

#include "meta/account/AccountData.h"

/// Receives messages from the live-ops service and passes them to the event manager. Owned by the application
/// context. Main thread only.
class MessageListener {
 public:
  /// All valid messages of this run, oldest first.
  static inline std::vector<LiveOpsInputData> MessageLog;

  /// Queues the message in the event manager.
  std::function<void(const LiveOpsInputData& message)> Queue;
  /// Returns the time up to which all messages have arrived, see `LiveOpsClient::MessagesCompleteUntil`.
  std::function<int64_t()> CompleteUntil;

  /// text: the message's key, optionally followed by a semicolon and the end of the event. Returns false if
  /// the game isn't ready and the message must be sent again.
  bool MessageArrived(const std::string& text);
};
