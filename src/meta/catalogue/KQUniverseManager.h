#pragma once

#include <memory>
#include <optional>
#include <string>

#include "meta/catalogue/UniverseManager.h"

/// Shortens a universe to the last playable level.
class UniverseLimiter {
 public:
  explicit UniverseLimiter(const std::string& maxLevelId);

  /// Empty without a limit.
  const std::string& UniverseId() const { return _maxNodeLocation.Universe; }
  /// Returns a shortened copy of the limited universe, created only once. Returns other universes unchanged.
  std::shared_ptr<UniverseProfile> LimitedUniverse(std::shared_ptr<UniverseProfile> universe);

 private:
  NodeLocation _maxNodeLocation;
  std::shared_ptr<UniverseProfile> _limited;
};

/// Manages this game's catalogue and levels.
class KQUniverseManager : public UniverseManager {
 public:
  explicit KQUniverseManager(std::shared_ptr<BackgroundThreadRunner> asyncThread);

  /// Returns the active universe up to its limit, or null before the catalogue is loaded.
  std::shared_ptr<UniverseProfile> GetUniverse();
  /// Theme of the node's world, which selects its art and music. Empty if unknown.
  std::string GetThemeOf(const NodeProfile* node);
  /// Returns whether the active universe has this node and it isn't beyond the last playable level. Ignores
  /// `location.Universe`.
  bool IsOnTheMap(const NodeLocation& location);
  std::shared_ptr<LevelProfile> MakeDefaultLevelProfile() const override;
  std::optional<LevelLocation> GetLocationForDisplayNumber(const std::string& universeId, int number) const;
  std::optional<LevelLocation> GetLocationForLevelIdentifier(const std::string& uniqueId) const;
  /// Reads the catalogue entry synchronously. Returns null if there is none.
  MiniLevelPtr BuildMini(const std::string& uniqueId) const;
  /// For example "Level 12". Empty until the level's entry is loaded.
  static std::string GetLevelDescriptionForSelection(const LevelSelection* selection);
  static std::string GetAnalyticsNumberForSelection(const LevelSelection* selection);
  static std::string GetAnalyticsNumberForLevel(const NodeProfile* node, int numberInNode);

 private:
  std::optional<UniverseLimiter> _limiter;
};
