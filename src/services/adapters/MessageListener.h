#pragma once

#include <functional>
#include <string>
#include <vector>

#include "meta/account/AccountData.h"

/// Hears the messages of the live-ops service and hands them to whoever turns them into events. Owned by the
/// application context. Main thread.
class MessageListener {
 public:
  /// Every message of this run that could be read, oldest first.
  static inline std::vector<LiveOpsInputData> MessageLog;

  /// Set by the manager of events.
  std::function<void(const LiveOpsInputData& message)> Queue;

  /// As "variant_event_content; end of the event". False: it came too early and has to come again.
  bool MessageArrived(const std::string& text);
};
