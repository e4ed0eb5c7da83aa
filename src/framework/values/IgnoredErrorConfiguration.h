/*
 * Decides whether an error is an expected one by searching its text for a fixed list of fragments.
 */
#pragma once

#include <string_view>

/// Expected back-end errors, such as timeouts. Logged as warnings and not reported as crashes.
class IgnoredErrorConfiguration {
 public:
  static constexpr std::string_view Ignore[] = {
      "Stale touch detected!",
      "merge required",
      "{\"error\":\"timeout\"}",
      "timeout",
      "timed out",
      "gamesparks is not available",
      "gamesparks user is not authenticated",
      "The session has been invalidated because the user changed their password or Facebook has changed the "
      "session "
      "for security reasons",
  };

  static bool ShouldIgnoreError(std::string_view error) {
    for (std::string_view fragment : Ignore) {
      // A fragment may stand anywhere, but case counts: "Request timeout after 5 s" matches,
      // "Timeout" doesn't.
      if (error.find(fragment) != std::string_view::npos) return true;
    }
    return false;
  }
};
