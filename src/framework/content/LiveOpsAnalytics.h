#pragma once

/// Keys of analytics events sent for both live-ops events and content variables.
struct LiveOpsAnalytics {
  struct Events {
    static constexpr const char* MessagesFailure = "messages_failed";
  };
};
