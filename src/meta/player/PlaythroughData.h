#pragma once

#include <memory>
#include <vector>

#include "level/engine/extensions/ReplayLocationProfile.h"

/// What the account keeps of the levels played on this device.
class PlaythroughData {
 public:
  /// Null unless a level is played.
  std::shared_ptr<ReplayLocationProfile> StartedPlaythrough;
  /// Oldest first.
  std::vector<ReplayLocationProfile> MostRecentPlaythroughs;
  /// From the first move of a level to its end.
  bool PlayerCurrentlyInLevelSession = false;
  /// What the player took along into the level and hasn't used yet: up to the first move.
  std::vector<std::string> BoostersTakenAlong;

  void Describe(Fields& fields) {
    fields("StartedPlaythrough", StartedPlaythrough, FieldRule::OmitNone);
    fields("MostRecentPlaythroughs", MostRecentPlaythroughs);
    fields("PlayerCurrentlyInLevelSession", PlayerCurrentlyInLevelSession);
    fields("BoostersTakenAlong", BoostersTakenAlong);
  }
};
