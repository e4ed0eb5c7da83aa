/*
 * Compares the universe, its worlds and their levels with the shipped ones, and reports changes
 * that would shift the stored progress of players or leave a level without its file. Check first
 * compares the order of the worlds, then lets a ChangedWorld examine each readable world, and
 * finally compares the levels that FindLevels collects from both states. Files that can't be read
 * give null and are skipped. Findings are appended to the caller's ContentProblems, as errors or,
 * for moved and unused levels, as warnings.
 */
#include "validation/WorldCheck.h"

#include <spdlog/fmt/fmt.h>
#include <spdlog/fmt/ranges.h>

#include <algorithm>
#include <map>

#include "context/KQConstants.h"
#include "meta/catalogue/UniverseProfile.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"

namespace {

const std::string PathOfUniverse =
    std::string("Universes/Universe_") + KQConstants::MAIN_UNIVERSE_KEY + ".json";
// Put into the middle of several messages, after "but" or "since", so it has to remain a clause
// without a full stop.
constexpr const char* ByPosition = "players' progress is stored by position";

// Returns null if the file can't be read or contains another type, so callers have to test the
// result.
template <class T>
std::shared_ptr<const T> ReadMapFile(const std::string& path, const ContentFiles::Source& files) {
  return std::dynamic_pointer_cast<const T>(ContentFiles::Read(path, files).Content);
}

std::shared_ptr<const UniverseProfile> ReadUniverse(const ContentFiles::Source& files) {
  return ReadMapFile<UniverseProfile>(PathOfUniverse, files);
}

std::string PathOfWorld(const std::string& id) {
  return "Universes/World_" + id + ".json";
}

// Builds the paths of levels and also recognizes them among the bundle's files in CompareLevels.
constexpr std::string_view LevelPrefix = "Universes/Levels/Level_";

std::string PathOfLevel(const std::string& id) {
  return std::string(LevelPrefix) + id + ".json";
}

bool IsGate(const NodeProfile& node) {
  return dynamic_cast<const GateNodeProfile*>(&node) != nullptr;
}

// Checks one world by itself and against its shipped state. It keeps references to the world and
// the problems, so it must not outlive them.
class ChangedWorld {
 public:
  ChangedWorld(std::string path, const KQWorldProfile& world, ContentProblems& problems)
      : _path(std::move(path)), _world(world), _problems(problems) {}

  void Check(const KQWorldProfile* shipped) {
    // The test for an empty list has to come first, since it has no last node.
    if (_world.Nodes.empty() || !IsGate(*_world.Nodes.back()))
      Fault("/Nodes", "the last node must be a gate, which leads to the next world");
    CheckSizes("/Nodes", _world.Nodes);
    CheckSizes("/Shops", _world.Shops);
    CheckStars();
    // A new world has no shipped state, so the checks above are all it needs.
    if (!shipped) return;
    CompareCount("/Shops", "shops", _world.Shops.size(), shipped->Shops.size());
    // CompareNodes reads a node at each shipped position, so it may only run if at least as many
    // nodes are left.
    if (CompareCount("/Nodes", "levels and gates", _world.Nodes.size(), shipped->Nodes.size()))
      CompareNodes(*shipped);
  }

 private:
  void Fault(const std::string& place, const std::string& reason) {
    _problems.Errors.push_back(fmt::format("{}: {} at {}", _path, reason, place));
  }
  /// Gates and shops are completed by their last level, whose number is fixed.
  template <class Nodes>
  void CheckSizes(const std::string& place, const Nodes& nodes) {
    for (size_t i = 0; i < nodes.size(); ++i) {
      const bool isGate = IsGate(*nodes[i]);
      // Other nodes have no fixed number of levels.
      if (!isGate && !dynamic_cast<const ShopNodeProfile*>(nodes[i].get())) continue;
      const size_t needed =
          isGate ? GateProgressProfile::MaxNumberLevels : ShopProgressProfile::MaxNumberLevels;
      const size_t count = nodes[i]->GetUniqueIds().size();
      // Too many levels are as wrong as too few, since completion depends on the last one.
      if (count != needed)
        Fault(place + "/" + std::to_string(i),
              fmt::format("a {} has {} levels, not {}, or players can't complete it",
                          isGate ? "gate" : "shop", needed, count));
    }
  }
  void CheckStars() {
    // Each LevelNodeProfile among the Nodes counts for 3 stars; the world's Shops add none. With
    // 20 such nodes there are 60 stars, so a shop that needs 60 is fine and one that needs 61 is
    // reported.
    const auto stars = 3 * std::ranges::count_if(_world.Nodes, [](const auto& node) {
                         return dynamic_cast<const LevelNodeProfile*>(node.get()) != nullptr;
                       });
    for (size_t i = 0; i < _world.Shops.size(); ++i) {
      const int needed = _world.Shops[i]->NumberOfStarsNeededToUnlock;
      if (needed > stars)
        Fault("/Shops/" + std::to_string(i),
              fmt::format("the shop never opens: it needs {} stars, but the world has {}", needed, stars));
    }
  }
  /// Returns false after an error.
  bool CompareCount(const char* place, const char* what, size_t count, size_t shipped) {
    // Additional entries are allowed, and CompareNodes doesn't look at nodes beyond the shipped
    // ones.
    if (count >= shipped) return true;
    Fault(place, fmt::format("{} of {} {} are left, but {}: replace them instead of removing them", count,
                             shipped, what, ByPosition));
    return false;
  }
  /// Reports the first node that isn't where it was.
  void CompareNodes(const KQWorldProfile& shipped) {
    for (size_t i = 0; i < shipped.Nodes.size(); ++i) {
      const NodeProfile &node = *_world.Nodes[i], &before = *shipped.Nodes[i];
      const std::string place = "/Nodes/" + std::to_string(i);
      // A gate and a level can't replace each other, so this is an error, while a moved level is
      // only a warning.
      if (IsGate(node) != IsGate(before)) {
        return Fault(place, fmt::format("a {} was here before, but {}", IsGate(before) ? "gate" : "level",
                                        ByPosition));
      }
      const std::vector<std::string> levels = node.GetUniqueIds();
      // A node with new levels is a permitted replacement; one with the levels of another shipped
      // node has moved. If A, B, C becomes A, C, B, position 1 is reported, but A, X, C is
      // accepted.
      const bool wasElsewhere =
          levels != before.GetUniqueIds() && std::ranges::any_of(shipped.Nodes, [&](const auto& other) {
            return levels == other->GetUniqueIds();
          });
      if (!wasElsewhere) continue;
      // Stops here because one inserted node shifts all later ones, which would repeat the warning
      // for each of them.
      return _problems.Warnings.push_back(fmt::format("{}: the level {} has moved, but {} at {}", _path,
                                                      fmt::join(levels, ", "), ByPosition, place));
    }
  }

  const std::string _path;
  const KQWorldProfile& _world;
  ContentProblems& _problems;
};

/// Returns the worlds' files by the paths of their levels.
std::map<std::string, std::string> FindLevels(const std::vector<std::string>& worldIds,
                                              const ContentFiles::Source& files) {
  std::map<std::string, std::string> levels;
  for (const std::string& id : worldIds) {
    const auto world = ReadMapFile<KQWorldProfile>(PathOfWorld(id), files);
    // An unreadable world counts as one without nodes.
    for (const auto& node : world ? world->GetAllNodes() : WorldProfile::NodeList()) {
      // If several worlds have the same level, the last one in the list is kept as its world.
      for (const std::string& level : node->GetUniqueIds()) levels[PathOfLevel(level)] = PathOfWorld(id);
    }
  }
  return levels;
}

void CompareLevels(const std::map<std::string, std::string>& levels,
                   const std::map<std::string, std::string>& shipped, const std::set<std::string>& bundled,
                   ContentProblems& problems) {
  // The file may exist in the data folder, but games don't have it yet.
  for (const auto& [level, world] : levels) {
    // A level that a shipped world already uses needs no file in the bundle.
    if (!shipped.contains(level) && !bundled.contains(level))
      problems.Errors.push_back(fmt::format(
          "{}: the bundle lacks the new {}, which \"tools/make-levels FOLDER\" writes", world, level));
  }
  for (const std::string& path : bundled) {
    // The prefix leaves out the bundle's other files, which no world has to mention.
    if (path.starts_with(LevelPrefix) && !levels.contains(path))
      problems.Warnings.push_back(path + ": no world has this level");
  }
}

}  // namespace

void WorldCheck::Check(const ContentFiles::Source& files, const ContentFiles::Source& shipped,
                       const std::set<std::string>& bundled, ContentProblems& problems) {
  const auto universe = ReadUniverse(files), before = ReadUniverse(shipped);
  // Both are needed, since each later step compares or walks through them.
  if (!universe || !before) return;
  for (size_t i = 0; i < before->WorldUniqueIds.size(); ++i) {
    const std::string& id = before->WorldUniqueIds[i];
    // Shipped worlds must keep their index, and new ones can only follow them. If A, B becomes A,
    // B, C, nothing is reported; if it becomes A, C, B, the world B is missed at index 1. The size
    // is tested first because the list may have become shorter.
    if (i < universe->WorldUniqueIds.size() && universe->WorldUniqueIds[i] == id) continue;
    problems.Errors.push_back(fmt::format("{}: the world {} must stay here, since {} at /WorldUniqueIds/{}",
                                          PathOfUniverse, id, ByPosition, i));
  }
  for (const std::string& id : universe->WorldUniqueIds) {
    const auto world = ReadMapFile<KQWorldProfile>(PathOfWorld(id), files);
    // The shipped world is held by a temporary pointer that lives until the end of this statement.
    // That suffices for Check, but ChangedWorld must not keep it.
    if (world)
      ChangedWorld(PathOfWorld(id), *world, problems)
          .Check(ReadMapFile<KQWorldProfile>(PathOfWorld(id), shipped).get());
  }
  CompareLevels(FindLevels(universe->WorldUniqueIds, files), FindLevels(before->WorldUniqueIds, shipped),
                bundled, problems);
}

std::vector<std::string> WorldCheck::ListFirstLevels(const ContentFiles::Source& files) {
  const auto universe = ReadUniverse(files);
  // Also protects the access to the first world below, which needs a list that isn't empty.
  if (!universe || universe->WorldUniqueIds.empty()) return {};
  std::vector<std::string> paths;
  // The paths come sorted as text and without duplicates, not in the order of the world's nodes: a
  // level ending in "_10" precedes one ending in "_2".
  for (const auto& [level, world] : FindLevels({universe->WorldUniqueIds.front()}, files))
    paths.push_back(level);
  return paths;
}
