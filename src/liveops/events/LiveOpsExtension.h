#pragma once

#include <vector>

#include "framework/economy/RewardGrant.h"
#include "framework/profiles/ExtendableProfile.h"
#include "liveops/events/LiveOpsEventTracker.h"

/// A part of an event, such as a timer, badge, reward, mission or product. Classes that event files use
/// declare `static constexpr const char* CLASS_ID`, pass it to this constructor and need a line in
/// `KQLiveOpsConfig`. Part of the event's profile, so it must not store the player's state.
class LiveOpsExtension : public ExtendableProfile {
 public:
  explicit LiveOpsExtension(const char* classId) { ClassId = classId; }

  /// If several extensions are possible, the one with the highest priority is used.
  virtual int GetPriority() const { return 0; }
  virtual bool IsExtensionValid() const = 0;

  // Only called for events that store a record (`IsPremiumEvent`).

  /// Called before the event starts, with the key of its record. May set tracker.Data to a record of a
  /// subclass; the remaining extensions aren't called then. Return false to prevent the start.
  virtual bool GenerateEvent(const std::string& key, LiveOpsEventTracker& tracker) {
    tracker.Data = nullptr;
    return true;
  }
  virtual void StartEvent(LiveOpsEventTracker& tracker) {}
  /// Called every second.
  virtual void UpdateEvent(LiveOpsEventTracker& tracker) {}
  virtual void EndEvent(LiveOpsEventTracker& tracker) {}
};

/// Interface of extensions with rewards.
class IRewardableMessageExtension {
 public:
  virtual ~IRewardableMessageExtension() = default;
  /// Returns the next rewards, which may not be due yet. Empty if all were granted.
  virtual std::vector<RewardGrant> GetRewards(const LiveOpsEventTracker& tracker) const = 0;
  /// Returns the next rewards if they are due, and marks one-time rewards as granted. The caller must grant
  /// them before the next save.
  virtual std::vector<RewardGrant> GrantRewards(const LiveOpsEventTracker& tracker) = 0;
};
