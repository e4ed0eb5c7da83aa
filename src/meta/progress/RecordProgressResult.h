#pragma once

#include <memory>
#include <optional>
#include <string>

#include "meta/catalogue/NodeLocation.h"

class WorldProfile;

/// What a won level changed on the map.
struct RecordProgressResult {
  bool WasFirstTimeNextLinearPathNodeUnlocked = false;
  std::optional<NodeLocation> UnlockedShop;
  std::optional<NodeLocation> CompletedShop;
  /// More than the level had.
  int StarsJustEarned = 0;
  int PreviousScore = 0;
  int PreviousStars = 0;
};

/// The stars of a world's levels.
struct MainPathStarsInfoForWorld {
  int CompletedSoFar = 0;
  int TotalPossible = 0;
  std::shared_ptr<const ::WorldProfile> WorldProfile;

  bool HasAllStars() const { return CompletedSoFar >= TotalPossible; }
  /// As "17/30".
  std::string GetDisplayFraction() const {
    return std::to_string(CompletedSoFar) + "/" + std::to_string(TotalPossible);
  }
};
