#include "meta/progress/LevelProgressUpdater.h"

#include "meta/catalogue/UniverseAccessor.h"

void LevelProgressUpdater::RecordWinLevel(const LevelSelection& selection) {
  const auto* universe = UniverseAccessor::GetInstance();
  if (!universe || !selection.Node || !selection.Node->Path.empty()) return;
  // A gate opens with its last boss.
  const size_t index = selection.Node->GetLevelLocationIndexInNode(selection.UniqueIdentifier);
  if (index < selection.Node->GetUniqueIds().size()) return;
  const auto next = universe->GetManager().GetLoader().GetNextNodeAfter(selection.Node);
  const NodeLocation location(next.get());
  const auto highest = GetHighestNodeUnlocked();
  if (!highest || highest->CompareTo(location) < 0) _highestNodeUnlocked = location;
}

std::optional<NodeLocation> LevelProgressUpdater::GetHighestNodeUnlocked() {
  if (_highestNodeUnlocked) return _highestNodeUnlocked;
  const auto* accessor = UniverseAccessor::GetInstance();
  const auto universe = accessor ? accessor->GetManager().GetUniverse() : nullptr;
  const auto world = universe ? universe->GetWorldByNumber(1) : nullptr;
  const auto node = world ? world->GetTheFirstMainPathNode() : nullptr;
  if (!node) return std::nullopt;
  return NodeLocation(node.get());
}

bool LevelProgressUpdater::SelectNextLevel(const LevelSelection* last) {
  const auto* accessor = UniverseAccessor::GetInstance();
  if (!accessor) return false;
  KQUniverseManager& manager = accessor->GetManager();
  std::shared_ptr<NodeProfile> node;
  size_t index = 0;
  if (last && last->Node) {
    node = last->Node;
    index = node->GetLevelLocationIndexInNode(last->UniqueIdentifier);
    if (index >= node->GetUniqueIds().size()) {
      node = manager.GetLoader().GetNextNodeAfter(node);
      index = 0;
    }
  } else if (const auto highest = GetHighestNodeUnlocked()) {
    node = manager.GetLoader().GetNodeByIndex(*highest);
  }
  const auto ids = node ? node->GetUniqueIds() : std::vector<std::string>();
  if (index >= ids.size()) return false;
  auto level = node->GetConnectedLevelByUniqueId(ids[index]);
  if (!level) level = manager.BuildMini(ids[index]);
  if (!level || !level->Setup) return false;
  manager.SelectLevel(node, ids[index], level->Setup);
  return true;
}
