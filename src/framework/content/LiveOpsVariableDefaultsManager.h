#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "framework/content/LiveOpsVariableParser.h"

class BackgroundThreadRunner;
class IDataStore;
class ProfileLoader;

/// Holds the default profiles of all content keys, read from the game's files, and the cached profiles of the
/// last applied change, which persist in the data store. Owned by the content-variable service.
class LiveOpsVariableDefaultsManager {
 public:
  /// Without a loader there are no defaults. Without a thread, texts are parsed on the thread on which they
  /// arrive.
  LiveOpsVariableDefaultsManager(std::shared_ptr<const LiveOpsVariableParser> parser,
                                 std::shared_ptr<ProfileLoader> loader,
                                 std::shared_ptr<BackgroundThreadRunner> asyncThread = nullptr,
                                 std::string defaultsDirectory = "LiveOps/Defaults/");

  /// Loads all defaults and their cached versions. Calls back when all keys have been processed: on the main
  /// thread, or before returning if useAsync is false.
  void Load(IDataStore* dataStore, std::function<void()> callback, bool useAsync);

  /// Makes the profile the key's default, in memory and in its file. For editors.
  void Save(const std::string& key, std::shared_ptr<LiveOpsVariableProfile> profile);

  /// True after the first `Load` has processed all keys.
  bool IsLoaded() const { return _isLoaded; }
  LiveOpsVariableMap Profiles() const;
  LiveOpsVariableMap Cache() const;
  std::shared_ptr<LiveOpsVariableProfile> GetDefaultsProfile(const std::string& key) const;
  /// Returns the cached profile, or else the default one. May be null.
  std::shared_ptr<LiveOpsVariableProfile> GetFallbackProfile(const std::string& key) const;

  void ReplaceCache(LiveOpsVariableMap newCache);
  /// Clears the stored cache. Profiles in memory stay in effect until the next start or change.
  void ClearCache();

  /// For example, "Store.Front" becomes "Store-Front". The file with its default profile is
  /// "Defaults_Store-Front".
  static std::string ConvertKeyToFileName(std::string key);
  static std::string ConvertKeyToDefaultFileName(const std::string& key);
  static std::string ConvertDefaultFileNameToContentName(const std::string& name);

 private:
  void LoadDefault(const std::string& key, const std::optional<std::string>& data);
  void LoadCache(const std::string& key, const std::shared_ptr<LiveOpsVariableProfile>& input);

  std::shared_ptr<const LiveOpsVariableParser> _parser;
  std::shared_ptr<ProfileLoader> _loader;
  std::shared_ptr<BackgroundThreadRunner> _asyncThread;
  std::string _defaultsDirectory;
  IDataStore* _dataStore = nullptr;

  /// Several threads may import at the same time.
  mutable std::mutex _lock;
  LiveOpsVariableMap _profiles;
  LiveOpsVariableMap _cache;
  std::atomic<bool> _isLoaded = false;
};
