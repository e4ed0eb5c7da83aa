#pragma once

#include "service/OnlineRequests.h"

/// Shows reported plays in the running games of developers, which ask for them regularly.
class ReplayRequests {
 public:
  static void Add(OnlineRequests& requests);

  /// For operators, who can open the database: sends the last reported play of `player` to `watcher`. If
  /// `player` is empty, sends any player's last play. If `watcher` is empty, sends it to the player who made
  /// it. Throws OnlineRefusal if there is none.
  static void SendLast(OnlineDatabase& data, const std::string& player, const std::string& watcher);
};
