/*
 * Keeps one record per node, in one map for the main path and another for shops, and moves the
 * highest unlocked node forward as nodes are completed. GetNodeProgress finds or creates a record,
 * and the getters for gates, shops and levels narrow its result. RecordProgress reads the old
 * state from these records, stores the win, then advances the path, looks for shops that have
 * opened and gives the reward. Whether a shop is unlocked isn't saved, since it follows from its
 * completion and the stars in its world. Initialize has to run first, because without a highest
 * node no main path node counts as unlocked.
 */
#include "meta/progress/SagaMapProgressProfile.h"

#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/rewards/MysteryBoxModule.h"

namespace {

const Logger logger("SagaMapProgressProfile");

/// Creates an empty record for this kind of node.
std::shared_ptr<NodeProgressProfile> MakeProgress(const NodeProfile& node) {
  if (dynamic_cast<const GateNodeProfile*>(&node)) return std::make_shared<GateProgressProfile>();
  if (dynamic_cast<const ShopNodeProfile*>(&node)) return std::make_shared<ShopProgressProfile>();
  if (dynamic_cast<const LevelNodeProfile*>(&node)) return std::make_shared<LevelProgressProfile>();
  // GetNodeProgress passes this null on, so other kinds of nodes never get a record.
  return nullptr;
}

void RewardCompletedNode(const NodeProfile& node, const NodeProgressProfile& progress) {
  const auto boxes = Services::Need<RewardablesManager>().GetModule<MysteryBoxModule>();
  // Without the module, a completed gate still sends its event, with "NONE" as the reward. Boxes
  // are attempted for shops and levels too, but only gates send the event.
  const std::string boxType = boxes ? boxes->AttemptRewardMysteryBox(node, progress) : "NONE";
  if (dynamic_cast<const GateNodeProfile*>(&node)) {
    AnalyticsEventService::Send(KQAnalyticsEventOptions::LevelBossGate,
                                {{KQAnalyticsParameterOptions::RewardType, boxType}});
  }
}

}  // namespace

SagaMapProgressProfile::SagaMapProgressProfile() : CopiedByValue(CLASS_ID) {}

std::shared_ptr<NodeProgressProfile> SagaMapProgressProfile::GetNodeProgress(const NodeProfile* node,
                                                                             bool allowCreationOfData) {
  // Only the main path, whose path is empty, and the shop path have a map to store results in.
  // Nodes on other paths get null even if creation is allowed.
  if (!node || !(node->Path.empty() || node->Path == KQConstants::SHOP_PATH_KEY)) return nullptr;
  Nodes& nodes = node->Path.empty() ? LinearProgress : ShopProgress;
  const std::string key = NodeLocation(node).Export();
  const auto stored = nodes.Get(key);
  if (!stored && !allowCreationOfData) return nullptr;
  // Made even if a record is stored, because its type shows which type the node needs now. A
  // stored record of a different type is replaced, also when allowCreationOfData is false.
  auto empty = MakeProgress(*node);
  if (!empty || (stored && typeid(*stored) == typeid(*empty))) return empty ? stored : nullptr;
  // Nothing is stored yet, or the map has changed and the key now belongs to another kind of node.
  nodes.Set(key, empty);
  return empty;
}

std::shared_ptr<GateProgressProfile> SagaMapProgressProfile::GetGateProgress(const GateNodeProfile* node,
                                                                             bool allowCreationOfData) {
  return std::dynamic_pointer_cast<GateProgressProfile>(GetNodeProgress(node, allowCreationOfData));
}

std::shared_ptr<ShopProgressProfile> SagaMapProgressProfile::GetShopProgress(const ShopNodeProfile* node,
                                                                             bool allowCreationOfData) {
  return std::dynamic_pointer_cast<ShopProgressProfile>(GetNodeProgress(node, allowCreationOfData));
}

std::shared_ptr<LevelProgressProfile> SagaMapProgressProfile::GetLevelProgress(const NodeProfile* node,
                                                                               const std::string& uniqueID,
                                                                               bool allowCreationOfData) {
  const auto progress = GetNodeProgress(node, allowCreationOfData);
  // A gate has one record with several levels inside, so uniqueID selects the level. For a level
  // node uniqueID is ignored and may be empty. A shop keeps no results per level and gives null.
  if (auto* gate = dynamic_cast<GateProgressProfile*>(progress.get()))
    return gate->GetLevelProgress(node->GetLevelLocationIndexInNode(uniqueID));
  return std::dynamic_pointer_cast<LevelProgressProfile>(progress);
}

RecordProgressResult SagaMapProgressProfile::RecordProgress(const NodeProfile* node,
                                                            const std::string& uniqueID, int newStars,
                                                            float newScore) {
  RecordProgressResult result;
  const auto progress = GetNodeProgress(node, true);
  // Positions start at 1, so 0 stands for a missing record here and ends in the same error as a
  // level that the node doesn't contain.
  const int index = progress ? node->GetLevelLocationIndexInNode(uniqueID) : 0;
  if (index < 1) {
    logger.Error("the level '{}' has no place on the map, so its result is not kept", uniqueID);
    return result;
  }
  const NodeLocation here(node);
  const bool isShop = dynamic_cast<const ShopNodeProfile*>(node);
  // Has to be collected before the win is stored, since the new stars may open a shop. With 9
  // stars, a shop that needs 10 is in this list; if the win adds one star, the check after the win
  // finds it unlocked and reports it.
  const auto lockedShops = GetAllLockedShopsInWorld(here);
  const bool wasComplete = progress->DidComplete();
  // Read before the new result is stored, which may overwrite these values. Going from 1 star to 3
  // earns 2, while a replay with 2 stars after a best of 3 earns 0. Shops have no such record, so
  // their previous values stay 0.
  if (const auto previous = GetLevelProgress(node, uniqueID, true)) {
    result.PreviousScore = previous->Score;
    result.PreviousStars = previous->NumberOfStars;
    result.StarsJustEarned = std::max(0, newStars - previous->NumberOfStars);
  }
  // A gate with levels left to win stops here: the result has its stars, but nothing is unlocked
  // or rewarded.
  if (!progress->RecordProgress(index, newStars, newScore)) return result;

  if (isShop) {
    // Set for a repeated completion too. The reward below also requires that the shop wasn't
    // complete before.
    result.CompletedShop = here;
  } else {
    // A copy, because UpdateNextUnlockedNode changes the member. It has to stay the first operand
    // below, so that the comparison afterwards shows whether the path has moved.
    const auto highest = HighestNodeUnlocked;
    // The last node unlocks nothing, so only its first win counts.
    result.WasFirstTimeNextLinearPathNodeUnlocked =
        UpdateNextUnlockedNode(here) && !(wasComplete && HighestNodeUnlocked == highest);
    for (const auto& shop : lockedShops) {
      if (!result.UnlockedShop && IsShopUnlocked(*shop)) result.UnlockedShop = NodeLocation(shop.get());
    }
  }
  // Another device may have completed the shop during the level.
  const bool isNewShop = isShop && !wasComplete;
  if (isNewShop || result.WasFirstTimeNextLinearPathNodeUnlocked) RewardCompletedNode(*node, *progress);
  return result;
}

// Returns false for a replay of an earlier node, so the path only advances from its end. At the
// last node of the catalogue the next node is the node itself: the result is then true although
// HighestNodeUnlocked keeps its value.
bool SagaMapProgressProfile::UpdateNextUnlockedNode(const NodeLocation& completed) {
  const UniverseLoader& catalogue = UniverseAccessor::GetCatalogue();
  if (HighestNodeUnlocked != completed) return false;
  const auto next = catalogue.GetNextNodeAfter(catalogue.GetNodeByIndex(completed));
  if (!next) return false;
  HighestNodeUnlocked = NodeLocation(next.get());
  return true;
}

void SagaMapProgressProfile::ClampToCatalogue() {
  const UniverseLoader& catalogue = UniverseAccessor::GetCatalogue();
  const auto universe = catalogue.GetUniverse(UniverseKey);
  if (!universe || !HighestNodeUnlocked) return;
  // The restore comes before the check for a missing node, so a node that has returned to the
  // catalogue is used at once. Progress made in the meantime wins if it is further along.
  auto& elsewhere = HighestNodeElsewhere;
  if (elsewhere && catalogue.GetNodeByIndex(*elsewhere)) {
    if (HighestNodeUnlocked->CompareTo(*elsewhere) < 0) HighestNodeUnlocked = elsewhere;
    elsewhere.reset();
  }
  if (catalogue.GetNodeByIndex(*HighestNodeUnlocked)) return;
  // Starts in the node's own world and takes the last main path node of the first world that has
  // one. For example, if the player was at world 5, node 12 and the catalogue ends with world 3,
  // node 20, the player continues at 3/20 and 5/12 is kept in HighestNodeElsewhere. If no world
  // fits, nothing changes.
  for (int world = HighestNodeUnlocked->World; world > 0; --world) {
    const auto profile = universe->GetWorldByNumber(world);
    const auto last = profile ? profile->GetTheLastMainPathNode() : nullptr;
    if (!last) continue;
    // Keeps the further of the two locations, so that a second move back can't replace a higher
    // one saved earlier.
    if (!elsewhere || elsewhere->CompareTo(*HighestNodeUnlocked) < 0) elsewhere = HighestNodeUnlocked;
    HighestNodeUnlocked = NodeLocation(last.get());
    return;
  }
}

void SagaMapProgressProfile::UnlockPathAfterCompletedNode() {
  const UniverseLoader& catalogue = UniverseAccessor::GetCatalogue();
  if (!HighestNodeUnlocked) return;
  const auto progress = GetNodeProgress(catalogue.GetNodeByIndex(*HighestNodeUnlocked).get(), false);
  // Moves by one node at most. This also continues the path when a new catalogue adds nodes after
  // one that used to be the last.
  if (progress && progress->DidComplete()) UpdateNextUnlockedNode(*HighestNodeUnlocked);
}

bool SagaMapProgressProfile::IsLinearNodeUnlocked(const NodeLocation& index) const {
  if (index.Universe != UniverseKey || !HighestNodeUnlocked) return false;
  // The world decides first, and node numbers are compared only within the same world. With the
  // highest node at world 3, node 2, node 15 of world 2 is unlocked, but node 3 of world 3 isn't.
  if (HighestNodeUnlocked->World != index.World) return HighestNodeUnlocked->World > index.World;
  return HighestNodeUnlocked->Node >= index.Node;
}

bool SagaMapProgressProfile::HasPlayedAllAvailableNodes() const {
  const UniverseLoader& catalogue = UniverseAccessor::GetCatalogue();
  if (!HighestNodeUnlocked) return false;
  const auto node = catalogue.GetNodeByIndex(*HighestNodeUnlocked);
  // The catalogue returns the node itself as its own successor at the end of the map, which is how
  // the last node is recognized.
  if (!node || catalogue.GetNextNodeAfter(node) != node) return false;
  // Looks in the map directly, since GetNodeProgress may write and can't be called from a const
  // method.
  const NodeProgressProfile* progress = LinearProgress.Find(HighestNodeUnlocked->Export());
  return progress && progress->DidComplete();
}

MainPathStarsInfoForWorld SagaMapProgressProfile::GetCompletedStarsFractionInfo(
    std::shared_ptr<const WorldProfile> world) {
  MainPathStarsInfoForWorld info;
  // A null world has no nodes and gives "0/0", for which HasAllStars is true. Nodes other than
  // levels don't add to the total.
  for (const auto& node : world ? world->Nodes : WorldProfile::NodeList()) {
    if (!dynamic_cast<const LevelNodeProfile*>(node.get())) continue;
    info.TotalPossible += 3;
    const auto* level =
        dynamic_cast<const LevelProgressProfile*>(LinearProgress.Find(NodeLocation(node.get()).Export()));
    if (level) info.CompletedSoFar += level->NumberOfStars;
  }
  info.WorldProfile = std::move(world);
  return info;
}

int64_t SagaMapProgressProfile::GetTotalCompletedStars() const {
  int64_t stars = 0;
  // Goes through the records instead of the catalogue, so stars from nodes that the current
  // catalogue lacks still count.
  for (const auto& [key, node] : LinearProgress) {
    if (const auto* level = dynamic_cast<const LevelProgressProfile*>(&node)) stars += level->NumberOfStars;
  }
  return stars;
}

int SagaMapProgressProfile::GetGatesCompleted() const {
  int gates = 0;
  for (const auto& [key, node] : LinearProgress) {
    const auto* gate = dynamic_cast<const GateProgressProfile*>(&node);
    if (gate && gate->DidComplete()) ++gates;
  }
  return gates;
}

bool SagaMapProgressProfile::IsShopUnlocked(const ShopNodeProfile& shop) {
  // A completed shop stays unlocked even if a new catalogue asks for more stars than the player
  // has.
  if (IsShopCompleted(shop)) return true;
  const UniverseLoader& catalogue = UniverseAccessor::GetCatalogue();
  const auto world = catalogue.GetWorldByLocation(NodeLocation(&shop));
  return world && GetCompletedStarsFractionInfo(world).CompletedSoFar >= shop.NumberOfStarsNeededToUnlock;
}

bool SagaMapProgressProfile::IsShopCompleted(const ShopNodeProfile& shop) {
  const auto progress = GetShopProgress(&shop, false);
  return progress && progress->Completed;
}

std::vector<std::shared_ptr<ShopNodeProfile>> SagaMapProgressProfile::GetAllLockedShopsInWorld(
    const NodeLocation& location) {
  const UniverseLoader& catalogue = UniverseAccessor::GetCatalogue();
  const auto world = std::dynamic_pointer_cast<const KQWorldProfile>(catalogue.GetWorldByLocation(location));
  if (!world) return {};
  const int stars = GetCompletedStarsFractionInfo(world).CompletedSoFar;
  // A copy of the list, so that removing shops doesn't change the catalogue. A shop that needs
  // exactly the current number of stars is removed, in line with the comparison in IsShopUnlocked.
  auto locked = world->Shops;
  std::erase_if(locked, [&](const auto& shop) { return shop->NumberOfStarsNeededToUnlock <= stars; });
  return locked;
}

void SagaMapProgressProfile::Initialize(const std::string& universeKey) {
  UniverseProgressProfile::Initialize(universeKey);
  // Runs again on each access through UniverseProgressModule, so it must leave an existing
  // position alone. New players start at the first node of world 1.
  if (!HighestNodeUnlocked) HighestNodeUnlocked = NodeLocation(universeKey, 1, "", 1);
}

// Returns a reference to one of the two members, so a later change of the position shows through
// it. Copy the value to keep it.
const std::optional<NodeLocation>& SagaMapProgressProfile::GetHighestNode() const {
  const bool isElsewhere = HighestNodeUnlocked && HighestNodeElsewhere &&
                           HighestNodeUnlocked->CompareTo(*HighestNodeElsewhere) < 0;
  return isElsewhere ? HighestNodeElsewhere : HighestNodeUnlocked;
}

// Games of different versions have different catalogues, and would otherwise sync again and again.
bool SagaMapProgressProfile::HasSameValues(const SagaMapProgressProfile& other) const {
  // A device moved back to 3/20 with 5/12 set aside equals one that is at 5/12, provided that
  // their results match.
  return GetHighestNode() == other.GetHighestNode() && LinearProgress.HasSameValues(other.LinearProgress) &&
         ShopProgress.HasSameValues(other.ShopProgress);
}

// The names are those of the stored data and needn't match the members: LinearProgress is saved as
// "NodeProgressProfiles".
void SagaMapProgressProfile::Describe(Fields& fields) {
  UniverseProgressProfile::Describe(fields);
  fields("HighestNodeUnlocked", HighestNodeUnlocked);
  fields("HighestNodeElsewhere", HighestNodeElsewhere, FieldRule::OmitNone);
  fields("NodeProgressProfiles", LinearProgress);
  fields("ShopProgress", ShopProgress);
}
