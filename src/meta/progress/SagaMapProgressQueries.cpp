/*
 * Answers where the player stands on the map by starting at HighestNodeUnlocked and walking back
 * through the catalogue, and moves that position for debugging. The highest unlocked node is
 * normally still to be won, so queries about achievements start before it, unless the whole map
 * has been played or a gate is partly won. Several of the non-const queries create missing records
 * on the way.
 */
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/GameHistoryData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"

// The player's position on the map: queries, and changes for debugging.

namespace {

using NodePtr = SagaMapProgressProfile::NodePtr;

// Null also if the catalogue has no such node, so callers have to check the result even for a set
// location.
NodePtr GetNode(const std::optional<NodeLocation>& location) {
  return location ? UniverseAccessor::GetCatalogue().GetNodeByIndex(*location) : nullptr;
}

int NumberOf(const NodePtr& node) {
  return node ? node->DisplayNumber : 0;
}

}  // namespace

NodePtr SagaMapProgressProfile::GetPreviousNode(const NodeLocation& index) {
  return UniverseAccessor::GetCatalogue().GetPreviousNode(index);
}

NodePtr SagaMapProgressProfile::GetNextMainPathNode(const NodeProfile* current) {
  const NodePtr node = current ? GetNode(NodeLocation(current)) : nullptr;
  const NodePtr next = node ? UniverseAccessor::GetCatalogue().GetNextNodeAfter(node) : nullptr;
  // The catalogue returns the last node as its own successor. Turning that into null lets a walk
  // along the path end.
  return next == node ? nullptr : next;
}

NodePtr SagaMapProgressProfile::GetPreviousLevelNode(const NodeLocation& index) {
  return UniverseAccessor::GetCatalogue().GetPreviousLevelNode(index);
}

NodePtr SagaMapProgressProfile::GetFirstLevelNode(const NodeLocation& index) {
  const NodePtr node = GetNode(index);
  return dynamic_cast<LevelNodeProfile*>(node.get()) ? node : GetPreviousLevelNode(index);
}

NodePtr SagaMapProgressProfile::GetHighestUnlockedLevelNode() const {
  return HighestNodeUnlocked ? GetFirstLevelNode(*HighestNodeUnlocked) : nullptr;
}

// With node 8 as the highest unlocked one, the search starts before it and skips gates: if node 7
// is a gate, the result is node 6. Only when node 8 is the last of the map and complete does the
// search include it.
NodePtr SagaMapProgressProfile::GetHighestAchievedLevelNode() const {
  if (!HighestNodeUnlocked) return nullptr;
  return HasPlayedAllAvailableNodes() ? GetFirstLevelNode(*HighestNodeUnlocked)
                                      : GetPreviousLevelNode(*HighestNodeUnlocked);
}

int SagaMapProgressProfile::GetHighestUnlockedLevelNumber() const {
  return NumberOf(GetHighestUnlockedLevelNode());
}

int SagaMapProgressProfile::GetHighestAchievedLevelNumber() const {
  return NumberOf(GetHighestAchievedLevelNode());
}

NodeLocation SagaMapProgressProfile::GetNodeLocationBeforeHighestUnlocked() const {
  return NodeLocation(HighestNodeUnlocked ? GetPreviousNode(*HighestNodeUnlocked).get() : nullptr);
}

bool SagaMapProgressProfile::IsNodeLastBeforeHighestUnlocked(const NodeProfile& node) const {
  const UniverseLoader& catalogue = UniverseAccessor::GetCatalogue();
  const NodePtr next = catalogue.GetNextNodeAfter(catalogue.GetNodeByIndex(NodeLocation(&node)));
  // An empty HighestNodeUnlocked equals no location, so the result is then false.
  return next && NodeLocation(next.get()) == HighestNodeUnlocked;
}

NodePtr SagaMapProgressProfile::GetHighestAchievedAnythingOnNode() {
  const NodePtr node = GetNode(HighestNodeUnlocked);
  if (!node || HasPlayedAllAvailableNodes()) return node;
  // For a node that isn't a gate the cast gives null, and so does GetGateProgress. A gate counts
  // from its first defeated level; before that, the node in front of it is the answer, or null at
  // the start of the map.
  const auto gate = GetGateProgress(dynamic_cast<GateNodeProfile*>(node.get()), true);
  return gate && gate->NumberOfDefeatedLevels > 0 ? node : GetPreviousNode(*HighestNodeUnlocked);
}

std::string SagaMapProgressProfile::GetAnalyticsNumberForHighestAchievedNode() {
  const NodePtr node = GetHighestAchievedAnythingOnNode();
  const auto gate = GetGateProgress(dynamic_cast<GateNodeProfile*>(node.get()), true);
  // Nodes other than gates use position 1.
  return KQUniverseManager::GetAnalyticsNumberForLevel(node.get(), gate ? gate->NumberOfDefeatedLevels : 1);
}

std::string SagaMapProgressProfile::GetAnalyticsNumberForHighestPlayedNode(GameHistoryData& history) {
  const NodePtr node = GetNode(HighestNodeUnlocked);
  const auto progress = GetNodeProgress(node.get(), true);
  // Also taken if the highest node isn't in the catalogue, since a null node has no record.
  if (!progress) return GetAnalyticsNumberForHighestAchievedNode();
  // Uses Find, because GetNodeHistory would create a record.
  const auto* attempts = history.LinearHistory.Find(NodeLocation(node.get()).Export());
  const bool hasFailed = attempts && attempts->DidPartiallyFailToAttempt();
  // An unlocked node without a win or a loss hasn't been played, so the previous achievement is
  // reported.
  if (!progress->DidPartiallyComplete() && !hasFailed) return GetAnalyticsNumberForHighestAchievedNode();
  int numberInNode = 1;
  if (const auto* gate = dynamic_cast<const GateProgressProfile*>(progress.get())) {
    numberInNode = gate->NumberOfDefeatedLevels;
    // After one defeated level, next is 2: a loss there reports 2, otherwise 1 stays. The limit
    // keeps next inside the gate when all its levels are defeated.
    const int next = std::min(numberInNode + 1, GateProgressProfile::MaxNumberLevels);
    const auto level = history.GetLevelHistory(node.get(), LevelLocation(node.get(), next));
    if (level->NumberOfLossesBeforeWinning > 0) numberInNode = next;
  }
  return KQUniverseManager::GetAnalyticsNumberForLevel(node.get(), numberInNode);
}

float SagaMapProgressProfile::CalculateMMR() {
  int counted = 0, stars = 0;
  for (NodePtr node = GetHighestAchievedLevelNode(); node && counted < 10;
       node = GetPreviousLevelNode(NodeLocation(node.get()))) {
    // The walk visits level nodes only, for which the unique id isn't needed.
    const auto level = GetLevelProgress(node.get(), "", true);
    if (!level) continue;
    ++counted;
    stars += level->NumberOfStars;
  }
  // Divides by the number of levels found, so short histories aren't pulled down: 3, 2 and 3 stars
  // give 8 / 3, about 2.67. No levels give 0.
  return counted ? static_cast<float>(stars) / static_cast<float>(counted) : 0;
}

void SagaMapProgressProfile::ForceUnlockToLevel(const NodeLocation& newHighest) {
  if (newHighest.Universe != UniverseKey || newHighest == HighestNodeUnlocked) return;
  for (NodePtr node = GetPreviousNode(newHighest); node; node = GetPreviousNode(NodeLocation(node.get()))) {
    const auto progress = GetNodeProgress(node.get(), true);
    // Stops at the first complete node, on the assumption that the path before it is complete too.
    // The target itself is unlocked but not completed.
    if (!progress || progress->DidComplete()) break;
    progress->ForceComplete();
  }
  HighestNodeUnlocked = newHighest;
}

void SagaMapProgressProfile::ForceRevertToLevel(const NodeLocation& newHighest) {
  if (newHighest.Universe != UniverseKey || !HighestNodeUnlocked) return;
  LinearProgress.Remove(newHighest.Export());
  // The walk below starts before the highest node, so it would never meet this target and would
  // remove all earlier results.
  if (newHighest == HighestNodeUnlocked) return;
  for (NodePtr node = GetPreviousNode(*HighestNodeUnlocked); node;
       node = GetPreviousNode(NodeLocation(node.get()))) {
    const NodeLocation location(node.get());
    LinearProgress.Remove(location.Export());
    if (location == newHighest) break;
  }
  HighestNodeUnlocked = newHighest;
}
