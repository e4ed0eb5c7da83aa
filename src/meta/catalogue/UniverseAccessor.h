#pragma once

#include <memory>
#include <optional>
#include <string>

#include "framework/content/Content.h"
#include "framework/core/Services.h"
#include "framework/threading/AsyncSeries.h"
#include "meta/catalogue/UniverseManager.h"

/// The map's remotely set switches.
class MapSettingsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "MapSettingsProfile";
  static constexpr const char* ContentVariableKey = "Map.Settings";

  /// The last level that can be played, as an exported location; empty for all.
  std::string MaxLevelId;
  bool IceCreamShopsAreActive = false;
  bool HardLevelIndicatorsAreActive = false;

  MapSettingsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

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

/// The service that holds the catalogue. Owned by the application context.
class UniverseAccessor : public IAsyncInitializable {
 public:
  /// Becomes the instance. Without a thread, files are parsed on the main one.
  explicit UniverseAccessor(std::shared_ptr<BackgroundThreadRunner> asyncThread);
  ~UniverseAccessor() override;
  /// Null before there is one.
  static const UniverseLoader* GetCatalogue() {
    auto* accessor = Services::Get<UniverseAccessor>();
    return accessor ? &accessor->GetManager().GetLoader() : nullptr;
  }

  KQUniverseManager& GetManager() const { return *_manager; }
  const MapSettingsProfile& GetSettings() const { return *_settings; }

  void AsyncInitialize(std::function<void()> callback) override;
  /// Only the first call loads.
  void LoadManager(bool isSync, std::function<void()> callback);
  /// Reads the catalogue anew when there was a change.
  void ApplyDownloadedContent(bool didChange, std::function<void()> callback);

  bool AreIceCreamShopsActive() const;
  bool ShouldShowHardLevelIndicator(const KQMiniLevelProfile* level, bool ignoreVariable) const;
  void GetGlobalData(UniverseManager::GlobalAction callback) const;

 private:
  void LoadUniversesAsync(std::function<void()> callback);

  std::unique_ptr<KQUniverseManager> _manager;
  Content<MapSettingsProfile> _settings;
  bool _isInitialized = false;
};
