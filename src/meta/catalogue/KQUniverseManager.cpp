/*
 * Connects the generic catalogue code to this game's loaders, names and parsers, and answers
 * questions about levels on the map. `GetUniverse` is the central path: it takes the selected
 * universe or the default one and passes it through a limiter that is created once from the map
 * settings. `IsOnTheMap` and `GetThemeOf` build on it and therefore see the shortened map. The
 * searches for a location ask the loader directly and also find levels beyond the limit.
 */
#include "meta/catalogue/KQUniverseManager.h"

#include "context/KQConstants.h"
#include "framework/core/Log.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/resources/KQProfileLoader.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/FulfillOrdersSessionProfile.h"
#include "meta/catalogue/UniverseAccessor.h"

namespace {
const Logger logger("KQUniverseManager");
}

// An empty setting has no separator, so it parses to an empty location and `UniverseId` stays
// empty, which means no limit. A part that is no number, or one too large for an int, throws and
// leaves the same empty location.
UniverseLimiter::UniverseLimiter(const std::string& maxLevelId) {
  try {
    _maxNodeLocation = LevelLocation(maxLevelId).NodeLocation;
  } catch (const std::invalid_argument& error) {
    // The limit is a remote setting. If it is invalid, all levels stay available.
    logger.Error("the last level of the map: {}", error.what());
  }
}

// With the limit "main_3_12_1", the universe "main" keeps at most 3 worlds, and `Nodes` of the
// third is cut to 12 entries. The level index at the end isn't used. The numbers start at 1, so
// they serve directly as list sizes.
std::shared_ptr<UniverseProfile> UniverseLimiter::LimitedUniverse(std::shared_ptr<UniverseProfile> universe) {
  if (universe->Id != UniverseId()) return universe;
  if (_limited) return _limited;
  _limited = universe->Copy();
  auto& worlds = _limited->Worlds;
  const size_t lastWorld = std::max(_maxNodeLocation.World, 0);
  if (worlds.size() > lastWorld) worlds.resize(lastWorld);
  // If the catalogue has fewer worlds than the limit, its last world isn't the limited one and
  // must keep all its nodes.
  if (lastWorld > 0 && worlds.size() == lastWorld) {
    auto& nodes = worlds.back()->Nodes;
    const size_t lastNode = std::max(_maxNodeLocation.Node, 0);
    if (nodes.size() > lastNode) nodes.resize(lastNode);
  }
  return _limited;
}

// Other methods dereference the loader and the selector without a check, so both must be set here.
// `GetUniverse` falls back to `DefaultUniverse`, and `BuildMini` combines `MiniPrefix` with
// `LevelPath`.
KQUniverseManager::KQUniverseManager(std::shared_ptr<BackgroundThreadRunner> asyncThread) {
  UniLoader = std::make_unique<KQUniverseLoader>();
  UniLoader->DefaultUniverse = KQConstants::MAIN_UNIVERSE_KEY;
  UniSelector = std::make_unique<KQUniverseSelector>();
  GlobalName = "RequiredGlobalPresets";
  GlobalPath = "Presets/";
  GlobalParser = std::make_shared<KQGlobalProfileParser>();
  LevelParser = &KQLevelProfileParser::Instance();
  UniverseKeyName = "UniverseKey";
  UniversePrefix = "Universe_";
  UniversePath = "Universes/";
  WorldPrefix = "World_";
  MiniPrefix = "MiniLevel_";
  LevelPrefix = "Level_";
  LevelPath = "Universes/Levels/";
  GlobalLoader = KQProfileLoader::Shared();
  ShippedLoader = std::make_shared<ProfileLoader>("", "Data/");
  AsyncThread = std::move(asyncThread);
}

std::shared_ptr<UniverseProfile> KQUniverseManager::GetUniverse() {
  auto universe = UniLoader->GetUniverse(UniSelector->GetUniverseSelection());
  if (!universe) universe = UniLoader->GetUniverse(UniLoader->DefaultUniverse);
  if (!universe) return nullptr;
  // Created only after a universe was found, so the settings aren't needed before the catalogue is
  // loaded. The limit is read once; later changes of the setting don't affect this object.
  if (!_limiter) _limiter.emplace(Services::Need<UniverseAccessor>().GetSettings().MaxLevelId);
  return _limiter->UniverseId().empty() ? universe : _limiter->LimitedUniverse(universe);
}

bool KQUniverseManager::IsOnTheMap(const NodeLocation& location) {
  const auto universe = GetUniverse();
  const auto world = universe ? universe->GetWorldByNumber(location.World) : nullptr;
  return world && world->FindNodeByIdAndPath(location.Node, location.Path);
}

std::string KQUniverseManager::GetThemeOf(const NodeProfile* node) {
  const auto universe = GetUniverse();
  const auto world = std::dynamic_pointer_cast<KQWorldProfile>(
      universe && node ? universe->GetWorldByNumber(node->AssociatedWorldId) : nullptr);
  return world ? world->ThemeName : "";
}

// The session and its board must be made from the same setup.
std::shared_ptr<LevelProfile> KQUniverseManager::MakeDefaultLevelProfile() const {
  const auto setup = KQLevelProfileParser::GetDefaultSessionSetupWithoutInstance();
  auto profile = std::make_shared<FulfillOrdersSessionProfile>();
  profile->AttachSetup(setup);
  profile->SetBoardProfile(KQBoardFactory::MakeDefaultBoardProfileWithoutInstance(setup));
  return profile;
}

std::optional<LevelLocation> KQUniverseManager::GetLocationForDisplayNumber(const std::string& universeId,
                                                                            int number) const {
  const auto universe = UniLoader->GetUniverse(universeId);
  if (!universe) return std::nullopt;
  // The first match in the order of the worlds wins. The result points to level 1 of the node,
  // even if the node has several levels.
  for (const WorldPtr& world : universe->Worlds) {
    for (const NodePtr& node : world->GetAllNodes()) {
      if (node->UsesDisplayNumbers() && node->DisplayNumber == number) return LevelLocation(node.get(), 1);
    }
  }
  return std::nullopt;
}

std::optional<LevelLocation> KQUniverseManager::GetLocationForLevelIdentifier(
    const std::string& uniqueId) const {
  const NodePtr node = uniqueId.empty() ? nullptr : UniLoader->GetNodeByLevelIdentifier(uniqueId);
  if (!node) return std::nullopt;
  return LevelLocation(node.get(), uniqueId);
}

MiniLevelPtr KQUniverseManager::BuildMini(const std::string& uniqueId) const {
  // The id becomes part of a resource name: "0a1b" loads "MiniLevel_0a1b". Ids that aren't plain
  // names end here, before anything is loaded.
  if (!IsPlainName(uniqueId)) return nullptr;
  const MiniLevelList levels = UniLoader->ImportMiniProfileSet(
      {GlobalLoader->Load(MiniPrefix + uniqueId, LevelPath)}, MiniPrefix + uniqueId);
  return levels.empty() ? nullptr : levels.front();
}

std::string KQUniverseManager::GetLevelDescriptionForSelection(const LevelSelection* selection) {
  const MiniLevelPtr level = selection ? selection->Mini() : nullptr;
  if (!level || !LocalizationManager::Instance) return "";
  // Only gates get the boss label. The number after it is then the level's position in the gate
  // instead of the node's display number.
  const bool isGate = dynamic_cast<GateNodeProfile*>(selection->Node.get());
  return LocalizationManager::Instance->Localize(isGate ? "LEVEL_BOSS_ALLCAPS" : "LEVEL_ALLCAPS") + " " +
         selection->Node->GetDisplayStringForUniqueId(level->UniqueIdentifier);
}

std::string KQUniverseManager::GetAnalyticsNumberForSelection(const LevelSelection* selection) {
  if (!selection || !selection->Node) return "0";
  return selection->Node->GetAnalyticsIdForUniqueId(selection->UniqueIdentifier);
}

// For callers that know a level's position but not its id. The empty id makes a gate return the
// number of the level before it, so the second level of a gate after level 15 results in "15.2".
// Other nodes ignore `numberInNode`.
std::string KQUniverseManager::GetAnalyticsNumberForLevel(const NodeProfile* node, int numberInNode) {
  if (!node) return "0";
  const std::string id = node->GetAnalyticsIdForUniqueId("");
  return dynamic_cast<const GateNodeProfile*>(node) ? id + "." + std::to_string(numberInNode) : id;
}
