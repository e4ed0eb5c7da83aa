#pragma once

#include "sdk/online/OnlineClient.h"

/// Sends reported plays to a device for viewing.
class ReplayDesk : public OnlineClient {
 public:
  explicit ReplayDesk(OnlineStore& store) : OnlineClient(store, "ReplayDesk", {}) {}

  /// Sends the last play of the player, or of any player, to the running games of `watcher`. Empty: to the
  /// player's own games.
  void SendLast(const std::string& player, const std::string& watcher,
                std::function<void(OnlineAnswer<std::monostate>)> answer);
};
