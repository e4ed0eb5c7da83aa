/*
 * Carries out the debug cheats: winning or failing levels, moving the unlocked position, resetting
 * shops and replacing the player. The progress cheats change the active saga map progress
 * directly. Where the map should open at the new place, they also store the location in the
 * session data, and they do so before the change of scene. Replacing the player goes further: it
 * switches the account, clears cached selections and preferences, and sends the game back through
 * its splash scene.
 */
#include "debug/DebugManager.h"

#include "app/start/GameInitializer.h"
#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "debug/ReplayReceiver.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/content/LiveOpsVariableDefaultsManager.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "meta/account/AccountManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/LevelProgressUpdater.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "services/online/GameSparksService.h"

namespace {

using NodePtr = std::shared_ptr<NodeProfile>;

const Logger logger("DebugManager");

KQUniverseManager& Catalogue() {
  return Services::Need<UniverseAccessor>().GetManager();
}

std::shared_ptr<SagaMapProgressProfile> Progress() {
  return Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
}

/// Makes the map open at this location.
void Remember(const NodeLocation& location) {
  Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession = location;
}

void GoToMap() {
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
}

// Changes progress and the remembered location together, but leaves the scene alone, so callers
// can still log or look further before they call GoToMap.
void UnlockTo(const NodeLocation& location) {
  Progress()->ForceUnlockToLevel(location);
  Remember(location);
}

/// Returns the level that the player would play next, or null if no level of the node is loaded.
MiniLevelPtr FindNextLevel(const NodePtr& node) {
  const MiniLevelList levels = node->GetConnectedLevelIds();
  // Stays 0 for ordinary nodes, which therefore yield their first level.
  int defeated = 0;
  if (const auto* gate = dynamic_cast<const GateNodeProfile*>(node.get())) {
    defeated = Progress()->GetGateProgress(gate, true)->NumberOfDefeatedLevels;
  } else if (dynamic_cast<const ShopNodeProfile*>(node.get())) {
    defeated = ShopProgressProfile::NumberOfDefeatedLevels();
  }
  // The count of defeated levels is the index of the next one, limited to the last. With 3 levels,
  // 1 defeat gives index 1, while 3 or more give index 2, so a finished node repeats its last
  // level.
  return levels.empty() ? nullptr : levels[std::min(levels.size() - 1, static_cast<size_t>(defeated))];
}

void LogError(const OnlineError& error) {
  logger.Error("The server didn't take the player: {}", error.Text);
}

// Drops the selections and cached defaults of the old player, then switches and saves the account
// before the scene changes. The splash scene alone isn't enough: the initializer is started again
// explicitly.
void RelaunchWith(const std::shared_ptr<PlayerData>& player) {
  Catalogue().GetSelector().ClearSelections();
  Services::Need<LiveOpsVariableService>().Defaults().ClearCache();
  AccountManager& account = Services::Need<AccountManager>();
  account.SwitchPlayer(player, nullptr);
  account.SaveNow();
  // Removes every preference on the device, including the notification answer that OSNotification
  // keeps there.
  Engine::Current().GetPreferences().DeleteAll();
  Engine::Current().GetPreferences().Save();
  BaseSceneTransitionController::TransitionToScene(KQConstants::SplashSceneName, false);
  if (auto* start = dynamic_cast<GameInitializer*>(&Services::Need<IGameReadiness>())) start->Initialize();
}

}  // namespace

void DebugManager::BeatCurrentLevelFromCheatUIButton(NodePtr node, int stars) {
  // Without a node, the cheat applies to the highest unlocked one.
  if (!node) node = Catalogue().GetLoader().GetNodeByIndex(*Progress()->HighestNodeUnlocked);
  const MiniLevelPtr level = node ? FindNextLevel(node) : nullptr;
  if (!level) return;
  // Makes the level the current selection first, because the win is recorded against the selection
  // returned here.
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
  const auto& last = Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession;
  const auto node = std::dynamic_pointer_cast<LevelNodeProfile>(
      last ? Catalogue().GetLoader().GetNodeByIndex(*last) : nullptr);
  // Stops when nothing has been played in this session, and also for gates and shops, since the
  // cast accepts level nodes only.
  if (!node) return;
  GameHistoryData& history = Services::Need<PlayerManager>().PlayerData().History.Game;
  const LevelLocation location(node.get(), node->LevelIdentifier);
  // Only the loss counter in the history changes; the player stays in the current scene.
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
  // Marks the optional shop tutorials as seen before the jump past them.
  for (const std::string& idea : TutorialConceptOptions::GetAllOptOutShopTutorials()) {
    TutorialViewManager::MarkSeeOnlyOnceTutorialAsComplete(idea);
  }
  UnlockToLevel({KQConstants::MAIN_UNIVERSE_KEY, 3, "", 1});
}

void DebugManager::UnlockToEndOfWorld() {
  const auto world = Catalogue().GetLoader().GetWorldByLocation(*Progress()->HighestNodeUnlocked);
  // A world needs at least two nodes; otherwise progress and scene stay as they are.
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
  // Looks the node up by universe, world and node number, with the third part of the location left
  // empty.
  NodePtr node = loader.GetNodeByIndex({highest.Universe, highest.World, "", highest.Node});
  while (node) {
    const NodePtr next = loader.GetNextNodeAfter(node);
    // The last node's successor is the node itself.
    if (next == node) break;
    node = next;
    // The test comes after the step forward, so a gate that is already the highest node doesn't
    // count. From node 4 with gates at 4 and 7, the walk passes 5 and 6 and unlocks up to 7.
    if (!dynamic_cast<GateNodeProfile*>(node.get())) continue;
    UnlockTo(NodeLocation(node.get()));
    break;
  }
  GoToMap();
}

void DebugManager::RevertToLastGate() {
  NodePtr node = Catalogue().GetLoader().GetNodeByIndex(*Progress()->HighestNodeUnlocked);
  // Here the current node is tested first: if it is a gate itself, progress goes back to that gate
  // and no further. The walk ends without a change when there is no previous node.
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
  // An empty selection counts as the main universe; in any other universe the cheat does nothing.
  if (!selected.empty() && selected != KQConstants::MAIN_UNIVERSE_KEY) return;
  const auto universe = Catalogue().GetLoader().GetUniverse(KQConstants::MAIN_UNIVERSE_KEY);
  const auto world = std::dynamic_pointer_cast<KQWorldProfile>(
      universe ? universe->GetWorldByNumber(selector.GetWorldSelection()) : nullptr);
  if (!world) return;
  // Clears the shared shop progress first, then the completed mark of each shop in the world.
  ShopProgressProfile::LoseAllProgress();
  for (const auto& shop : world->Shops) Progress()->GetShopProgress(shop.get(), true)->Completed = false;
  GoToMap();
}

void DebugManager::UnlockDebugUniverseLevels(const UniverseProfile& universe) {
  // Leaves the main universe alone, so the player's regular progress isn't unlocked along with the
  // debug levels. The map isn't reloaded either.
  if (universe.Id == KQConstants::MAIN_UNIVERSE_KEY) return;
  const auto last = Catalogue().GetLoader().GetHighestLevelInUniverse(&universe);
  if (last) Progress()->ForceUnlockToLevel(*last);
}

// Switches to the player that is already active, then sends the same data to the server.
void DebugManager::Debug_OverrideSave() {
  AccountManager& account = Services::Need<AccountManager>();
  account.SwitchPlayer(account.PlayerData, nullptr);
  Services::Need<GameSparksService>().Documents.SavePlayer(account.PlayerData, nullptr, LogError, true);
}

void DebugManager::Debug_RelaunchWithNewPlayer() {
  AccountManager& account = Services::Need<AccountManager>();
  GameSparksService& server = Services::Need<GameSparksService>();
  logger.Warn("resetting player progress playerId={0}", server.UserId());
  // Stored credentials are enough: a player who is offline at the moment but has logged in before
  // keeps the server's user id.
  const bool isKnownToServer = server.IsLoggedIn() || account.HasCredentials();
  const std::shared_ptr<PlayerData> player =
      account.MakeNewPlayer(isKnownToServer ? server.UserId() : AccountManager::OfflinePlayerId);
  // The Facebook link moves over to the new player.
  player->facebookId = account.PlayerData->facebookId;
  if (!isKnownToServer) return RelaunchWith(player);
  // The server must accept the new player before the game relaunches. If saving fails, the error
  // is logged and the current player stays active.
  server.Documents.SavePlayer(
      player, [player] { RelaunchWith(player); }, LogError, true);
}

// OnlineStore must be registered as a service before this object is created.
DebugManager::DebugManager() : _replays(std::make_unique<ReplayReceiver>(Services::Need<OnlineStore>())) {}

// Defined here, where ReplayReceiver is a complete type, as the unique_ptr needs for deleting it.
DebugManager::~DebugManager() = default;
