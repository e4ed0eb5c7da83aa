#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

/// Where a level stands on the map, as far as its boosters depend on it.
struct BoosterLevelPlace {
  /// The path of the map that the node belongs to.
  std::string Path;
  /// The numbers of the node's levels, as text, in order.
  std::vector<std::string> AnalyticsIds;
  /// The level's place in the node, from 1.
  int LocationIndexInNode = 0;
};

/// What the locks need to know about the player and the map. The level catalogue and the player's progress
/// answer it.
class IBoosterUnlockProgress {
 public:
  virtual ~IBoosterUnlockProgress() = default;
  /// The number of the level that unlocks the booster; 0 when none does or it isn't known.
  virtual int GetLevelUnlockForBooster(const std::string& boosterId) const = 0;
  /// As text; empty when it isn't known.
  virtual std::string GetAnalyticsNumberForHighestAchievedNode() const = 0;
  /// The map, the settings and the player's progress are there, and the map has the player's node and this
  /// one.
  virtual bool KnowsPlace(const BoosterLevelPlace& place) const = 0;
};

/// A booster as the player sees it offered.
struct BoosterDisplayConfiguration {
  std::string Id;
  bool IsLocked = false;
  /// The name of the picture.
  std::string Icon;
  /// When it will be unlocked; may be empty.
  std::string LockedText;
};

/// Decides which boosters are locked for a level, and how a locked one is labelled.
class BoosterUnlockRequirementsAccessor {
 public:
  explicit BoosterUnlockRequirementsAccessor(const IBoosterUnlockProgress& progress) : _progress(progress) {}

  int GetUnlockForBooster(const std::string& boosterId) const {
    return _progress.GetLevelUnlockForBooster(boosterId);
  }
  /// When it opens, for the player.
  std::string MakeUnlockText(const std::string& boosterId) const;
  /// The position counts from 0; 0 outside of the node.
  static int GetNumberOfLevel(const BoosterLevelPlace& place, int position);
  int GetCurrentLevel() const;
  /// Those that the level locks, then those of the considered ones that the player hasn't unlocked.
  std::vector<std::string> GetLockedBoosters(const std::optional<BoosterLevelPlace>& place,
                                             const std::vector<std::string>& lockedByLevel,
                                             const std::vector<std::string>& considered) const;
  std::vector<BoosterDisplayConfiguration> MakeBoosterDisplayConfigurations(
      const std::vector<std::string>& ids, const std::vector<std::string>& locked,
      const std::optional<BoosterLevelPlace>& place,
      const std::function<std::string(const std::string& id)>& getIcon) const;

 private:
  std::string MakeLockedText(const std::string& id, const std::optional<BoosterLevelPlace>& place) const;

  const IBoosterUnlockProgress& _progress;
};
