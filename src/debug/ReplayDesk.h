#pragma once

#include "sdk/online/OnlineClient.h"

/// Sends plays that games have reported to where they can be watched.
class ReplayDesk : public OnlineClient {
 public:
  explicit ReplayDesk(OnlineStore& store) : OnlineClient(store, "ReplayDesk", {}) {}

  /// The last one of that player, or of anybody, to the running games of `watcher`; empty: of who played it.
  void SendLast(const std::string& player, const std::string& watcher,
                std::function<void(OnlineAnswer<std::monostate>)> answer);
};
