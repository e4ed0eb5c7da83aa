#pragma once

#include <memory>

#include "framework/content/LiveOpsEventIdentifier.h"

class LiveOpsEventData;
class LiveOpsEventProfile;

/// An event with the player's record, as passed to extensions, prompts and actions. Don't keep it, since
/// syncs replace the record.
class LiveOpsEventTracker {
 public:
  LiveOpsEventIdentifier Id;
  /// Never null.
  std::shared_ptr<LiveOpsEventProfile> Profile;
  /// Null if the event has no record or isn't running.
  std::shared_ptr<LiveOpsEventData> Data;

  explicit LiveOpsEventTracker(LiveOpsEventIdentifier id,
                               std::shared_ptr<LiveOpsEventProfile> profile = nullptr,
                               std::shared_ptr<LiveOpsEventData> data = nullptr);
};
