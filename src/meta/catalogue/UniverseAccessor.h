#pragma once

#include <memory>

#include "framework/content/Content.h"
#include "framework/core/Services.h"
#include "framework/threading/AsyncSeries.h"
#include "meta/catalogue/KQUniverseManager.h"
#include "meta/catalogue/MapSettingsProfile.h"

/// Service that provides the catalogue. Owned by the application context.
class UniverseAccessor : public IAsyncInitializable {
 public:
  /// Without a thread, files are parsed on the main thread.
  explicit UniverseAccessor(std::shared_ptr<BackgroundThreadRunner> asyncThread);
  ~UniverseAccessor() override;
  static const UniverseLoader& GetCatalogue() {
    return Services::Need<UniverseAccessor>().GetManager().GetLoader();
  }

  KQUniverseManager& GetManager() const { return *_manager; }
  const MapSettingsProfile& GetSettings() const { return *_settings; }

  void AsyncInitialize(std::function<void()> callback) override;
  /// Only the first call loads the catalogue.
  void LoadManager(bool isSync, std::function<void()> callback);
  /// Reloads the catalogue if downloads have changed it.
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
