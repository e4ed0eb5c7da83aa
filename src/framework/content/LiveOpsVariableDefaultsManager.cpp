/*
 * Reads one default profile per content key through the loader and keeps, beside these defaults, a
 * second map with the profiles of the last change, which is mirrored in the data store. `Load`
 * empties both maps and passes each key's text to `LoadDefault`, which goes on to `LoadCache` if
 * the store has an entry for the key. Until `Load` has received a data store, `ReplaceCache` and
 * `ClearCache` do nothing. `_lock` guards both maps and isn't held while texts are parsed, so
 * imports can overlap.
 */
#include "framework/content/LiveOpsVariableDefaultsManager.h"

#include <algorithm>

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/profiles/ReadingFile.h"
#include "framework/resources/ProfileLoader.h"
#include "framework/storage/IDataStore.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/TaskQueue.h"

namespace {
const Logger logger("LiveOpsVariableDefaultsManager");
const std::string DefaultPrefix = "Defaults_";
}  // namespace

LiveOpsVariableDefaultsManager::LiveOpsVariableDefaultsManager(
    std::shared_ptr<const LiveOpsVariableParser> parser, std::shared_ptr<ProfileLoader> loader,
    std::shared_ptr<BackgroundThreadRunner> asyncThread, std::string defaultsDirectory)
    : _parser(std::move(parser)),
      _loader(std::move(loader)),
      _asyncThread(std::move(asyncThread)),
      _defaultsDirectory(std::move(defaultsDirectory)) {}

void LiveOpsVariableDefaultsManager::Load(IDataStore* dataStore, std::function<void()> callback,
                                          bool useAsync) {
  {
    std::lock_guard lock(_lock);
    _dataStore = dataStore;
    _profiles.Clear();
    _cache.Clear();
  }
  // Without a loader there are no keys, so even an asynchronous call finishes below, before it
  // returns: no import would be left to call back.
  const std::vector<std::string> keys = _loader ? _parser->ContentKeys() : std::vector<std::string>();
  if (!useAsync) {
    for (const std::string& key : keys) {
      LoadDefault(key, _loader->Load(ConvertKeyToDefaultFileName(key), _defaultsDirectory));
    }
  }
  if (!useAsync || keys.empty()) {
    _isLoaded = true;
    SafeInvoke(callback);
    return;
  }
  // Shared by all imports of this call. With three keys the decrements yield 2, 1 and 0, and only
  // the import that gets 0 completes the load, in whichever order the texts arrive.
  const auto left = std::make_shared<std::atomic<size_t>>(keys.size());
  for (const std::string& key : keys) {
    auto onText = [this, key, left, callback](std::optional<std::string> text) {
      auto import = [this, key, left, callback, text = std::move(text)] {
        LoadDefault(key, text);
        if (--*left > 0) return;
        _isLoaded = true;
        TaskQueue::AddTask(callback);
      };
      if (_asyncThread) {
        _asyncThread->Enqueue(std::move(import));
      } else {
        import();
      }
    };
    _loader->LoadAsync(ConvertKeyToDefaultFileName(key), _defaultsDirectory, std::move(onText));
  }
}

/// Never throws, because an asynchronous `Load` would otherwise never call back.
void LiveOpsVariableDefaultsManager::LoadDefault(const std::string& key,
                                                 const std::optional<std::string>& data) {
  const ReadingFile name(ConvertKeyToDefaultFileName(key));
  if (!data) {
    logger.Warn("{0} has only its built-in values: there is no {1}{2}.json", key, _defaultsDirectory,
                ConvertKeyToDefaultFileName(key));
  }
  try {
    // Missing data becomes an empty text, for which the parser returns null. The null is stored
    // too, so that the key is listed in `_profiles` and the service can put a cached profile in
    // its place.
    const auto profile = _parser->ImportContentForKey(key, data.value_or(""));
    {
      std::lock_guard lock(_lock);
      _profiles.Set(key, profile);
    }
    if (_dataStore && _dataStore->Contains(key)) LoadCache(key, profile);
  } catch (const std::exception& error) {
    logger.Error("The content of {0} can't be read: {1}", key, error.what());
  }
}

// Must be called without `_lock`, which it takes itself: a thread can't lock a `std::mutex` twice.
// If the stored text yields no profile, the default is used as the cached one.
void LiveOpsVariableDefaultsManager::LoadCache(const std::string& key,
                                               const std::shared_ptr<LiveOpsVariableProfile>& input) {
  const auto cached = _parser->ImportContentForKey(key, _dataStore->Get(key, ""));
  std::lock_guard lock(_lock);
  _cache.Set(key, cached ? cached : input);
}

LiveOpsVariableMap LiveOpsVariableDefaultsManager::Profiles() const {
  std::lock_guard lock(_lock);
  return _profiles;
}

LiveOpsVariableMap LiveOpsVariableDefaultsManager::Cache() const {
  std::lock_guard lock(_lock);
  return _cache;
}

// Leaves `_cache` alone, so `GetFallbackProfile` still prefers a cached profile of this key.
void LiveOpsVariableDefaultsManager::Save(const std::string& key,
                                          std::shared_ptr<LiveOpsVariableProfile> profile) {
  if (_loader) {
    _loader->Save(ConvertKeyToDefaultFileName(key), _defaultsDirectory,
                  ProfileParser::ExportProfile(*profile, false));
  }
  std::lock_guard lock(_lock);
  _profiles.Set(key, std::move(profile));
}

std::shared_ptr<LiveOpsVariableProfile> LiveOpsVariableDefaultsManager::GetDefaultsProfile(
    const std::string& key) const {
  std::lock_guard lock(_lock);
  return _profiles.Get(key);
}

std::shared_ptr<LiveOpsVariableProfile> LiveOpsVariableDefaultsManager::GetFallbackProfile(
    const std::string& key) const {
  const std::vector<std::string> known = _parser->ContentKeys();
  if (std::ranges::find(known, key) == known.end())
    logger.Error("{0} has only its built-in values: the parser doesn't know this key", key);
  std::lock_guard lock(_lock);
  const auto* cached = _cache.Find(key);
  return cached ? *cached : _profiles.Get(key);
}

void LiveOpsVariableDefaultsManager::ReplaceCache(LiveOpsVariableMap newCache) {
  if (!_dataStore) return;
  // Has to run before `_cache` is replaced, because it takes the keys to remove from the old map.
  // Otherwise, entries that the new map lacks would stay in the store and return with the next
  // `Load`.
  ClearCache();
  for (const auto& [key, profile] : newCache) {
    if (profile) _dataStore->Set(key, ProfileParser::ExportProfile(*profile, true));
  }
  std::lock_guard lock(_lock);
  _cache = std::move(newCache);
}

void LiveOpsVariableDefaultsManager::ClearCache() {
  if (!_dataStore) return;
  for (const std::string& key : Cache().Keys()) _dataStore->Remove(key);
}

std::string LiveOpsVariableDefaultsManager::ConvertKeyToFileName(std::string key) {
  std::ranges::replace(key, '.', '-');
  return key;
}

std::string LiveOpsVariableDefaultsManager::ConvertKeyToDefaultFileName(const std::string& key) {
  return DefaultPrefix + ConvertKeyToFileName(key);
}

// In "Defaults_Store-Front" the only underscore is at index 8, so the rest, "Store-Front", becomes
// "Store.Front". A name with no underscore or with several is returned unchanged.
std::string LiveOpsVariableDefaultsManager::ConvertDefaultFileNameToContentName(const std::string& name) {
  const size_t separator = name.find('_');
  if (separator == std::string::npos || name.find('_', separator + 1) != std::string::npos) return name;
  std::string key = name.substr(separator + 1);
  std::ranges::replace(key, '-', '.');
  return key;
}
