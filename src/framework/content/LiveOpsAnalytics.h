#pragma once

/// Event keys shared by live events and content variables.
struct LiveOpsAnalytics {
  struct Events {
    static constexpr const char* MessagesFailure = "messages_failed";
  };
};
