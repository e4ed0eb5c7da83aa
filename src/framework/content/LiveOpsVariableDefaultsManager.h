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

/// Holds the default profile of every content key, read from the game's files,
/// and the cached profiles of the last change that was applied, which the data
/// store keeps across restarts. Owned by the content-variable service.
class LiveOpsVariableDefaultsManager {
 public:
  /// Without a loader there are no defaults; without a thread, texts are read
  /// where they arrive.
  LiveOpsVariableDefaultsManager(std::shared_ptr<const LiveOpsVariableParser> parser,
                                 std::shared_ptr<ProfileLoader> loader,
                                 std::shared_ptr<BackgroundThreadRunner> asyncThread = nullptr,
                                 std::string defaultsDirectory = "LiveOps/Defaults/");

  /// Reads all defaults, and what the store has cached for them. Calls back
  /// once every key has been tried: on the main thread, or before it returns
  /// when not asynchronous.
  void Load(IDataStore* dataStore, std::function<void()> callback, bool useAsync);

  /// Makes the profile the default of the key, in memory and in its file. For editors.
  void Save(const std::string& key, std::shared_ptr<LiveOpsVariableProfile> profile);

  /// Every key has been tried.
  bool IsLoaded() const { return _isLoaded; }
  LiveOpsVariableMap Profiles() const;
  LiveOpsVariableMap Cache() const;
  std::shared_ptr<LiveOpsVariableProfile> GetDefaultsProfile(const std::string& key) const;
  /// What is in effect: the cached profile, else the default one. May be null.
  std::shared_ptr<LiveOpsVariableProfile> GetFallbackProfile(const std::string& key) const;

  void ReplaceCache(LiveOpsVariableMap newCache);
  /// Clears what is stored; what is in memory stays in effect until the next
  /// start or change.
  void ClearCache();

  /// "Store.Front" is kept in the file "Defaults_Store-Front".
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

  /// Several workers may import at the same time.
  mutable std::mutex _lock;
  LiveOpsVariableMap _profiles;
  LiveOpsVariableMap _cache;
  std::atomic<bool> _isLoaded = false;
};
