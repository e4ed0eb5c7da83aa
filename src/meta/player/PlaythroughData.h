#pragma once

#include <memory>
#include <vector>

#include "level/engine/extensions/ReplayLocationProfile.h"

/// Data about the levels played on this device, stored with the account.
class PlaythroughData {
 public:
  /// Null if no level is being played.
  std::shared_ptr<ReplayLocationProfile> StartedPlaythrough;
  /// Oldest first.
  std::vector<ReplayLocationProfile> MostRecentPlaythroughs;
  /// True from the first move of a level until its end.
  bool PlayerCurrentlyInLevelSession = false;
  /// Boosters consumed for the level, to be given back if the player makes no move.
  std::vector<std::string> BoostersTakenAlong;

  void Describe(Fields& fields) {
    fields("StartedPlaythrough", StartedPlaythrough, FieldRule::OmitNone);
    fields("MostRecentPlaythroughs", MostRecentPlaythroughs);
    fields("PlayerCurrentlyInLevelSession", PlayerCurrentlyInLevelSession);
    fields("BoostersTakenAlong", BoostersTakenAlong);
  }
};
