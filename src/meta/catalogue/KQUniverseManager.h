#pragma once

#include <memory>
#include <optional>
#include <string>

#include "meta/catalogue/UniverseManager.h"

/// Cuts a universe after the last level that can be played.
class UniverseLimiter {
 public:
  explicit UniverseLimiter(const std::string& maxLevelId);

  /// Empty: there is no limit.
  const std::string& UniverseId() const { return _maxNodeLocation.Universe; }
  /// The cut copy is made once.
  std::shared_ptr<UniverseProfile> LimitedUniverse(std::shared_ptr<UniverseProfile> universe);

 private:
  NodeLocation _maxNodeLocation;
  std::shared_ptr<UniverseProfile> _limited;
};

/// The manager of this game's catalogue and levels.
class KQUniverseManager : public UniverseManager {
 public:
  explicit KQUniverseManager(std::shared_ptr<BackgroundThreadRunner> asyncThread);

  /// The universe that is played, up to its limit. Null before the catalogue is loaded.
  std::shared_ptr<UniverseProfile> GetUniverse();
  /// The name that the look and the music of the node's world have; empty when it isn't known.
  std::string GetThemeOf(const NodeProfile* node);
  /// False beyond the limit.
  bool IsOnTheMap(const NodeLocation& location);
  std::shared_ptr<LevelProfile> MakeDefaultLevelProfile() const override;
  std::optional<LevelLocation> GetLocationForDisplayNumber(const std::string& universeId, int number) const;
  std::optional<LevelLocation> GetLocationForLevelIdentifier(const std::string& uniqueId) const;
  /// At once, from its file; null when there is none.
  MiniLevelPtr BuildMini(const std::string& uniqueId) const;
  /// As "LEVEL 12"; empty while the level's entry isn't loaded.
  static std::string GetLevelDescriptionForSelection(const LevelSelection* selection);
  static std::string GetAnalyticsNumberForSelection(const LevelSelection* selection);
  static std::string GetAnalyticsNumberForLevel(const NodeProfile* node, int numberInNode);

 private:
  std::optional<UniverseLimiter> _limiter;
};
