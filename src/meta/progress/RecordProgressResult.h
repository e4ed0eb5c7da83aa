#pragma once

#include <memory>
#include <optional>
#include <string>

#include "meta/catalogue/NodeLocation.h"

class WorldProfile;

/// Changes on the map caused by winning a level.
struct RecordProgressResult {
  bool WasFirstTimeNextLinearPathNodeUnlocked = false;
  std::optional<NodeLocation> UnlockedShop;
  std::optional<NodeLocation> CompletedShop;
  /// Stars gained over the player's previous best.
  int StarsJustEarned = 0;
  int PreviousScore = 0;
  int PreviousStars = 0;
};

/// Stars in the levels of a world.
struct MainPathStarsInfoForWorld {
  int CompletedSoFar = 0;
  int TotalPossible = 0;
  std::shared_ptr<const ::WorldProfile> WorldProfile;

  bool HasAllStars() const { return CompletedSoFar >= TotalPossible; }
  /// For example "17/30".
  std::string GetDisplayFraction() const {
    return std::to_string(CompletedSoFar) + "/" + std::to_string(TotalPossible);
  }
};
