/*
 * Reads the catalogue in stages: the key names the universes, a universe names its worlds, and the
 * nodes of a world name their levels. The async path chains these stages by callbacks. Files are
 * parsed on AsyncThread if there is one, counters wait for parallel loads, and queued tasks hand
 * over the results. New universes are built apart from the active ones and replace them at the
 * end, through TakeOver or directly in LoadUniverses. Other methods load single levels and global
 * data, or write edited nodes, worlds and universes back and raise version numbers.
 */
#include "meta/catalogue/UniverseManager.h"

#include <algorithm>
#include <atomic>

#include "context/StepTimes.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/profiles/ReadingFile.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/TaskQueue.h"

namespace {

const Logger logger("UniverseManager");

/// Returns the file names for log messages, one per line.
std::string NameLines(const std::string& prefix, const std::vector<std::string>& ids, size_t count) {
  std::string lines;
  // `count` may be smaller than the number of ids but not larger, because ids[i] is read
  // unchecked. AddWorlds uses this to name just the worlds before a gap.
  for (size_t i = 0; i < count; ++i) lines += (i == 0 ? "" : "\n") + prefix + ids[i];
  return lines;
}

/// Returns a function that runs the action at its `count`-th call.
std::function<void()> AfterCalls(size_t count, std::function<void()> action) {
  // Shared, because copies of the returned function must count together, and atomic, because they
  // may be called on different threads. With a count of 0 the first call would wrap around and the
  // action wouldn't run, so callers handle empty lists themselves.
  auto missing = std::make_shared<std::atomic<size_t>>(count);
  return [missing, action = std::move(action)] {
    if (--*missing == 0) action();
  };
}

}  // namespace

bool UniverseManager::IsPlainName(const std::string& id) {
  // Ids become parts of file names, so separators and ".." are refused to keep each file in its
  // folder. This also refuses a name such as "a..b".
  return !id.empty() && id.find_first_of("/\\") == std::string::npos && id.find("..") == std::string::npos;
}

void UniverseManager::UseLazyUniverseMode(bool isLazy, const std::vector<std::string>& fileNames) {
  _shouldLazyLoadUniverses = isLazy;
  // An empty list keeps the names set before. LoadUniverses ignores this mode and reads all
  // universes of the key.
  if (isLazy && !fileNames.empty()) _bypassLazyLoadUniverses = fileNames;
}

void UniverseManager::RunOnThread(Action action) const {
  if (AsyncThread) {
    AsyncThread->Enqueue(std::move(action));
  } else {
    // Without a thread the action runs at once in the caller, so it may finish before this method
    // returns.
    action();
  }
}

void UniverseManager::LoadAsyncThread(const std::string& fileName, const std::string& folder,
                                      std::function<void(const ProfileLoader::Text&)> completion) const {
  // The callback uses `this`, so the manager must outlive its pending loads. The text is moved
  // into the task, which owns it until the completion has run.
  GlobalLoader->LoadAsync(fileName, folder,
                          [this, completion = std::move(completion)](ProfileLoader::Text text) {
                            RunOnThread([completion, text = std::move(text)] { completion(text); });
                          });
}

void UniverseManager::LoadSetAsyncThread(
    const std::vector<std::string>& fileNames, const std::string& folder,
    std::function<void(const ProfileLoader::TextSet&)> completion) const {
  GlobalLoader->LoadSetAsync(fileNames, folder,
                             [this, completion = std::move(completion)](ProfileLoader::TextSet texts) {
                               RunOnThread([completion, texts = std::move(texts)] { completion(texts); });
                             });
}

std::vector<std::string> UniverseManager::WithPrefix(const std::string& prefix,
                                                     const std::vector<std::string>& ids) {
  std::vector<std::string> names;
  for (const std::string& id : ids) {
    if (!IsPlainName(id)) logger.Error("'{}{}' is no name of a file", prefix, id);
    // A refused id still gets an entry, the bare prefix. Otherwise the later texts would move up
    // and be matched with the wrong ids.
    names.push_back(IsPlainName(id) ? prefix + id : prefix);
  }
  return names;
}

UniverseKey UniverseManager::ReadKey(const ProfileLoader::Text& text) const {
  const auto key = text ? ProfileParser::ImportProfile<UniverseKey>(*text) : nullptr;
  if (!key)
    logger.Error("the catalogue's key {}{} is missing or can't be read", UniversePath, UniverseKeyName);
  // A default key lets the load go on, so the completion of an async load is still reached.
  return key ? *key : UniverseKey();
}

std::vector<UniverseManager::WorldPtr> UniverseManager::AddWorlds(UniverseProfile& universe,
                                                                  const ProfileLoader::TextSet& texts) const {
  // Expects one text per world id, in the same order. With the worlds A, B, a missing one and D,
  // only A and B are imported and the universe is marked as cut short.
  const auto missing = std::ranges::find_if(texts, [](const auto& text) { return !text; });
  // Only the texts before the gap are passed on, because KQUniverseLoader would return nothing for
  // a set with a gap.
  std::vector<WorldPtr> worlds = UniLoader->ImportWorldProfileSet(
      ProfileLoader::TextSet(texts.begin(), missing),
      NameLines(WorldPrefix, universe.WorldUniqueIds, missing - texts.begin()));
  // Worlds after a missing one are left out, because their numbers would be wrong.
  worlds.erase(std::find(worlds.begin(), worlds.end(), nullptr), worlds.end());
  // Covers both a missing file and one that can't be read. The number of worlds kept is also the
  // index of the first lost one, which the warning uses.
  universe.IsCutShort = worlds.size() < texts.size();
  if (universe.IsCutShort) {
    logger.Warn("the universe '{}' ends before its world '{}', which is missing or can't be read",
                universe.Id, universe.WorldUniqueIds[worlds.size()]);
  }
  // Cleared only after the warning has read the lost id. No id of a world that was left out stays
  // in the list.
  universe.WorldUniqueIds.clear();
  for (size_t i = 0; i < worlds.size(); ++i) {
    worlds[i]->SetOptionalRecentSave(*texts[i]);
    universe.AddWorld(worlds[i]);
  }
  return worlds;
}

std::vector<UniverseManager::UniversePtr> UniverseManager::ReadUniverses(
    ProfileLoader& loader, const std::vector<std::string>& fileNames) const {
  // Reads in the calling thread and leaves out the levels. TakeOver uses it for the shipped
  // catalogue.
  const std::vector<UniversePtr> universes =
      UniLoader->ParseUniverses(loader.LoadSet(fileNames, UniversePath));
  for (const UniversePtr& universe : universes) {
    // The file names are built before AddWorlds runs, which is necessary because it clears the ids
    // they come from.
    AddWorlds(*universe, loader.LoadSet(WithPrefix(WorldPrefix, universe->WorldUniqueIds), UniversePath));
    universe->Reorder();
  }
  return universes;
}

void UniverseManager::TakeOver(const std::vector<UniversePtr>& universes,
                               const std::vector<std::string>& fileNames) const {
  // True if each requested file gave a universe with at least one world. ParseUniverses leaves out
  // unreadable ones, so a smaller count reveals them.
  const bool isThere =
      universes.size() == fileNames.size() &&
      std::ranges::all_of(universes, [](const UniversePtr& universe) { return !universe->Worlds.empty(); });
  if (isThere && std::ranges::none_of(universes, &UniverseProfile::IsCutShort)) {
    return UniLoader->UseUniverses(universes);
  }
  std::vector<UniversePtr> known = UniLoader->GetAllUniverses();
  const bool isInUse = !known.empty();
  // Nothing is in use at the first load, so the shipped files become the measure. Without a
  // shipped loader the new universes are compared with themselves and are used even if incomplete.
  if (!isInUse) known = ShippedLoader ? ReadUniverses(*ShippedLoader, fileNames) : universes;
  // A shorter map isn't accepted, because the player may be in the last world.
  const auto isShorter = [&](const UniversePtr& universe) {
    // With 12 worlds in use, a universe cut to 10 is refused, but one cut to 12 of 14 is accepted.
    // A universe with an unknown id has nothing to be shorter than.
    return std::ranges::any_of(known, [&](const UniversePtr& one) {
      return one->Id == universe->Id && one->Worlds.size() > universe->Worlds.size();
    });
  };
  if (isThere && std::ranges::none_of(universes, isShorter)) return UniLoader->UseUniverses(universes);
  logger.Error("the catalogue is broken, and {} stays", isInUse ? "the one in use" : "the shipped one");
  // A catalogue in use needs no call here, because nothing has replaced it yet.
  if (!isInUse) UniLoader->UseUniverses(known);
}

MiniLevelList UniverseManager::ReadLevels(const ProfileLoader::TextSet& texts,
                                          const std::string& debugNames) const {
  MiniLevelList levels = UniLoader->ImportMiniProfileSet(texts, debugNames);
  // The list may be empty although there are texts, because the loader rejects sets with gaps. The
  // loop therefore runs over the levels.
  for (size_t i = 0; i < levels.size(); ++i) {
    if (levels[i]) levels[i]->SetOptionalRecentSave(*texts[i]);
  }
  // Erased only after the loop, because removing entries earlier would break the match between
  // levels and texts.
  std::erase(levels, nullptr);
  return levels;
}

void UniverseManager::ConnectLevels(NodeProfile& node, const MiniLevelList& levels) {
  // Disconnected first, because reloading would otherwise duplicate the entries.
  node.DisconnectLevels();
  for (const MiniLevelPtr& level : levels) node.AddConnectedLevelId(level, -1);
}

void UniverseManager::LoadUniverses() {
  // Loads everything in the calling thread, including all levels. The result is used without the
  // checks of TakeOver.
  Key = ReadKey(GlobalLoader->Load(UniverseKeyName, UniversePath));
  const auto texts = GlobalLoader->LoadSet(WithPrefix(UniversePrefix, Key.Ids), UniversePath);
  const std::vector<UniversePtr> universes = UniLoader->ParseUniverses(texts);
  for (const UniversePtr& universe : universes) {
    const auto names = WithPrefix(WorldPrefix, universe->WorldUniqueIds);
    for (const WorldPtr& world : AddWorlds(*universe, GlobalLoader->LoadSet(names, UniversePath))) {
      for (const NodePtr& node : world->GetAllNodes()) {
        std::string debugNames;
        for (const std::string& id : node->GetUniqueIds()) {
          if (!debugNames.empty()) debugNames += "\n";
          // One line per level, in the order of the ids, so that the importer can match each name
          // with its text.
          debugNames +=
              fmt::format("Mini: {0} - World {1} - Uni {2}", id, world->UniqueIdentifier, universe->Id);
        }
        const auto files = GlobalLoader->LoadSet(WithPrefix(MiniPrefix, node->GetUniqueIds()), LevelPath);
        ConnectLevels(*node, ReadLevels(files, debugNames));
      }
    }
    universe->Reorder();
  }
  // Activated last, so lookups find the previous universes until the new ones are complete.
  UniLoader->UseUniverses(universes);
}

void UniverseManager::LoadUniversesAsync(Action completion, bool doesLoadMinis) {
  LoadAsyncThread(UniverseKeyName, UniversePath, [=, this](const ProfileLoader::Text& text) {
    const UniverseKey key = ReadKey(text);
    // Parsing may run on the background thread, so the member is set by a queued task. The code
    // below uses the local key, because that task may not have run yet.
    TaskQueue::AddTask([=, this] { Key = key; });
    // The lazy list already holds full file names and gets no prefix. The key still names all
    // universes in either mode.
    LoadUniverseSetAsync(
        _shouldLazyLoadUniverses ? _bypassLazyLoadUniverses : WithPrefix(UniversePrefix, key.Ids), completion,
        doesLoadMinis);
  });
}

void UniverseManager::LoadUniverseSetAsync(const std::vector<std::string>& fileNames, Action completion,
                                           bool doesLoadMinis) {
  LoadSetAsyncThread(fileNames, UniversePath, [=, this](const ProfileLoader::TextSet& texts) {
    const std::vector<UniversePtr> universes = UniLoader->ParseUniverses(texts);
    const Action finish = [=, this] {
      for (const UniversePtr& universe : universes) universe->Reorder();
      // `finish` can be reached from a queued task or directly from the loading thread, if a
      // universe has no worlds. Queuing the last step makes both ways end in the same place, as
      // UseUniverses needs the main thread.
      TaskQueue::AddTask([=, this] {
        TakeOver(universes, fileNames);
        SafeInvoke(completion);
      });
    };
    // The counter can't handle zero calls. TakeOver still has to run, to keep the catalogue in use
    // or fall back to the shipped one.
    if (universes.empty()) return finish();
    // Every universe must report exactly once, even if it has no worlds. Otherwise the completion
    // would not be called.
    const Action universeDone = AfterCalls(universes.size(), finish);
    for (const UniversePtr& universe : universes) LoadUniverseAsync(universe, universeDone, doesLoadMinis);
  });
}

void UniverseManager::LoadUniverseAsync(UniversePtr universe, Action completion, bool doesLoadMinis) {
  LoadSetAsyncThread(WithPrefix(WorldPrefix, universe->WorldUniqueIds), UniversePath,
                     [=, this](const ProfileLoader::TextSet& texts) {
                       const std::vector<WorldPtr> worlds = AddWorlds(*universe, texts);
                       // Reports at once, because without worlds nothing would call `worldDone`.
                       if (worlds.empty()) return completion();
                       const Action worldDone =
                           AfterCalls(worlds.size(), [=] { TaskQueue::AddTask(completion); });
                       for (const WorldPtr& world : worlds) {
                         if (doesLoadMinis) {
                           // Passes true, so the levels are read again even if the world seems
                           // complete.
                           LoadWorldAsync(world, worldDone, true);
                         } else {
                           worldDone();
                         }
                       }
                     });
}

void UniverseManager::LoadWorldAsync(WorldPtr world, Action completion, bool reloadEvenIfExists) {
  const WorldProfile::NodeList nodes = world->GetAllNodes();
  const bool isLoaded = std::all_of(nodes.begin(), nodes.end(), [](const NodePtr& node) {
    // A gate with three ids but two loaded levels counts as not loaded, so its whole node is read
    // again.
    return node->GetConnectedLevelIds().size() == node->GetUniqueIds().size();
  });
  // A world without nodes has nothing to count, so its completion runs here, before the method
  // returns.
  if (nodes.empty() || (isLoaded && !reloadEvenIfExists)) return SafeInvoke(completion);
  const Action nodeDone = AfterCalls(nodes.size(), [=] { SafeInvoke(completion); });
  for (const NodePtr& node : nodes) {
    LoadSetAsyncThread(WithPrefix(MiniPrefix, node->GetUniqueIds()), LevelPath,
                       [=, this](const ProfileLoader::TextSet& texts) {
                         const std::string names = NameLines(MiniPrefix, node->GetUniqueIds(), texts.size());
                         // The levels are parsed while the task is being created, still on the
                         // loading thread. The task only connects them, so nodes change in the
                         // queue alone. `nodeDone` follows even if no level could be read, which
                         // keeps the count right.
                         TaskQueue::AddTask([=, levels = ReadLevels(texts, names)] {
                           ConnectLevels(*node, levels);
                           nodeDone();
                         });
                       });
  }
}

std::shared_ptr<LevelProfile> UniverseManager::ParseLevel(const std::string& text,
                                                          std::shared_ptr<const SessionSetup> setup) const {
  auto profile = LevelParser->ImportLevel(std::move(setup), text);
  // Keeps the text the profile was read from. A null profile is passed on to the caller.
  if (profile) profile->SetOptionalRecentSave(text);
  return profile;
}

std::shared_ptr<LevelProfile> UniverseManager::MakeLevelProfile(
    const std::string& uniqueId, std::shared_ptr<const SessionSetup> setup) const {
  if (!IsPlainName(uniqueId)) return nullptr;
  // Must stay in scope until the parsing in the next line is done. A missing file reaches the
  // parser as an empty text.
  const ReadingFile name(LevelPrefix + uniqueId);
  return ParseLevel(GlobalLoader->Load(LevelPrefix + uniqueId, LevelPath).value_or(""), std::move(setup));
}

void UniverseManager::MakeLevelProfileAsync(const std::string& uniqueId,
                                            std::shared_ptr<const SessionSetup> setup,
                                            LevelAction completion) const {
  if (!IsPlainName(uniqueId)) {
    logger.Error("'{}' is no id of a level", uniqueId);
    // A refused id is answered through the queue, like a finished load, so callers get null in the
    // same way as any other result.
    TaskQueue::AddTask([=] { SafeInvoke(completion, nullptr); });
    return;
  }
  StepTimes::Report("Loading Level File From Disk");
  LoadAsyncThread(LevelPrefix + uniqueId, LevelPath, [=, this](const ProfileLoader::Text& text) {
    // Named inside the callback, because the parsing happens here and possibly on another thread
    // than the request.
    const ReadingFile name(LevelPrefix + uniqueId);
    StepTimes::Report("Deserializing Level File");
    auto profile = ParseLevel(text.value_or(""), setup);
    StepTimes::Report("Completed Deserializing Level File");
    TaskQueue::AddTask([=] { SafeInvoke(completion, profile); });
  });
}

void UniverseManager::GetActiveLevelProfile(LevelAction completion) const {
  const auto selection = UniSelector->GetActiveLevelSelection();
  // A preloaded text wins and is parsed at once, so the completion may run before this method
  // returns. An id is loaded from its file only if there is a setup too; otherwise the default
  // level is used.
  if (selection && !selection->Preload.empty()) {
    SafeInvoke(completion, ParseLevel(selection->Preload, selection->Setup));
  } else if (selection && !selection->UniqueIdentifier.empty() && selection->Setup) {
    MakeLevelProfileAsync(selection->UniqueIdentifier, selection->Setup, std::move(completion));
  } else {
    SafeInvoke(completion, MakeDefaultLevelProfile());
  }
}

std::shared_ptr<RequiredLevelDataProfile> UniverseManager::MakeGlobalProfile() const {
  const ReadingFile name(GlobalName);
  return GlobalParser->Import(GlobalLoader->Load(GlobalName, GlobalPath).value_or(""));
}

void UniverseManager::MakeGlobalProfileAsync(GlobalAction completion) const {
  LoadAsyncThread(GlobalName, GlobalPath, [=, this](const ProfileLoader::Text& text) {
    // Unlike levels, the global data is parsed inside the queued task and not on the loading
    // thread.
    TaskQueue::AddTask([=, this] {
      const ReadingFile name(GlobalName);
      SafeInvoke(completion, GlobalParser->Import(text.value_or("")));
    });
  });
}

UniverseSelector::SelectionPtr UniverseManager::SelectLevel(const NodeLocation& location,
                                                            const std::string& uniqueId,
                                                            std::shared_ptr<const SessionSetup> setup,
                                                            const UniverseSelector::Type& type) {
  // The node is looked up in the active universes and is passed on as null if the location doesn't
  // exist.
  return UniSelector->SelectLevel(location, uniqueId, std::move(setup), UniLoader->GetNodeByIndex(location),
                                  type);
}

UniverseSelector::SelectionPtr UniverseManager::SelectLevel(NodePtr node, const std::string& uniqueId,
                                                            std::shared_ptr<const SessionSetup> setup,
                                                            const UniverseSelector::Type& type) {
  // The location comes from the node itself, so the node needn't be found in the active universes.
  return UniSelector->SelectLevel(NodeLocation(node.get()), uniqueId, std::move(setup), node, type);
}

void UniverseManager::AddUniverse(UniversePtr universe) {
  const std::string id = universe->Id;
  // The id is listed in the key only if the universe was accepted, which prevents a duplicate. The
  // key's file changes only with SaveUniverseKey.
  if (UniLoader->AddUniverse(std::move(universe))) Key.Ids.push_back(id);
}

void UniverseManager::RemoveUniverse(const UniversePtr& universe, bool removeFile) {
  // Deletes just the universe's own file. The files of its worlds and levels stay, and the shorter
  // key still has to be saved.
  if (removeFile) GlobalLoader->Delete(UniversePrefix + universe->Id, UniversePath);
  std::erase(Key.Ids, universe->Id);
  UniLoader->RemoveUniverse(*universe);
}

void UniverseManager::SaveUniverseKey() {
  GlobalLoader->Save(UniverseKeyName, UniversePath, ProfileParser::ExportProfile(Key, false));
}

bool UniverseManager::AllowVersioningOnNode(const NodeProfile& node) const {
  const UniversePtr universe = UniLoader->GetUniverse(node.AssociatedUniverseId);
  // A node whose universe isn't active gets no version either.
  return universe && universe->InBuild;
}

void UniverseManager::SaveWorld(WorldProfile& world) {
  world.Save(
      [&](const std::string& text) {
        GlobalLoader->Save(WorldPrefix + world.UniqueIdentifier, UniversePath, text);
      },
      false);
}

void UniverseManager::SaveNode(const NodePtr& node, bool changeFileVersion, bool shouldSaveWorld,
                               bool levelDidChange, const std::string& useOnlyUniqueId,
                               const NodeProfile* lastSavedNode) {
  const bool hasVersions = changeFileVersion && AllowVersioningOnNode(*node);
  // Without a last saved node no level counts as moved, and only a written file or
  // `levelDidChange` raises a version.
  const std::vector<std::string> lastIds =
      lastSavedNode ? lastSavedNode->GetUniqueIds() : std::vector<std::string>();
  node->DoOnAllLevels(
      [&](int index, MiniLevelProfile& level) {
        const std::string& id = level.UniqueIdentifier;
        // Skips just this level; the loop goes on with the next. An empty id selects all levels.
        if (!useOnlyUniqueId.empty() && id != useOnlyUniqueId) return;
        // Saved before the version checks, so the file is written even for nodes without versions.
        const bool wasWritten =
            level.Save([&](const std::string& text) { GlobalLoader->Save(MiniPrefix + id, LevelPath, text); },
                       changeFileVersion);
        // If the last ids were {a, b} and are now {b, a}, both levels have moved. A level added at
        // index 2 has no predecessor, so it depends on `wasWritten`.
        const bool didMove = index < static_cast<int>(lastIds.size()) && lastIds[index] != id;
        if (!hasVersions || !(wasWritten || didMove || levelDidChange)) return;
        const SaveVersion* last = node->GetNodeVersionByUniqueId(id);
        // Works on a copy, because the pointer leads to the node's stored version. A stored file
        // number of 4 becomes 5.
        SaveVersion version = last ? *last : SaveVersion();
        ++version.FileNumber;
        node->SetNodeVersionByUniqueId(id, version);
        // Versions are kept in the node, which is part of the world's file, so the world is
        // written again after each raised version.
        const WorldPtr world =
            shouldSaveWorld ? UniLoader->GetWorldByLocation(NodeLocation(node.get())) : nullptr;
        if (world) SaveWorld(*world);
      },
      false);
}

void UniverseManager::SaveUniverses(bool changeFileVersion) {
  for (const UniversePtr& universe : UniLoader->GetAllUniverses()) {
    universe->Save(
        [&](const std::string& text) {
          GlobalLoader->Save(UniversePrefix + universe->Id, UniversePath, text);
        },
        changeFileVersion);
    for (const WorldPtr& world : universe->Worlds) {
      // The text of the last save is parsed again to learn the former order of the nodes. It has
      // to be read before SaveWorld below stores the new state.
      const std::string& last = world->OptionalRecentSave();
      const WorldPtr lastSaved =
          last.empty() ? nullptr : UniLoader->ImportWorldProfile(last, world->UniqueIdentifier);
      const WorldProfile::NodeList lastNodes =
          lastSaved ? lastSaved->GetAllNodes() : WorldProfile::NodeList();
      const WorldProfile::NodeList nodes = world->GetAllNodes();
      for (size_t i = 0; i < nodes.size(); ++i) {
        // Nodes are compared by position. If x is put before a and b, then x is compared with a,
        // and a with b, so both count as moved. The world isn't saved here, to avoid writing it
        // once per level.
        SaveNode(nodes[i], changeFileVersion, false, false, "",
                 i < lastNodes.size() ? lastNodes[i].get() : nullptr);
      }
      // Comes after all its nodes, so that the raised versions are part of the file.
      SaveWorld(*world);
    }
  }
}
