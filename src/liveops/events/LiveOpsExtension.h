#pragma once

#include <vector>

#include "framework/economy/RewardGrant.h"
#include "framework/profiles/ExtendableProfile.h"
#include "liveops/events/LiveOpsEventTracker.h"

/// One ability of an event: a timer, a badge, a reward, a mission, something that it sells. A concrete class
/// declares `static constexpr const char* CLASS_ID`, hands it to this constructor and gets a line in
/// `KQLiveOpsConfig`. Extensions belong to the profile, so they keep nothing of the player.
class LiveOpsExtension : public ExtendableProfile {
 public:
  explicit LiveOpsExtension(const char* classId) { ClassId = classId; }

  /// Of several that could serve, the one with the highest does.
  virtual int GetPriority() const { return 0; }
  virtual bool IsExtensionValid() const = 0;

  // What happens to an event that has a timer. The tracker's data is the player's record of it.

  /// The event is about to start; the key is that of its record. May put a record of its own into the
  /// tracker. False: it doesn't start.
  virtual bool GenerateEvent(const std::string& key, LiveOpsEventTracker& tracker) {
    tracker.Data = nullptr;
    return true;
  }
  virtual void StartEvent(LiveOpsEventTracker& tracker) {}
  /// Each second.
  virtual void UpdateEvent(LiveOpsEventTracker& tracker) {}
  virtual void EndEvent(LiveOpsEventTracker& tracker) {}
};

/// An extension that has something to give.
class IRewardableMessageExtension {
 public:
  virtual ~IRewardableMessageExtension() = default;
  /// What the player would get now.
  virtual std::vector<RewardGrant> GetRewards(const LiveOpsEventTracker& tracker) const = 0;
  /// The same, and it counts as taken. The caller gives it to the player, before anything can be saved.
  virtual std::vector<RewardGrant> GrantRewards(const LiveOpsEventTracker& tracker) = 0;
};
