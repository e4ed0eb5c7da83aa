/*
 * Starts and reloads the level catalogue through a universe manager it owns, and answers questions
 * about the map from the settings and the debug switches. The first load goes through LoadManager.
 * ApplyDownloadedContent starts later ones, without that method's check for repeated calls.
 */
#include "meta/catalogue/UniverseAccessor.h"

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"

namespace {
const Logger logger("UniverseAccessor");
}

UniverseAccessor::UniverseAccessor(std::shared_ptr<BackgroundThreadRunner> asyncThread)
    : _manager(std::make_unique<KQUniverseManager>(std::move(asyncThread))) {}

UniverseAccessor::~UniverseAccessor() = default;

void UniverseAccessor::AsyncInitialize(std::function<void()> callback) {
  LoadManager(false, std::move(callback));
}

void UniverseAccessor::LoadManager(bool isSync, std::function<void()> callback) {
  // The flag is set before the load begins, so a second call runs its callback at once, even while
  // the first load is still under way.
  if (std::exchange(_isInitialized, true)) return SafeInvoke(callback);
  if (!isSync) return LoadUniversesAsync(std::move(callback));
  _manager->LoadUniverses();
  SafeInvoke(callback);
}

void UniverseAccessor::LoadUniversesAsync(std::function<void()> callback) {
  logger.Debug("Loading Universes Async");
  // The list is used as complete file names, so the prefix belongs in it. The mode stays on for
  // later loads.
  _manager->UseLazyUniverseMode(true, {std::string("Universe_") + KQConstants::MAIN_UNIVERSE_KEY});
  _manager->LoadUniversesAsync(std::move(callback), false);
}

void UniverseAccessor::ApplyDownloadedContent(bool didChange, std::function<void()> callback) {
  if (!didChange) return SafeInvoke(callback);
  LoadUniversesAsync(std::move(callback));
}

bool UniverseAccessor::AreIceCreamShopsActive() const {
  return _settings->IceCreamShopsAreActive || DeviceInfo::ShowDebug();
}

bool UniverseAccessor::ShouldShowHardLevelIndicator(const KQMiniLevelProfile* level,
                                                    bool ignoreVariable) const {
  // This check comes first, so even `ignoreVariable` can't mark a level that isn't hard.
  if (!level || !level->IsHardLevel) return false;
  if (ignoreVariable || _settings->HardLevelIndicatorsAreActive) return true;
  return DeviceInfo::ShowDebug() && KQConstants::Debugging::Debug_ForceDisplayHardLevelIndicators;
}

void UniverseAccessor::GetGlobalData(UniverseManager::GlobalAction callback) const {
  _manager->MakeGlobalProfileAsync(std::move(callback));
}
