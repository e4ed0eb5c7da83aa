#include "debug/DebugManager.h"

#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "framework/core/Log.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/engine/extensions/AutoPlayerRunner.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/LevelProgressUpdater.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

namespace {

using NodePtr = std::shared_ptr<NodeProfile>;

const Logger logger("DebugManager");

KQUniverseManager& Catalogue() {
  return UniverseAccessor::GetInstance()->GetManager();
}

std::shared_ptr<SagaMapProgressProfile> Progress() {
  return ApplicationContext::Instance()
      ->PlayerManager->UniverseProgressModule.GetActiveSagaMapProgressProfile();
}

/// The map opens there.
void Remember(const NodeLocation& location) {
  ClientSessionData::LastPlayedNodeLocationDuringThisSession = location;
}

void GoToMap() {
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
}

void UnlockTo(const NodeLocation& location) {
  Progress()->ForceUnlockToLevel(location);
  Remember(location);
}

/// The one that a player would meet next there; null when its entry isn't loaded.
MiniLevelPtr FindNextLevel(const NodePtr& node) {
  const MiniLevelList levels = node->GetConnectedLevelIds();
  int defeated = 0;
  if (const auto* gate = dynamic_cast<const GateNodeProfile*>(node.get())) {
    defeated = Progress()->GetGateProgress(gate, true)->NumberOfDefeatedLevels;
  } else if (dynamic_cast<const ShopNodeProfile*>(node.get())) {
    defeated = ShopProgressProfile::NumberOfDefeatedLevels();
  }
  return levels.empty() ? nullptr : levels[std::min(levels.size() - 1, static_cast<size_t>(defeated))];
}

}  // namespace

void DebugManager::BeatCurrentLevelFromCheatUIButton(NodePtr node, int stars) {
  if (!node) node = Catalogue().GetLoader().GetNodeByIndex(*Progress()->HighestNodeUnlocked);
  const MiniLevelPtr level = node ? FindNextLevel(node) : nullptr;
  if (!level) return;
  const auto selection = Catalogue().SelectLevel(node, level->UniqueIdentifier, level->Setup);
  Catalogue().GetSelector().ClearOverrideInGameSelection();
  GameSummaryUpdate summary;
  summary.HasWon = true;
  summary.Stars = stars;
  summary.FinalScore = 1;
  LevelProgressUpdater::RecordWinLevel(nullptr, summary, *selection);
  Remember(selection->Index);
  GoToMap();
}

void DebugManager::FailCurrentLevel() {
  const auto& last = ClientSessionData::LastPlayedNodeLocationDuringThisSession;
  const auto node = std::dynamic_pointer_cast<LevelNodeProfile>(
      last ? Catalogue().GetLoader().GetNodeByIndex(*last) : nullptr);
  if (!node) return;
  GameHistoryData& history = ApplicationContext::Instance()->PlayerManager->PlayerData().History.Game;
  const LevelLocation location(node.get(), node->LevelIdentifier);
  ++history.GetLevelHistory(node.get(), location)->NumberOfLossesBeforeWinning;
  logger.Warn("Fail Current Level");
}

void DebugManager::UnlockToLevel(const NodeLocation& location) {
  UnlockTo(location);
  GoToMap();
}

void DebugManager::UnlockToLevel11() {
  UnlockToLevel({KQConstants::MAIN_UNIVERSE_KEY, 2, "", 1});
}

void DebugManager::UnlockToLevel21() {
  for (const char* idea : {"shop-intro", "shop-enter-first-level", "shop-enter-second-level"}) {
    TutorialViewManager::MarkSeeOnlyOnceTutorialAsComplete(idea);
  }
  UnlockToLevel({KQConstants::MAIN_UNIVERSE_KEY, 3, "", 1});
}

void DebugManager::UnlockToEndOfWorld() {
  const auto world = Catalogue().GetLoader().GetWorldByLocation(*Progress()->HighestNodeUnlocked);
  if (!world || world->Nodes.size() < 2) {
    logger.Warn("Too few nodes in this world to unlock before end");
    return;
  }
  const NodePtr last = world->GetTheLastMainPathNode();
  UnlockTo(NodeLocation(last.get()));
  logger.Info("Unlocked: Uni {0} World {1} Level {2}", last->AssociatedUniverseId, last->AssociatedWorldId,
              last->DisplayNumber);
  GoToMap();
}

void DebugManager::UnlockAllLevels() {
  const auto last = Catalogue().GetLoader().GetHighestLevelInUniverse(Catalogue().GetUniverse().get());
  if (last) UnlockToLevel(*last);
}

void DebugManager::UnlockToNextGate() {
  const UniverseLoader& loader = Catalogue().GetLoader();
  const NodeLocation highest = *Progress()->HighestNodeUnlocked;
  NodePtr node = loader.GetNodeByIndex({highest.Universe, highest.World, "", highest.Node});
  while (node) {
    const NodePtr next = loader.GetNextNodeAfter(node);
    // The last node is followed by itself.
    if (next == node) break;
    node = next;
    if (!dynamic_cast<GateNodeProfile*>(node.get())) continue;
    UnlockTo(NodeLocation(node.get()));
    break;
  }
  GoToMap();
}

void DebugManager::RevertToLastGate() {
  NodePtr node = Catalogue().GetLoader().GetNodeByIndex(*Progress()->HighestNodeUnlocked);
  while (node && !dynamic_cast<GateNodeProfile*>(node.get())) {
    node = SagaMapProgressProfile::GetPreviousNode(NodeLocation(node.get()));
  }
  if (node) {
    const NodeLocation gate(node.get());
    Progress()->ForceRevertToLevel(gate);
    Remember(gate);
  }
  GoToMap();
}

void DebugManager::ClearShopProgressForEveryShopInCurrentWorld() {
  const UniverseSelector& selector = Catalogue().GetSelector();
  const std::string& selected = selector.GetUniverseSelection();
  if (!selected.empty() && selected != KQConstants::MAIN_UNIVERSE_KEY) return;
  const auto universe = Catalogue().GetLoader().GetUniverse(KQConstants::MAIN_UNIVERSE_KEY);
  const auto world = std::dynamic_pointer_cast<KQWorldProfile>(
      universe ? universe->GetWorldByNumber(selector.GetWorldSelection()) : nullptr);
  if (!world) return;
  for (const auto& shop : world->Shops) Progress()->GetShopProgress(shop.get(), true)->LoseAllProgress();
  GoToMap();
}

void DebugManager::UnlockDebugUniverseLevels(const UniverseProfile& universe) {
  if (universe.Id == KQConstants::MAIN_UNIVERSE_KEY) return;
  const auto last = Catalogue().GetLoader().GetHighestLevelInUniverse(&universe);
  if (last) Progress()->ForceUnlockToLevel(*last);
}

void DebugManager::InstantReplayHandler(const std::string& extensionCode, const AnyValue::Map& data) {
  if (!DeviceInfo::ShowDebug() || extensionCode != InstantReplayCode) return;
  const AnyValue* replay = data.Find("ir");
  const auto* parts = replay ? replay->As<AnyValue::Map>() : nullptr;
  const AnyValue* text = parts ? parts->Find("data") : nullptr;
  const auto* recording = text ? text->As<std::string>() : nullptr;
  if (!recording) return;
  UniverseSelector& selector = Catalogue().GetSelector();
  selector.OverrideInGameSelection(AutoPlayerRunner::ReplaySelectionKey);
  selector.SelectLevel(*recording, AutoPlayerRunner::ReplaySelectionKey);
  BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
}
