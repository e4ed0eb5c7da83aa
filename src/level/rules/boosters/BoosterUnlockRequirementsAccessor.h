#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

/// Map position that determines which boosters are locked in a level.
struct BoosterLevelPlace {
  /// Empty for the main path, "shop" for shops.
  std::string Path;
  /// Numbers of the node's levels as text, in order.
  std::vector<std::string> AnalyticsIds;
  /// Position of the level within the node, from 1.
  int LocationIndexInNode = 0;
};

/// Provides the player's progress for unlocking boosters.
class IBoosterUnlockProgress {
 public:
  virtual ~IBoosterUnlockProgress() = default;
  /// Number of the level that unlocks the booster, or 0 if there is none or it isn't known.
  virtual int GetLevelUnlockForBooster(const std::string& boosterId) const = 0;
  /// As text; empty if unknown.
  virtual std::string GetAnalyticsNumberForHighestAchievedNode() const = 0;
  /// Returns whether the player's position on the map and the numbers of the node's levels are known.
  virtual bool KnowsPlace(const BoosterLevelPlace& place) const = 0;
};

/// Appearance of a booster that is offered to the player.
struct BoosterDisplayConfiguration {
  std::string Id;
  bool IsLocked = false;
  /// Name of the picture.
  std::string Icon;
  /// Describes when the booster will be unlocked. May be empty.
  std::string LockedText;
};

/// Determines which boosters are locked in a level, and the texts for locked ones.
class BoosterUnlockRequirementsAccessor {
 public:
  explicit BoosterUnlockRequirementsAccessor(const IBoosterUnlockProgress& progress) : _progress(progress) {}

  int GetUnlockForBooster(const std::string& boosterId) const {
    return _progress.GetLevelUnlockForBooster(boosterId);
  }
  /// Text that tells the player when the booster will be unlocked.
  std::string MakeUnlockText(const std::string& boosterId) const;
  /// position starts at 0. Returns 0 outside the node.
  static int GetNumberOfLevel(const BoosterLevelPlace& place, int position);
  int GetCurrentLevel() const;
  /// Returns the boosters locked by the level, followed by those in `considered` that only a later level
  /// unlocks.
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
