#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/resources/ProfileLoader.h"
#include "level/engine/profiles/LevelProfileParser.h"
#include "meta/catalogue/UniverseLoader.h"
#include "meta/catalogue/UniverseSelector.h"

class BackgroundThreadRunner;

/// Reads the catalogue and the levels. Worlds are loaded at the start, the catalogue entries of their levels
/// when a world is needed, and boards when a level is played. Active data is only changed on the main thread.
/// Owned by the `UniverseAccessor`.
class UniverseManager {
 public:
  using Action = std::function<void()>;
  using UniversePtr = UniverseLoader::UniversePtr;
  using WorldPtr = UniverseLoader::WorldPtr;
  using NodePtr = UniverseLoader::NodePtr;
  using LevelAction = std::function<void(std::shared_ptr<LevelProfile>)>;
  using GlobalAction = std::function<void(std::shared_ptr<RequiredLevelDataProfile>)>;

  virtual ~UniverseManager() = default;

  UniverseLoader& GetLoader() const { return *UniLoader; }
  UniverseSelector& GetSelector() const { return *UniSelector; }

  /// If isLazy is set, `LoadUniversesAsync` only loads the given universe files. Their names include the
  /// prefix.
  void UseLazyUniverseMode(bool isLazy, const std::vector<std::string>& fileNames = {});
  /// Loads all universes, worlds and catalogue entries of levels synchronously.
  virtual void LoadUniverses();
  void LoadUniversesAsync(Action completion, bool doesLoadMinis);
  void LoadUniverseSetAsync(const std::vector<std::string>& fileNames, Action completion, bool doesLoadMinis);
  void LoadUniverseAsync(UniversePtr universe, Action completion, bool doesLoadMinis);
  /// Loads the catalogue entries of the world's levels. If all are loaded, only calls the completion, unless
  /// reloadEvenIfExists is set.
  void LoadWorldAsync(WorldPtr world, Action completion, bool reloadEvenIfExists);

  /// Returns null if the file is missing or invalid, or if the id isn't a plain name.
  std::shared_ptr<LevelProfile> MakeLevelProfile(const std::string& uniqueId,
                                                 std::shared_ptr<const SessionSetup> setup) const;
  void MakeLevelProfileAsync(const std::string& uniqueId, std::shared_ptr<const SessionSetup> setup,
                             LevelAction completion) const;
  /// Loads the level of the active selection, or a default level.
  void GetActiveLevelProfile(LevelAction completion) const;
  virtual std::shared_ptr<LevelProfile> MakeDefaultLevelProfile() const = 0;
  std::shared_ptr<RequiredLevelDataProfile> MakeGlobalProfile() const;
  void MakeGlobalProfileAsync(GlobalAction completion) const;
  std::shared_ptr<BoardFactory> GetFactoryForSessionSetup(const SessionSetup* setup) const {
    return LevelParser->GetFactoryForSessionSetup(setup);
  }

  UniverseSelector::SelectionPtr SelectLevel(const NodeLocation& location, const std::string& uniqueId,
                                             std::shared_ptr<const SessionSetup> setup,
                                             const UniverseSelector::Type& type = {});
  UniverseSelector::SelectionPtr SelectLevel(NodePtr node, const std::string& uniqueId,
                                             std::shared_ptr<const SessionSetup> setup,
                                             const UniverseSelector::Type& type = {});

  const UniverseKey& GetKey() const { return Key; }
  const std::vector<std::string>& GetAllAvailableUniverseIds() const { return Key.Ids; }

  // For editors. Universes, worlds and levels are only written if they have changed.
  void AddUniverse(UniversePtr universe);
  void RemoveUniverse(const UniversePtr& universe, bool removeFile);
  void SaveUniverseKey();
  void SaveNode(const NodePtr& node, bool changeFileVersion, bool shouldSaveWorld, bool levelDidChange,
                const std::string& useOnlyUniqueId, const NodeProfile* lastSavedNode);
  void SaveUniverses(bool changeFileVersion);
  virtual bool AllowVersioningOnNode(const NodeProfile& node) const;

 protected:
  std::unique_ptr<UniverseLoader> UniLoader;
  std::unique_ptr<UniverseSelector> UniSelector;
  const LevelProfileParser* LevelParser = nullptr;
  std::shared_ptr<GlobalProfileParser> GlobalParser;
  std::shared_ptr<ProfileLoader> GlobalLoader;
  /// Reads only shipped files, as a fallback for invalid downloads.
  std::shared_ptr<ProfileLoader> ShippedLoader;
  /// Null: files are parsed on the main thread.
  std::shared_ptr<BackgroundThreadRunner> AsyncThread;
  std::string UniverseKeyName, UniversePrefix, UniversePath;
  std::string WorldPrefix, MiniPrefix, LevelPrefix, LevelPath;
  std::string GlobalName, GlobalPath;

  /// Returns whether the id is safe as part of a file name. Ids from recordings, previews and downloads must
  /// not refer to other folders.
  static bool IsPlainName(const std::string& id);

 private:
  void RunOnThread(Action action) const;
  void LoadAsyncThread(const std::string& fileName, const std::string& folder,
                       std::function<void(const ProfileLoader::Text&)> completion) const;
  void LoadSetAsyncThread(const std::vector<std::string>& fileNames, const std::string& folder,
                          std::function<void(const ProfileLoader::TextSet&)> completion) const;
  UniverseKey ReadKey(const ProfileLoader::Text& text) const;
  static std::vector<std::string> WithPrefix(const std::string& prefix, const std::vector<std::string>& ids);
  std::vector<WorldPtr> AddWorlds(UniverseProfile& universe, const ProfileLoader::TextSet& texts) const;
  std::vector<UniversePtr> ReadUniverses(ProfileLoader& loader,
                                         const std::vector<std::string>& fileNames) const;
  void TakeOver(const std::vector<UniversePtr>& universes, const std::vector<std::string>& fileNames) const;
  MiniLevelList ReadLevels(const ProfileLoader::TextSet& texts, const std::string& debugNames) const;
  static void ConnectLevels(NodeProfile& node, const MiniLevelList& levels);
  std::shared_ptr<LevelProfile> ParseLevel(const std::string& text,
                                           std::shared_ptr<const SessionSetup> setup) const;
  void SaveWorld(WorldProfile& world);

  bool _shouldLazyLoadUniverses = false;
  std::vector<std::string> _bypassLazyLoadUniverses;
  UniverseKey Key;
};
