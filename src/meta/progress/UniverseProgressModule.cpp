/*
 * Finds or creates the player's progress for a universe and answers questions about single levels
 * with it. Every lookup by universe goes through GetUniverseProgress, which stores missing
 * progress in the player's data and initializes it, so callers get a usable position. Level
 * queries check that the node is unlocked before they touch its record.
 */
#include "meta/progress/UniverseProgressModule.h"

#include "framework/core/Services.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"

namespace {

/// Returns null if the node is locked.
std::shared_ptr<NodeProgressProfile> GetUnlockedNode(SagaMapProgressProfile* saga,
                                                     const NodeLocation& location) {
  // Has to come before GetNodeProgress, which creates a missing record: asking about a locked node
  // should leave no trace in the player's data.
  if (!saga || !saga->IsLinearNodeUnlocked(location)) return nullptr;
  return saga->GetNodeProgress(UniverseAccessor::GetCatalogue().GetNodeByIndex(location).get(), true);
}

}  // namespace

void UniverseProgressModule::InitUniverseProgresses(PlayerData& data) const {
  // Also drops progress in universes that the catalogue no longer contains.
  data.UniverseProgresses.Clear();
  for (const auto& universe : UniverseAccessor::GetCatalogue().GetAllUniverses()) {
    auto progress = std::make_shared<SagaMapProgressProfile>();
    progress->Initialize(universe->Id);
    data.UniverseProgresses.Set(universe->Id, progress);
  }
}

std::shared_ptr<UniverseProgressProfile> UniverseProgressModule::GetUniverseProgress(
    const std::string& universe) const {
  // A reference to the stored entry, so the new progress below becomes part of the player's data.
  // The universe isn't checked against the catalogue here.
  auto& progress = _account.GetPlayerData()->UniverseProgresses[universe];
  if (!progress) progress = std::make_shared<SagaMapProgressProfile>();
  progress->Initialize(universe);
  return progress;
}

std::shared_ptr<SagaMapProgressProfile> UniverseProgressModule::GetSaga(const std::string& universe) const {
  return std::dynamic_pointer_cast<SagaMapProgressProfile>(GetUniverseProgress(universe));
}

std::shared_ptr<SagaMapProgressProfile> UniverseProgressModule::GetActiveSagaMapProgressProfile() const {
  const KQUniverseManager& manager = Services::Need<UniverseAccessor>().GetManager();
  const std::string& selected = manager.GetSelector().GetUniverseSelection();
  const UniverseLoader& loader = manager.GetLoader();
  // A selection that the catalogue doesn't contain falls back to the default universe, instead of
  // creating progress for it.
  return GetSaga(loader.GetUniverse(selected) ? selected : loader.DefaultUniverse);
}

std::shared_ptr<SagaMapProgressProfile> UniverseProgressModule::GetMainSagaMapProgressProfile() const {
  return GetSaga(Main);
}

void UniverseProgressModule::CheckForIncrementUnlocked() const {
  for (const auto& progress : _account.GetPlayerData()->UniverseProgresses.Values()) {
    const auto saga = std::dynamic_pointer_cast<SagaMapProgressProfile>(progress);
    if (!saga) continue;
    // Comes first, because the next step looks up the highest node in the catalogue and does
    // nothing if it is missing.
    saga->ClampToCatalogue();
    saga->UnlockPathAfterCompletedNode();
  }
}

bool UniverseProgressModule::HasCompletedLinearPathLevel(const LevelLocation& location) const {
  const auto node = GetUnlockedNode(GetSaga(location.NodeLocation.Universe).get(), location.NodeLocation);
  const auto* gate = dynamic_cast<const GateProgressProfile*>(node.get());
  // Within an unfinished gate, a level is complete once that many levels are defeated: with 2
  // defeated, levels 1 and 2 are complete and level 3 isn't.
  return node &&
         (node->DidComplete() || (gate && gate->NumberOfDefeatedLevels >= location.LocationIndexInNode));
}

bool UniverseProgressModule::HasUnlockedLinearPathLevel(const LevelLocation& location) const {
  const auto saga = GetSaga(location.NodeLocation.Universe);
  // The first level opens together with its node. Later levels exist in gates and need all levels
  // before them defeated, so level 3 needs 2. For other nodes, a later position is never unlocked.
  if (location.LocationIndexInNode < 2) return saga && saga->IsLinearNodeUnlocked(location.NodeLocation);
  const auto node = GetUnlockedNode(saga.get(), location.NodeLocation);
  const auto* gate = dynamic_cast<const GateProgressProfile*>(node.get());
  return gate && gate->NumberOfDefeatedLevels >= location.LocationIndexInNode - 1;
}

std::shared_ptr<GateProgressProfile> UniverseProgressModule::GetGateProgress(
    const GateNodeProfile* gate) const {
  const auto progress = GetActiveSagaMapProgressProfile();
  return progress ? progress->GetGateProgress(gate, true) : nullptr;
}
