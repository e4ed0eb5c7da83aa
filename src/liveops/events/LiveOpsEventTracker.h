#pragma once

#include <memory>

#include "framework/content/LiveOpsEventIdentifier.h"

class LiveOpsEventData;
class LiveOpsEventProfile;

/// An event in play, as it is handed to its extensions, prompts and actions. Never kept for long: the
/// player's record is exchanged whenever the game synchronises.
class LiveOpsEventTracker {
 public:
  LiveOpsEventIdentifier Id;
  /// Never null.
  std::shared_ptr<LiveOpsEventProfile> Profile;
  /// Null for an event that leaves no trace with the player, and for one that isn't running.
  std::shared_ptr<LiveOpsEventData> Data;

  explicit LiveOpsEventTracker(LiveOpsEventIdentifier id,
                               std::shared_ptr<LiveOpsEventProfile> profile = nullptr,
                               std::shared_ptr<LiveOpsEventData> data = nullptr);
};
