/*
 * Turns the texts of catalogue files into universes, worlds and levels, and answers lookups in the
 * universes in use. Parsing is separate from activation: ParseUniverses returns new objects, and
 * the active map stays as it is until UseUniverses replaces it. Lookups go from universe to world
 * to node and give up with null once a step finds nothing. The KQ loader adds the game's own
 * classes and rejects a set of worlds or levels that has a gap.
 */
#include "meta/catalogue/UniverseLoader.h"

#include <algorithm>

#include "framework/core/Log.h"
#include "framework/core/Text.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/profiles/ReadingFile.h"

namespace {

const Logger logger("KQUniverseLoader");

template <class T>
std::vector<std::shared_ptr<T>> ImportSet(const UniverseLoader::TextSet& texts,
                                          const std::string& debugNames) {
  const std::vector<std::string> names = Split(debugNames, '\n');
  std::vector<std::shared_ptr<T>> profiles;
  for (size_t i = 0; i < texts.size(); ++i) {
    // Names count only if there is exactly one per text, so a list of another length can't shift
    // them to the wrong file. With two texts and "a\nb", the second text is read under the name
    // "b".
    const ReadingFile name(names.size() == texts.size() && !names[i].empty() ? names[i]
                                                                             : ReadingFile::Name());
    // A missing text still takes up an entry, so result i belongs to text i. ParseUniverses and
    // the universe manager rely on this.
    profiles.push_back(texts[i] ? ProfileParser::ImportProfile<T>(*texts[i]) : nullptr);
  }
  return profiles;
}

bool LacksAny(const UniverseLoader::TextSet& texts) {
  return std::any_of(texts.begin(), texts.end(), [](const auto& text) { return !text; });
}

}  // namespace

std::vector<UniverseLoader::UniversePtr> UniverseLoader::ImportUniverseProfileSet(
    const TextSet& texts) const {
  return ImportSet<UniverseProfile>(texts, "");
}

std::vector<UniverseLoader::WorldPtr> UniverseLoader::ImportWorldProfileSet(
    const TextSet& texts, const std::string& debugNames) const {
  return ImportSet<WorldProfile>(texts, debugNames);
}

MiniLevelList UniverseLoader::ImportMiniProfileSet(const TextSet& texts,
                                                   const std::string& debugNames) const {
  return ImportSet<MiniLevelProfile>(texts, debugNames);
}

UniverseLoader::WorldPtr UniverseLoader::ImportWorldProfile(const std::string& text,
                                                            const std::string& debugNames) const {
  const auto worlds = ImportWorldProfileSet({text}, debugNames);
  // An override may return an empty list for a set, so the size is checked before front() is read.
  return worlds.empty() ? nullptr : worlds.front();
}

std::vector<UniverseLoader::UniversePtr> UniverseLoader::ParseUniverses(const TextSet& texts) const {
  OrderedMap<std::string, UniversePtr> parsed;
  const auto universes = ImportUniverseProfileSet(texts);
  for (size_t i = 0; i < universes.size(); ++i) {
    if (!universes[i]) {
      logger.Error("a universe of the catalogue is missing or can't be read");
      continue;
    }
    // A profile that isn't null proves that its text was there, so the optional can be
    // dereferenced without a check.
    universes[i]->SetOptionalRecentSave(*texts[i]);
    if (!parsed.Add(universes[i]->Id, universes[i])) {
      logger.Error("the catalogue has the universe '{}' twice", universes[i]->Id);
    }
  }
  return parsed.Values();
}

void UniverseLoader::UseUniverses(const std::vector<UniversePtr>& universes) {
  _universes.Clear();
  for (const UniversePtr& universe : universes) _universes.Set(universe->Id, universe);
}

bool UniverseLoader::AddUniverse(UniversePtr universe) {
  // Copied first, because the order in which arguments are evaluated isn't fixed and the move
  // could empty the pointer before its id is read.
  const std::string id = universe->Id;
  return _universes.Add(id, std::move(universe));
}

std::optional<NodeLocation> UniverseLoader::GetHighestLevelInUniverse(const UniverseProfile* universe) const {
  // Keeps the default universe alive while the raw pointer below refers to it.
  const UniversePtr standard = universe ? nullptr : GetUniverse(DefaultUniverse);
  if (!universe) universe = standard.get();
  const WorldPtr world = universe ? universe->GetTheLastWorldProfile() : nullptr;
  const NodePtr node = world ? world->GetTheLastMainPathNode() : nullptr;
  if (!node) return std::nullopt;
  return NodeLocation(node.get());
}

UniverseLoader::NodePtr UniverseLoader::GetNodeByIndex(const NodeLocation& location) const {
  const UniversePtr universe = GetUniverse(location.Universe);
  const WorldPtr world = universe ? universe->GetWorldByNumber(location.World) : nullptr;
  return world ? world->FindNodeByIdAndPath(location.Node, location.Path) : nullptr;
}

MiniLevelPtr UniverseLoader::GetMiniByIndex(const NodeLocation& location, const std::string& uniqueId) const {
  const NodePtr node = GetNodeByIndex(location);
  return node ? node->GetConnectedLevelByUniqueId(uniqueId) : nullptr;
}

UniverseLoader::NodePtr UniverseLoader::GetNodeByLevelIdentifier(const std::string& uniqueId) const {
  for (const auto& [id, universe] : _universes) {
    for (const WorldPtr& world : universe->Worlds) {
      for (const NodePtr& node : world->GetAllNodes()) {
        const std::vector<std::string> ids = node->GetUniqueIds();
        if (std::find(ids.begin(), ids.end(), uniqueId) != ids.end()) return node;
      }
    }
  }
  return nullptr;
}

UniverseLoader::NodePtr UniverseLoader::GetNextNodeAfter(const NodePtr& node) const {
  if (!node) return nullptr;
  const UniversePtr universe = GetUniverse(node->AssociatedUniverseId);
  const WorldPtr world = universe ? universe->GetWorldByNumber(node->AssociatedWorldId) : nullptr;
  if (!world) return node;
  // Node 4 is followed by node 5 of the same world if there is one, otherwise by the first main
  // path node of the next world. At the end of the map the node itself comes back, so callers can
  // detect the end by comparing.
  if (NodePtr next = world->GetMainPathNodeById(node->NumberId + 1)) return next;
  const WorldPtr nextWorld = universe->GetNextWorldAfter(*world);
  const NodePtr first = nextWorld ? nextWorld->GetTheFirstMainPathNode() : nullptr;
  return first ? first : node;
}

UniverseLoader::NodePtr UniverseLoader::GetPreviousNode(const NodeLocation& location) const {
  // Node 5 leads to node 4 on the same path. Node 1 of world 3 leads to the last main path node of
  // world 2, whatever path it was on.
  if (location.Node > 1)
    return GetNodeByIndex({location.Universe, location.World, location.Path, location.Node - 1});
  const UniversePtr universe = GetUniverse(location.Universe);
  const WorldPtr world = universe ? universe->GetWorldByNumber(location.World - 1) : nullptr;
  return world ? world->GetTheLastMainPathNode() : nullptr;
}

UniverseLoader::NodePtr UniverseLoader::GetPreviousLevelNode(const NodeLocation& location) const {
  NodePtr node = GetPreviousNode(location);
  // Each round starts from the node just found, so the search moves back until it meets a level
  // node or GetPreviousNode returns null.
  while (node && !std::dynamic_pointer_cast<LevelNodeProfile>(node))
    node = GetPreviousNode(NodeLocation(node.get()));
  return node;
}

MiniLevelList UniverseLoader::GetAllMiniLevelProfiles() const {
  MiniLevelList all;
  for (const auto& [id, universe] : _universes) {
    for (const WorldPtr& world : universe->Worlds) {
      for (const NodePtr& node : world->GetAllNodes()) {
        // The list is a temporary copy, so moving the pointers out of it leaves the node's own
        // levels untouched. Nodes whose levels aren't loaded add nothing.
        for (MiniLevelPtr& level : node->GetConnectedLevelIds()) all.push_back(std::move(level));
      }
    }
  }
  return all;
}

UniverseLoader::WorldPtr UniverseLoader::GetWorldByLocation(const NodeLocation& location) const {
  const UniversePtr universe = GetUniverse(location.Universe);
  if (!universe) return nullptr;
  // Only negative numbers select the first world. Zero is looked up like any other number.
  if (location.World >= 0) return universe->GetWorldByNumber(location.World);
  return universe->Worlds.empty() ? nullptr : universe->Worlds.front();
}

UniverseLoader::NodePtr KQUniverseLoader::CreateCustomNode(const std::string& classId) {
  // The id is searched for a part of its text, because it can hold several joined names. "gate"
  // wins over "shop", and an id with neither gives a level node.
  if (classId.find("gate") != std::string::npos) return std::make_shared<GateNodeProfile>();
  if (classId.find("shop") != std::string::npos) return std::make_shared<ShopNodeProfile>();
  return std::make_shared<LevelNodeProfile>();
}

ConverterList KQUniverseLoader::MakeConverters() {
  auto nodes = std::make_shared<CustomActionProfileConverter<NodeProfile>>();
  nodes->OnCreate = CreateCustomNode;
  return {std::make_shared<CustomSubClassConverter<UniverseProfile, KQUniverseProfile>>(),
          std::make_shared<CustomSubClassConverter<WorldProfile, KQWorldProfile>>(),
          std::make_shared<CustomSubClassConverter<MiniLevelProfile, KQMiniLevelProfile>>(), nodes};
}

std::vector<UniverseLoader::WorldPtr> KQUniverseLoader::ImportWorldProfileSet(
    const TextSet& texts, const std::string& debugNames) const {
  // Checked before parsing, so one missing text empties the whole result. A text that is there but
  // can't be read still gives a null entry. The universe manager cuts its list at the first gap to
  // keep the worlds before it.
  if (!LacksAny(texts)) return UniverseLoader::ImportWorldProfileSet(texts, debugNames);
  logger.Error("Importing world profile set failed -  World was null: {}", debugNames);
  return {};
}

MiniLevelList KQUniverseLoader::ImportMiniProfileSet(const TextSet& texts,
                                                     const std::string& debugNames) const {
  // One missing level file leaves the whole node without levels, so the remaining ones can't move
  // to a wrong position.
  if (!LacksAny(texts)) return UniverseLoader::ImportMiniProfileSet(texts, debugNames);
  logger.Error("Importing mini profile set failed - {}", debugNames);
  return {};
}
