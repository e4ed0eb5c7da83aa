#pragma once

/// Event keys that live events and content variables share.
struct LiveOpsAnalytics {
  struct Events {
    static constexpr const char* MessagesFailure = "messages_failed";
  };
};
