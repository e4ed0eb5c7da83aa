/*
 * Loads the map scene, plays what the last level changed, and keeps the map up to date while it is
 * open. KickOffLoadMap builds the world and hands over to BeginUnlockAnimationsOnMap, after which
 * the player gets control. OnFrame compares the present conditions with those of the frame before
 * and starts Refresh when something has changed and nothing is in the way. The long steps are
 * coroutines run through Guard; they share the UI block, the popup layer's block and _isStarting,
 * so a path that blocks must also see to the release.
 */
#include "ui/map/MapSceneController.h"

#include <unistd.h>

#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "engine/widgets/ScrollView.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/FailedSteps.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "guidance/story/StoryMissionService.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/account/KQDataStore.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/catalogue/WorldProfile.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/MapPopups.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/popups/RewardPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "services/downloads/DataRefreshManager.h"
#include "ui/drawer/DrawerView.h"
#include "ui/map/BadgesHudView.h"
#include "ui/map/SagaMapWorldView.h"
#include "ui/map/ShopNodeButton.h"
#include "ui/popups/missions/ToastOverlayController.h"
#include "ui/popups/rating/RateThisAppPopup.h"
#include "ui/popups/rating/StayUpToDatePopup.h"

namespace {

const Logger logger("MapSceneController");
constexpr double DelayBeforeAnimations = 0.5, DelayBeforeDeliveryReward = 0.45;
constexpr const char *EnterMap = TutorialTriggerPoints::EnterMap,
                     *ShopIntro = TutorialConceptOptions::ShopIntroTutorial,
                     *DeliveriesIntro = TutorialConceptOptions::DeliveryIntroTutorial;

KQUniverseManager& Catalogue() {
  return Services::Need<UniverseAccessor>().GetManager();
}
UniverseProgressModule& ProgressModule() {
  return Services::Need<PlayerManager>().UniverseProgressModule;
}
// Needs an active profile. Fetch it anew after a wait instead of keeping the reference, because
// the active profile can be exchanged for another one, which HasOtherResults looks for.
SagaMapProgressProfile& Progress() {
  return *ProgressModule().GetActiveSagaMapProgressProfile();
}

void ApplyDownloads(bool updateDisplays, std::function<void()> onDone) {
  Services::Need<DataRefreshManager>().ApplyAnyPendingGameDataDownloads([onDone](bool) { onDone(); },
                                                                        updateDisplays);
}

}  // namespace

void MapSceneController::Describe(Fields& fields) {
  KQSceneController::Describe(fields);
  fields("SagaMap", SagaMap, FieldRule::Required);
  fields("Drawer", Drawer);
  fields("BadgesHudView", BadgesHudView);
  fields("DelayBeforePopupAfterTruck", DelayBeforePopupAfterTruck);
}

void MapSceneController::OnFirstFrame() {
  KQSceneController::OnFirstFrame();
  StartRoutine(Guard(KickOffLoadMap()));
}

void MapSceneController::OnDestroy() {
  KQSceneController::OnDestroy();
  // The scene may have been left while popups were blocked.
  if (PopupController* layer = KQPopupAccessor::Instance()) layer->Unblock();
}

// Runs the steps and turns a std::exception into a log entry. The map is still uncovered and
// opened to the player, so that a failed step doesn't leave it blocked. Other exception types pass
// through and skip onCompletion.
Routine MapSceneController::Guard(Routine steps, Action onCompletion) {
  try {
    co_await steps;
  } catch (const std::exception& error) {
    logger.Error("The map may be incomplete: {}", error.what());
    // A coroutine can't co_await inside a handler, so the unblocking is passed as a callback. The
    // handle is tested because the scene may be gone by then.
    BaseSceneTransitionController::SceneHasLoaded(KQConstants::MapSceneName, [map = Handle(this)] {
      if (map) map->AllowAllInteractions();
    });
  }
  // Also after a failure, because the caller may have to remove the transition that covers the map.
  if (onCompletion) onCompletion();
}

Routine MapSceneController::KickOffLoadMap() {
  co_await Seconds(0);
  while (!ShowPartsOnceReady()) co_await Seconds(0.01);
  ReportTime("Game Ready");
  // Returns the boosters taken into the last level if the player made no move there.
  Services::Need<PlayerManager>().BoosterInventoryModule.GiveBackUnused();
  // Forgets the last level's box, because the map shows all unopened boxes itself.
  if (const auto boxes = Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>()) {
    boxes->RemoveCompletionReward();
  }
  Services::Need<ClientSessionData>().ClearReplayLevelSessionProfile();
  Catalogue().GetSelector().ClearOverrideInGameSelection();
  if (PopupController* layer = KQPopupAccessor::Instance()) layer->Block();
  // The manager may call this after the scene is gone. It then still calls done, so that whoever
  // waits for the refresh can go on.
  Services::Need<DataRefreshManager>().RefreshMap = [map = Handle(this)](Action done) {
    if (!map) return done();
    map->RefreshMapSceneAndShowPopups(std::move(done));
  };
  co_await Completion([](auto done) { ApplyDownloads(false, done); });
  // OnFrame compares against these. Taking them after the downloads keeps the data that is about
  // to be shown from causing a refresh, and the reset drops a refresh noted during loading.
  _previousConditions = {};
  _previousConditions.Evaluate();

  // A copy, because BeginUnlockAnimationsOnMap clears the session's data and still reads the flags
  // afterwards.
  const auto info = std::make_shared<MapAnimationData>(Services::Need<ClientSessionData>().MapAnimationData);
  const Action tutorial = GetTutorialOnMap(*info);
  info->WillShowTutorial = tutorial != nullptr;
  const bool isTruckBehind = info->ShouldShowEnteringPortal || info->ShouldAnimateTruckMoving;
  // A ride starts one node back: if node 12 has just been unlocked, the truck is placed before it
  // and driven there. The view opens on the last node played in this session, so after a replay of
  // node 5 the focus is 5 while the truck stands at 12.
  const NodeLocation truck =
      isTruckBehind ? Progress().GetNodeLocationBeforeHighestUnlocked() : *Progress().HighestNodeUnlocked;
  const NodeLocation focus =
      Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession.value_or(truck);
  Catalogue().GetSelector().SelectWorld(focus.World);
  co_await BuildMapScene(true);
  // BuildMapScene has put the truck on the highest unlocked node, so for a ride it is moved back
  // here, before the scene is reported as loaded.
  PrepareAnimationsOnMapReturn(*info, truck, focus);
  DataRefreshManager::UpdateDisplay();
  SceneEndedLoading();
  co_await Completion(
      [](auto done) { BaseSceneTransitionController::SceneHasLoaded(KQConstants::MapSceneName, done); });
  co_await BeginUnlockAnimationsOnMap(info, tutorial);
}

// The shop has priority. On such a visit AttachDeliveryTutorial isn't called, so it doesn't try to
// unlock the deliveries either.
MapSceneController::Action MapSceneController::GetTutorialOnMap(const MapAnimationData& info) {
  const Action shop = AttachShopTutorial(info);
  return shop ? shop : AttachDeliveryTutorial();
}

MapSceneController::Action MapSceneController::AttachShopTutorial(const MapAnimationData& info) {
  const auto universe = std::dynamic_pointer_cast<KQUniverseProfile>(
      Catalogue().GetLoader().GetUniverse(KQConstants::MAIN_UNIVERSE_KEY));
  const auto shop = universe ? universe->GetFirstShopNode() : nullptr;
  if (!shop || !Progress().IsShopUnlocked(*shop) || Progress().IsShopCompleted(*shop) ||
      !TutorialViewManager::WillTriggerTutorial(EnterMap, ShopIntro)) {
    return nullptr;
  }
  // Keeps the location and not the button, since showing the intro may reload the world and its
  // buttons.
  const Action show = [map = Handle(this), location = NodeLocation(shop.get())] {
    if (map) map->StartRoutine(map->Guard(map->PanAndTriggerShopIntro(location)));
  };
  if (info.ShouldAnimateTruckMoving) return show;
  return [show] { MapPopups::ShowShopIntroPopup(show); };
}

MapSceneController::Action MapSceneController::AttachDeliveryTutorial() {
  StoryMissionService& deliveries = Services::Need<StoryMissionService>();
  deliveries.TryToUnlockSystem();
  if (!deliveries.SystemIsAlreadyUnlocked() || deliveries.HasSeenTutorialStoryMission() ||
      !TutorialViewManager::WillTriggerTutorial(EnterMap, DeliveriesIntro)) {
    return nullptr;
  }
  return [drawer = Drawer] {
    TutorialViewManager::AttemptToTriggerTutorial({EnterMap, DeliveriesIntro, nullptr, drawer.Get()});
  };
}

Routine MapSceneController::PanAndTriggerShopIntro(NodeLocation shop) {
  // BeginUnlockAnimationsOnMap has released the UI before calling the tutorial, so it is blocked
  // again for the pan.
  BaseSceneTransitionController::BlockUi();
  UniverseSelector& selector = Catalogue().GetSelector();
  // A shop in another world than the selected one needs a full reload first. Recording it as the
  // last played node makes KickOffLoadMap focus on it too, until another node is recorded.
  if (selector.GetWorldSelection() != shop.World) {
    selector.SelectWorld(shop.World);
    Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession = shop;
    co_await Completion([this](auto done) { ReloadMapSceneWithTransitionAnimation(true, done); });
  }
  IWorldView* world = SagaMap->GetWorldView();
  const Handle<ShopNodeButton> button = dynamic_cast<ShopNodeButton*>(world->GetButtonForNode(shop));
  co_await Completion([&](auto done) { world->PanMapToShop(button.Get(), done); });
  BaseSceneTransitionController::UnBlockUi();
  TutorialViewManager::AttemptToTriggerTutorial({EnterMap, ShopIntro, nullptr, button.Get()});
  TutorialViewManager::MarkSeeOnlyOnceTutorialAsComplete(ShopIntro);
}

// Limits the selection to worlds that exist and that the player has reached. With 5 worlds and
// progress in world 7, selections of 0 or 6 become 5, and 3 stays. Without a universe the limit is
// 0, and world 1 is selected.
int MapSceneController::UseSelectedWorldIfValid() {
  UniverseSelector& selector = Catalogue().GetSelector();
  // The map may have become shorter than the player's progress.
  const auto universe = Catalogue().GetUniverse();
  const int last = universe ? static_cast<int>(universe->Worlds.size()) : 0;
  const int highest = std::min(Progress().HighestNodeUnlocked->World, last);
  if (selector.GetWorldSelection() < 1 || selector.GetWorldSelection() > highest) {
    selector.SelectWorld(std::max(1, highest));
  }
  return selector.GetWorldSelection();
}

int MapSceneController::GetCurrentWorldNumber() const {
  const auto world = SagaMap ? SagaMap->GetWorldProfile() : nullptr;
  return world ? world->NumberId : -1;
}

Routine MapSceneController::BuildMapScene(bool didChangeMaps) {
  ReportTime(fmt::format("Map Loading Started {}", ApplicationLifecycle::GetElapsed()));
  const auto universe = Catalogue().GetUniverse();
  // The old selection is read first, because UseSelectedWorldIfValid may replace it, and a
  // replaced selection counts as a change of map.
  const int selected = Catalogue().GetSelector().GetWorldSelection(), number = UseSelectedWorldIfValid();
  TutorialViewManager::ForceQuitTutorial();
  const bool isChanged = didChangeMaps || selected != number;
  // Saved before the view is rebuilt and restored only for the same map, since a place in one
  // world means nothing in another.
  const Vec2 place = SagaMap->ScrollView->NormalizedPosition();

  const auto world =
      std::dynamic_pointer_cast<KQWorldProfile>(universe ? universe->GetWorldByNumber(number) : nullptr);
  if (!world) logger.Error("the catalogue has no world {0}", number);
  if (world) co_await Completion([&](auto done) { Catalogue().LoadWorldAsync(world, done, false); });
  ReportTime("World Files Loaded");
  ReportTime(fmt::format("Begin Loading Assets {}", ApplicationLifecycle::GetElapsed()));
  SagaMap->InitializeObject(universe ? universe->Id : KQConstants::MAIN_UNIVERSE_KEY, number,
                            [&](const std::string& key, EngineObject& object) {
                              SagaMap->InitializeMapView(key, object, world, ProgressModule(), nullptr);
                            });
  ReportTime("World Object Loaded");
  SagaMap->BuildTruck(*Progress().HighestNodeUnlocked);
  if (!isChanged) SagaMap->ScrollView->SetNormalizedPosition(place);
  RefreshFriends();
  if (BadgesHudView) BadgesHudView->Populate();
  // A changed map waits for the reload of the scene and starts the music of its theme; an
  // unchanged one only waits for its prefabs.
  if (isChanged) {
    co_await Completion([](auto done) { ReloadThisScene(done); });
    BeginMapAudio();
  } else {
    co_await Completion([](auto done) { WaitOnDynamicPrefabs(done); });
  }
}

void MapSceneController::ReloadMapSceneWithTransitionAnimation(bool didChangeMaps, Action onCompletion) {
  StartRoutine(Guard(Reload(didChangeMaps), std::move(onCompletion)));
}

// ReloadScene and SceneHasLoaded form a pair around the build. If the build throws, Guard calls
// SceneHasLoaded in its place.
Routine MapSceneController::Reload(bool didChangeMaps) {
  co_await Completion([](auto done) { BaseSceneTransitionController::ReloadScene(false, done, false); });
  co_await BuildMapScene(didChangeMaps);
  co_await Completion(
      [](auto done) { BaseSceneTransitionController::SceneHasLoaded(KQConstants::MapSceneName, done); });
}

void MapSceneController::BeginMapAudio() {
  StopSceneAmbiance = false;
  const auto* view = dynamic_cast<const SagaMapWorldView*>(SagaMap->GetWorldView());
  Ambiance.SwitchToNewTheme(view ? view->ThemeName : "");
  BaseAudioManager::PlayAudio(AudioConstants::MUS_MAP_LOOP_PER + Ambiance.ThemeName);
}

void MapSceneController::StopMapAudio() {
  StopSceneAmbiance = true;
  AudioManager::ClearAmbiance();
}

void MapSceneController::PrepareAnimationsOnMapReturn(const MapAnimationData& info, const NodeLocation& truck,
                                                      const NodeLocation& focus) {
  const auto node = Catalogue().GetLoader().GetNodeByIndex(focus);
  if (info.ShouldShowEnteringPortal) {
    SagaMap->AutoScrollToPortalArea();
  } else if (node && SagaMap->GetWorldView()) {
    SagaMap->GetWorldView()->PanToNode(node.get());
  }
  if (!info.ShouldShowEnteringPortal && !info.ShouldAnimateTruckMoving) return;
  SagaMap->BuildTruck(truck);
  SagaMap->PrepareTruckForAnimation();
}

Routine MapSceneController::BeginUnlockAnimationsOnMap(std::shared_ptr<const MapAnimationData> info,
                                                       Action tutorial) {
  // The delivery's reward is shown after the toast and the animations.
  const auto waitsFor = std::make_shared<int>(2);
  // Counts down from 2, one for the toast and one for the animations, and the later caller starts
  // the reward. Without a toast the count drops to 1 at once, and the call after the animations
  // brings it to 0. If a tutorial is shown, that second call isn't made and the reward doesn't
  // start. The count is shared, because the toast may call after this routine has ended.
  const Action reward = [map = Handle(this), waitsFor] {
    if (--*waitsFor < 1 && map && Services::Need<StoryMissionService>().WillShowClaimReward())
      map->StartRoutine(map->Guard(map->ShowDeliveryReward()));
  };
  ToastOverlayController* notes = ToastOverlayController::Instance();
  if (!notes || !notes->CheckCanShowToast(reward)) --*waitsFor;
  if (notes) notes->ClearToastQueue();
  if (info->ShouldAnimateTruckMoving || info->CompletedShop || info->UnlockedShop ||
      info->ReplayedMainPathNodeWithNewAchievedStars) {
    BaseSceneTransitionController::BlockUi();
    co_await Seconds(DelayBeforeAnimations);
    co_await Completion([&](auto done) { SagaMap->AnimateTruckStarsShops(*info, done); });
  }
  BaseSceneTransitionController::BlockUi();
  // The nodes read this data when they set their state. Cleared before the animations, it would
  // let a redraw show their results too early; kept any longer, a later redraw would hide the
  // earned stars again.
  Services::Need<ClientSessionData>().MapAnimationData = MapAnimationData();
  co_await ShowWaitingBoxes();
  if (tutorial) {
    AllowAllInteractions();
    co_return tutorial();
  }
  if (Services::Need<StoryMissionService>().WillShowClaimReward()) co_return reward();
  const bool isPopupDue = TriggerMapPopups();
  // A popup that is already open takes the place of the next level's. The UI is released before
  // the selection, because OpenEntryPopup does nothing while the UI is blocked or a popup is
  // active.
  if (info->ShowNextLevelPopup && !isPopupDue) {
    co_await Seconds(DelayBeforePopupAfterTruck);
    AllowAllInteractions();
    SagaMap->SelectNode(*Progress().HighestNodeUnlocked);
  } else {
    AllowAllInteractions();
  }
}

// Shows the boxes and then the diamond. If it shows anything, it returns with the interactions
// blocked, so the caller has to release them; otherwise it leaves the blocks as they were.
Routine MapSceneController::ShowWaitingBoxes() {
  const auto boxes = Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>();
  const auto& fragments = Services::Need<PlayerManager>().DiamondFragmentsModule;
  const bool isDiamondWhole = fragments.GetFragments() >= fragments.DiamondBoxRequiredFragments();
  // The rewards of events are shown after their message.
  const bool isBoxWaiting =
      boxes && boxes->HasUnclaimed() && !Services::Need<LiveOpsManager>().HasUnannouncedPrizes();
  if (!isBoxWaiting && !isDiamondWhole) co_return;
  UnblockInteractions();
  if (isBoxWaiting) co_await Completion([&](auto done) { boxes->ShowUnclaimed(done); });
  if (isDiamondWhole) {
    const bool isFirstBox = !fragments.HasOpenedADiamondBox();
    co_await Completion([&](auto done) { RewardPopups::ShowGainDiamondFragmentPopup(isFirstBox, done); });
  }
  BlockAllInteractions();
}

// Tells whether a popup is open after the offers were made, whichever of them opened it. The
// rating takes the place of the StayUpToDatePopup, so the two aren't requested on the same visit.
bool MapSceneController::TriggerMapPopups() {
  if (RateThisAppPopup::WillShowRating()) {
    RateThisAppPopup::AttemptShowRating();
  } else {
    StayUpToDatePopup::TryToShowAfterLevel();
  }
  FriendsPopups::TryPeriodicSendLivesPopup();
  Services::Need<LiveOpsManager>().Flush("");
  if (BadgesHudView) BadgesHudView->Populate();
  const PopupController* layer = KQPopupAccessor::Instance();
  return layer && layer->IsActive();
}

void MapSceneController::UnblockInteractions() {
  BaseSceneTransitionController::UnBlockUi();
  if (PopupController* layer = KQPopupAccessor::Instance()) layer->Unblock();
}

// Also ends the starting phase. Until then IsAllowedToRefresh refuses, so OnFrame can't refresh a
// map that is still being loaded.
void MapSceneController::AllowAllInteractions() {
  UnblockInteractions();
  _isStarting = false;
}

void MapSceneController::BlockAllInteractions() {
  BaseSceneTransitionController::BlockUi();
  if (PopupController* layer = KQPopupAccessor::Instance()) layer->Block();
}

Routine MapSceneController::ShowDeliveryReward() {
  co_await Seconds(DelayBeforeDeliveryReward);
  UnblockInteractions();
  // Popups that were waiting come first, such as the thanks for connecting, whose coins may have completed
  // the task.
  for (const PopupController* layer = KQPopupAccessor::Instance(); layer && layer->IsActive();
       layer = KQPopupAccessor::Instance()) {
    co_await NextFrame();
  }
  co_await Completion(
      [](auto done) { Services::Need<StoryMissionService>().ClaimDeliveryTaskRewards(done); });
  // The rewards may include the last missing diamond fragment.
  co_await ShowWaitingBoxes();
  // ShowWaitingBoxes may have returned without blocking, so the block is set here while the
  // deliveries window is opened. Without a drawer or its button that step is left out.
  BlockAllInteractions();
  const NavigationButton* window =
      Drawer ? Drawer->Nav->GetButtonForOption(NavigatorViewOptionKeys::Deliveries) : nullptr;
  if (window) window->Btn->Invoke();
  AllowAllInteractions();
}

// Runs for each build, refresh and change of friends, but subscribes once: the listener calls this
// same method again, and _friendChanges is already set by then.
void MapSceneController::RefreshFriends() {
  PlayerFriendsManager& friends = Services::Need<PlayerFriendsManager>();
  IWorldView::FriendsByNode shown = friends.GetFriendsForSagaMapDisplay();
  // The map ignores an empty list, and would keep showing the last friend after that friend has left.
  if (shown.empty()) shown.Set(NodeLocation(), {});
  SagaMap->AddFriends(shown);
  if (!_friendChanges) _friendChanges = friends.Listeners.Listen([this] { RefreshFriends(); });
}

// IsWaitingToRefresh is left alone, so that OnFrame can carry it from frame to frame.
void MapSceneController::RefreshConditions::Evaluate() {
  DownloadsReady = Services::Need<DataRefreshManager>().AreDownloadsReady();
  InternetInitialized = Services::Need<IGameReadiness>().HaveOnlineAttemptsCompleted();
  Results = ProgressModule().GetActiveSagaMapProgressProfile();
  LastNode = Results->HighestNodeUnlocked;
}

void MapSceneController::OnFrame() {
  KQSceneController::OnFrame();
  if (!ApplicationContext::IsGameReady()) return;
  RefreshConditions now = _previousConditions;
  now.Evaluate();
  // A difference is visible in a single frame, because these conditions become the previous ones
  // below. If a download becomes ready while a popup is open, the flag stays set, and the refresh
  // can start once the popup has closed.
  if (!now.IsWaitingToRefresh) now.IsWaitingToRefresh = NeedsRefresh(_previousConditions, now);
  if (now.IsWaitingToRefresh && IsAllowedToRefresh(false)) {
    now.IsWaitingToRefresh = false;
    RefreshMapSceneAndShowPopups();
  }
  _previousConditions = now;
  ShowPendingProblems();
  if (std::exchange(_startedAudio, true)) return;
  BaseAudioManager::EnsureSoundFxAlignWithSetting();
  BaseAudioManager::EnsureMusicAlignsWithSetting();
}

void MapSceneController::ShowPendingProblems() {
  // Static, so the message about saving is shown once per run of the app and not on each visit to
  // the map.
  static bool isSavingProblemShown = false;
  if (!IsAllowedToRefresh(false)) return;
  if (!FailedSteps::Take().empty()) {
    ProblemPopups::OpenProblemOkPopup("START_FAILED_TITLE", "START_FAILED_MESSAGE", "OKAY_BUTTON", nullptr);
    return;
  }
  if (isSavingProblemShown || !Services::Need<KQDataStore>().IsFailing()) return;
  isSavingProblemShown = true;
  // If the folder is writable, the disk must be full.
  const bool isFull = access(Engine::Current().Options().PersistentFolder.c_str(), W_OK) == 0;
  ProblemPopups::OpenProblemOkPopup(isFull ? "CANT_SAVE_TITLE" : "CANT_WRITE_TITLE",
                                    isFull ? "CANT_SAVE_MESSAGE" : "CANT_WRITE_MESSAGE", "OKAY_BUTTON",
                                    nullptr);
}

// The first reason found is logged and ends the search. Pending messages count for as long as they
// exist, while downloads and the connection count only in the frame in which they become ready.
bool MapSceneController::NeedsRefresh(const RefreshConditions& before, const RefreshConditions& now) {
  if (now.DownloadsReady && Services::Need<LiveOpsManager>().HasPendingMessages()) {
    ReportTime("MAP REFRESH | Will Refresh for New Messages");
    return true;
  }
  if (!before.DownloadsReady && now.DownloadsReady) {
    ReportTime("MAP REFRESH | Will Refresh for New Downloads");
    return true;
  }
  // New progress matters here only if the selected world is that of the former last node or a
  // later one. If that node was in world 3, world 2 isn't refreshed for it, and world 3 is.
  if (before.LastNode && now.LastNode && !(*before.LastNode == *now.LastNode) &&
      Catalogue().GetSelector().GetWorldSelection() >= before.LastNode->World) {
    ReportTime("MAP REFRESH | Will Refresh for New Level Progress");
    return true;
  }
  if (HasOtherResults(before, now)) {
    ReportTime("MAP REFRESH | Will Refresh for Results of Another Device");
    return true;
  }
  if (!before.InternetInitialized && now.InternetInitialized) {
    ReportTime("MAP REFRESH | Will Refresh for Gained Internet");
    return true;
  }
  return false;
}

// Compares the records of the shown world after the active profile was exchanged for another.
// Changes within the same profile object aren't noticed here; the LastNode test looks for new
// progress.
bool MapSceneController::HasOtherResults(const RefreshConditions& before,
                                         const RefreshConditions& now) const {
  const auto world = SagaMap ? SagaMap->GetWorldProfile() : nullptr;
  if (!world || !before.Results || before.Results == now.Results) return false;
  return std::ranges::any_of(world->GetAllNodes(), [&](const auto& node) {
    const std::string id = NodeLocation(node.get()).Export();
    const auto find = [&](const SagaMapProgressProfile& results) {
      const NodeProgressProfile* level = results.LinearProgress.Find(id);
      return level ? level : results.ShopProgress.Find(id);
    };
    const NodeProgressProfile *old = find(*before.Results), *current = find(*now.Results);
    // A record that has just appeared counts as a change. One that is missing in both profiles or
    // equal in content doesn't.
    return old != current && !(old && old->IsEqual(current));
  });
}

// Refresh passes true, because it holds the UI block itself and would otherwise refuse its own
// last steps. An open drawer, popup or tutorial still counts then.
bool MapSceneController::IsAllowedToRefresh(bool allowBlocks) const {
  const PopupController* layer = KQPopupAccessor::Instance();
  if (_isStarting || (Drawer && Drawer->IsOpen()) || (layer && layer->IsActive()) ||
      TutorialViewManager::IsActive() || DeliveryNarrativeViewManager::IsActive()) {
    return false;
  }
  return allowBlocks ||
         (!BaseSceneTransitionController::IsUiBlocked() && !BaseSceneTransitionController::IsTransitioning());
}

void MapSceneController::RefreshMapSceneAndShowPopups(Action onCompletion) {
  StartRoutine(Guard(Refresh(), std::move(onCompletion)));
}

// Applies pending downloads and then updates the shown world's views without building the scene
// again. The UI block taken at the start is released in the last line, or through Guard if a step
// throws.
Routine MapSceneController::Refresh() {
  BaseSceneTransitionController::BlockUi();
  ReportTime("MAP REFRESH | Will Refresh Map");
  co_await Completion([](auto done) { ApplyDownloads(true, done); });
  ReportTime("MAP REFRESH | Did Apply Downloads");
  UniverseSelector& selector = Catalogue().GetSelector();
  if (selector.GetWorldSelection() < 1) {
    logger.Error("world was invalid: {0}", selector.GetWorldSelection());
    selector.SelectWorld(GetCurrentWorldNumber());
  }
  const auto universe = Catalogue().GetUniverse();
  const auto world = std::dynamic_pointer_cast<KQWorldProfile>(
      universe ? universe->GetWorldByNumber(selector.GetWorldSelection()) : nullptr);
  // A world that the catalogue doesn't have leaves the old views in place; the events below are
  // still handled.
  if (world) {
    co_await Completion([&](auto done) { Catalogue().LoadWorldAsync(world, done, false); });
    ReportTime("MAP REFRESH | Did Update Levels");
    SagaMap->RefreshMapView(world, &ProgressModule());
    ReportTime("MAP REFRESH | Did Refresh World View");
    SagaMap->BuildTruck(*Progress().HighestNodeUnlocked);
    ReportTime("MAP REFRESH | Did Build Truck View");
    RefreshFriends();
    ReportTime("MAP REFRESH | Did Refresh Friend Views");
    ReportTime("MAP REFRESH | Did Refresh Views For Updated Map");
  }
  ReportTime("MAP REFRESH | Did Refresh Scene");
  // Tested again, because a popup or the drawer may have opened during the waits. The messages
  // then stay pending, and NeedsRefresh can find them again in a later frame.
  if (IsAllowedToRefresh(true)) {
    Services::Need<LiveOpsManager>().Flush("");
    ReportTime("MAP REFRESH | Did Flush Events");
    if (BadgesHudView) BadgesHudView->Populate();
    ReportTime("MAP REFRESH | Did Update Badges");
  }
  ReportTime("MAP REFRESH | Did Refresh Map");
  BaseSceneTransitionController::UnBlockUi();
}
