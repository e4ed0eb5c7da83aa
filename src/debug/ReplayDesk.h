#pragma once

#include "sdk/online/OnlineClient.h"

/// Sends reported plays to a device for viewing.
class ReplayDesk : public OnlineClient {
 public:
  explicit ReplayDesk(OnlineStore& store) : OnlineClient(store, "ReplayDesk", {}) {}

  /// Sends the last reported play of `player` to the running games of `watcher`. If `player` is empty, any
  /// player's last play is sent. If `watcher` is empty, it is sent to the player who made it.
  void SendLast(const std::string& player, const std::string& watcher,
                std::function<void(OnlineAnswer<std::monostate>)> answer);
};
