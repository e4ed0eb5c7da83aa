/*
 * Runs the map scene frame by frame and checks how progress, popups, deliveries, tutorials,
 * friends and the drawer show up there. The fixture loads the scene, and its helpers write wins
 * straight into the player's progress, so a test can reach a state without playing a level.
 * Changes to the services show once the map has been loaded again or has updated itself, which the
 * tests await with RunUntil. A shared log collects lines, and many tests end by requiring that it
 * is empty. A second fixture prepares changed data folders before the game is constructed.
 */
#include <fstream>

#include "FriendDocument.h"
#include "GamePlayer.h"
#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "engine/EngineFixture.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Graphics.h"
#include "engine/platform/Input.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "framework/core/Services.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "guidance/story/KQStoryMissionService.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/account/AccountData.h"
#include "meta/account/AccountManager.h"
#include "meta/account/DeviceGameSettings.h"
#include "meta/account/KQDataStore.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "sdk/online/OnlineStore.h"
#include "ui/drawer/DrawerView.h"
#include "ui/drawer/HelpSettings.h"
#include "ui/drawer/SettingsWindow.h"
#include "ui/drawer/WorldNavigatorFriendsPanel.h"
#include "ui/map/BadgesHudView.h"
#include "ui/map/BaseNodeButton.h"
#include "ui/map/DebugWorldView.h"
#include "ui/map/MainPathNodeButton.h"
#include "ui/map/MapSceneController.h"
#include "ui/map/ShopNodeButton.h"
#include "ui/map/TruckView.h"
#include "ui/popups/gates/EnterShopPopup.h"
#include "ui/popups/general/DeliveryTaskRewardPopup.h"
#include "ui/popups/missions/ToastOverlayController.h"
#include "ui/popups/rating/RateThisAppPopup.h"
#include "ui/popups/rating/StayUpToDatePopup.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/tutorials/UiTutorialExtensions.h"

namespace {

class MapSceneTest : public testing::Test, protected GamePlayer {
 protected:
  // The log is attached in the body, after the base has constructed the game, so lines written
  // during that construction aren't collected.
  explicit MapSceneTest(EngineOptions options = MakeOptions()) : GamePlayer(std::move(options)) {
    LogControl::AddTarget(Log);
  }
  // Runs before the members and the base are destroyed, so the log is detached while it still
  // exists.
  ~MapSceneTest() override { LogControl::RemoveTarget(Log); }

  // Returns false if RunUntil ends before the map has settled. Tests call it again to rebuild the
  // map from progress that they have changed.
  bool OpenMap() {
    Game->GetScenes().Load(KQConstants::MapSceneName);
    // The map is built a second time when the online services have answered, and takes no taps meanwhile.
    int quietFrames = 0;
    return RunUntil([&] {
      const bool isQuiet = Truck() && IsOnMap() && !KQPopupAccessor::Instance()->IsBlockedFromDisplaying() &&
                           Services::Need<IGameReadiness>().HaveOnlineAttemptsCompleted();
      // Four quiet frames in a row are needed: counts 1 to 3 don't pass, and a busy frame sets the
      // count back to zero. A calm of up to three frames between the two builds is therefore not
      // taken for the end.
      quietFrames = isQuiet ? quietFrames + 1 : 0;
      return quietFrames > 3;
    });
  }
  TruckView* Truck() const { return Game->FindComponent<TruckView>(); }
  // Dereferences the controller and its SagaMap unchecked, so it may be called only while the map
  // is open. The view is looked up on each call and so belongs to the map that is shown now.
  IWorldView& World() const { return *Game->FindComponent<MapSceneController>()->SagaMap->GetWorldView(); }
  // Null without an active popup and also when the active one has another type. Tests can
  // therefore poll it to await the level's popup or to prove its absence.
  static EnterLevelPopup* Entry() {
    return dynamic_cast<EnterLevelPopup*>(KQPopupAccessor::Instance()->GetActivePopup());
  }
  /// Records a win as the end of a level does.
  static void Win(const NodeLocation& location, int stars) {
    const auto progress =
        Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
    const auto node = Services::Need<UniverseAccessor>().GetManager().GetLoader().GetNodeByIndex(location);
    // Records only the first id of the node, whereas WinUpTo() goes through all of them.
    const auto result = progress->RecordProgress(node.get(), node->GetUniqueIds().front(), stars, 1000);
    // Recording alone changes the saved progress but not the session. The map opens at the
    // location stored here, and the result of the record is what the animations after the win are
    // prepared from.
    auto& run = Services::Need<ClientSessionData>();
    run.LastPlayedNodeLocationDuringThisSession = location;
    run.PrepareAnimationsForLevelCompletion(result, progress.get(), node.get());
  }
  /// Wins all levels before that node with three stars.
  static void WinUpTo(int world, int node) {
    const auto progress =
        Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
    // Ends because recording all levels of the highest node unlocks a further one. For a new
    // player, world 1 and node 5 record the nodes before node 5, which is then unlocked but not
    // won. The target has to lie ahead of the player.
    while (progress->HighestNodeUnlocked->World < world || progress->HighestNodeUnlocked->Node < node) {
      // Copied, because the records below move HighestNodeUnlocked while the location is still in
      // use.
      const NodeLocation location = *progress->HighestNodeUnlocked;
      const auto next = Services::Need<UniverseAccessor>().GetManager().GetLoader().GetNodeByIndex(location);
      for (const std::string& level : next->GetUniqueIds()) {
        progress->RecordProgress(next.get(), level, 3, 1000);
      }
    }
    ForgetBoxes();
  }
  /// Removes boxes that wait to be claimed, because the map would show them first.
  static void ForgetBoxes() { Services::Need<PlayerManager>().PlayerData().UnclaimedBoxes.clear(); }
  double Now() const { return Game->Time().Now; }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

/// Adds a world without a background picture at the end of the map, as a download could.
class MapOfNewWorldTest : public MapSceneTest {
 protected:
  // MakeOptions() means the static function of this class, which hides the one of GamePlayer. It
  // runs before the base is constructed, so the folders are filled when the game receives its
  // options.
  MapOfNewWorldTest() : MapSceneTest(MakeOptions()) {}

  static EngineOptions MakeOptions() {
    EngineOptions options = GamePlayer::MakeOptions();
    const std::filesystem::path downloaded = std::filesystem::path(options.PersistentFolder) / "new-world";
    std::filesystem::create_directories(downloaded / "Universes");
    std::ifstream shipped(GAME_SOURCE_FOLDER "/data/Universes/Universe_main.json");
    std::string road(std::istreambuf_iterator<char>(shipped), {});
    // The first closing bracket ends the first list in the file, so ["a", "b"] becomes ["a", "b",
    // "quiet-bay"]. This needs a list that has entries and contains no inner list. If the file
    // can't be read, the text is empty, find() returns npos and insert() throws std::out_of_range.
    road.insert(road.find(']'), R"(, "quiet-bay")");
    // The temporary stream is closed at the end of this statement, so the file is complete before
    // the options are returned.
    std::ofstream(downloaded / "Universes/Universe_main.json") << road;
    options.ExtraDataFolders = {downloaded, GAME_SOURCE_FOLDER "/tests/data/new-world"};
    return options;
  }
};

}  // namespace

TEST_F(MapSceneTest, WhatIsDueAfterALevelComesInPlaceOfTheNextOne) {
  ASSERT_TRUE(OpenMap());
  const NodeLocation first("main", 1, "", 1);
  Win(first, 3);
  Services::Need<PlayerManager>().PlayerData().History.AppRating.PopupShouldTrigger = true;
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  PopupController& popups = *KQPopupAccessor::Instance();
  ASSERT_TRUE(RunUntil([&] { return popups.GetActivePopup(); }));
  // After a win the map otherwise offers the next level, as the test of the truck's drive expects.
  // Here the rating has to take that place.
  EXPECT_TRUE(dynamic_cast<RateThisAppPopup*>(popups.GetActivePopup()));
  popups.GetActivePopup()->Close();
  ASSERT_TRUE(RunUntil([&] { return !popups.IsActive(); }));

  // The request is set in both passes. If no question comes in the second one, this is due to the
  // answer given in the first and not to a missing request.
  for (const bool wasAsked : {false, true}) {
    Services::Need<ClientSessionData>().ShouldAskForNotifications = true;
    ASSERT_TRUE(OpenMap());
    auto* question = dynamic_cast<StayUpToDatePopup*>(popups.GetActivePopup());
    // Both sides have to agree: in the first pass the question exists and wasAsked is false, in
    // the second it is null and wasAsked is true.
    EXPECT_EQ(question == nullptr, wasAsked);
    if (!question) continue;
    question->YesPleaseButton->Invoke();
    ASSERT_TRUE(RunUntil([&] { return !popups.IsActive(); }));
  }
}

TEST_F(MapSceneTest, ADeliveryIsToldPaidAndToldOn) {
  ASSERT_TRUE(OpenMap());
  WinUpTo(1, 5);
  KQStoryMissionService& deliveries = Services::Need<KQStoryMissionService>();
  deliveries.TryToUnlockSystem();
  ASSERT_TRUE(deliveries.StartFreshStoryMission("pier-breakfast"));
  // The task is completed outside the map, so its notification waits until the map is open.
  Game->GetScenes().Load(KQConstants::SplashSceneName);
  Game->RunFrame();
  Services::Need<MissionLifecycle>().AdvanceObjective("pier-breakfast-1", 40);
  EXPECT_FALSE(ToastOverlayController::Instance()->GetActivePopup());
  // Queues an event that competes with the delivery for the screen. It must not appear before the
  // chats are over and the drawer is closed, which the last steps of this test check.
  Services::Need<LiveOpsManager>().Queue({"Default_beach-gift_gift", ""});
  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([&] { return ToastOverlayController::Instance()->GetActivePopup(); }));
  PopupController& popups = *KQPopupAccessor::Instance();
  // Gives a reward that comes too early the time to appear while the note is still shown.
  for (int i = 0; i < 45; ++i) Game->RunFrame();
  EXPECT_FALSE(popups.GetActivePopup()) << "the reward waits for the note";

  const auto reward = [&] { return dynamic_cast<DeliveryTaskRewardPopup*>(popups.GetActivePopup()); };
  const auto* view = DeliveryNarrativeViewManager::Instance();
  bool hasSeenOpening = false;
  // Presses the button in each frame in which it runs, so the chat may have any number of lines.
  // The wait would also end if no chat came before the reward, hence the separate flag for the
  // opening.
  ASSERT_TRUE(RunUntil([&] {
    if (view->IsActive() && view->NextButton->IsRunning()) {
      hasSeenOpening = true;
      view->NextButton->Invoke();
    }
    return reward() && !reward()->IsOpening;
  }));
  EXPECT_TRUE(hasSeenOpening);
  const auto coins = [] { return Services::Need<PlayerManager>().PlayerData().CoinBalance; };
  // Only the difference counts, so the check doesn't depend on coins that the player already had.
  const int before = coins();
  Tap(*reward()->ClaimButton);
  EXPECT_EQ(coins(), before + 20);
  // The drawer opens and shows the next task.
  ASSERT_TRUE(RunUntil([&] { return view->IsActive() && view->NextButton->IsRunning(); }));
  EXPECT_FALSE(popups.IsActive()) << "an event has to wait";
  // Kept for a comparison after the second chat, which would move the end if it started the timer
  // again.
  const int64_t end = deliveries.GetCurrentStoryFinishUnixTime();
  // The back key closes one popup or window at a time, starting with the topmost.
  ProblemPopups::OpenProblemOkPopup("CANT_SAVE_TITLE", "CANT_SAVE_MESSAGE", "OKAY_BUTTON", nullptr);
  // The frames run before the key, because whatever was opened last may still be on its way in.
  // The effect isn't awaited here, so the callers follow with their own RunUntil.
  const auto pressBack = [&] {
    for (int i = 0; i < 60; ++i) Game->RunFrame();
    Game->GetInput().PushBack();
  };
  // The problem popup lies over the chat. The first press may close only the popup, the second
  // ends the chat, and the third closes the drawer, after which the event gets its turn.
  pressBack();
  ASSERT_TRUE(RunUntil([&] { return !popups.IsActive(); }));
  ASSERT_TRUE(view->IsActive());
  pressBack();
  ASSERT_TRUE(RunUntil([&] { return !view->IsActive(); }));
  EXPECT_EQ(deliveries.GetCurrentStoryFinishUnixTime(), end) << "only the first chat starts the timer";
  EXPECT_FALSE(deliveries.ShouldShowNarrativeForActiveChainMission());
  // The index starts at zero, so 1 is the second task. Leaving its chat with the back key counts
  // as having been told.
  EXPECT_EQ(deliveries.GetActiveChainMission()->IndexOfActiveMission(), 1);
  pressBack();
  EXPECT_TRUE(RunUntil([&] { return popups.GetActivePopup(); })) << "the event";
  // The message is evaluated only when the check fails, and then there is a first line to print.
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(MapSceneTest, NotesAboutDoneTasksFollowEachOtherAndNoneStaysBehind) {
  ASSERT_TRUE(OpenMap());
  ToastOverlayController& notes = *ToastOverlayController::Instance();
  for (int i = 0; i < 2; ++i) notes.ShowMissionToast(std::make_shared<MissionProgress>());
  // The handle becomes false when its note is destroyed, which the wait below relies on. A plain
  // pointer couldn't show that.
  const Handle first = notes.GetActivePopup();
  ASSERT_TRUE(first);
  EXPECT_TRUE(RunUntil([&] { return !first; }));
  EXPECT_TRUE(notes.GetActivePopup()) << "the other one";
  // Looks for the objects themselves, because a controller without an active note could still have
  // left one in the scene.
  EXPECT_TRUE(RunUntil([&] { return Game->FindComponents<DeliveryTaskToastPopup>(true).empty(); }));
}

TEST_F(MapSceneTest, TheFirstShopThatOpensIsShownFromAnyWorld) {
  ASSERT_TRUE(OpenMap());
  WinUpTo(3, 1);
  KnowsTutorials = false;
  // The key consists of the tutorial's name and the suffix for the map. Only this mark is removed,
  // so the other records of tutorials stay as they are.
  Services::Need<PlayerManager>().PlayerData().TutorialProgress.Remove(
      std::string(TutorialConceptOptions::ShopIntroTutorial) +
      TutorialViewManager::TUTORIAL_COMPLETED_MAP_KEY);
  // The level just won is in world 3, but the shop is in world 2. The map therefore has to leave
  // the world of the last level to show the shop.
  Win({"main", 3, "", 1}, 3);
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  // Gives null as long as the view, its step or the extension is missing, so it can be polled from
  // the first frame. The pointer is fetched anew for each use, because the step may end in
  // between.
  const auto hand = [&]() -> PointerInteractiveTutorialExtension* {
    const auto* tutorials = TutorialViewManager::Instance();
    const auto step = tutorials ? tutorials->GetActiveStep() : nullptr;
    return step ? step->GetExtensionType<ShopNodeButtonTutorialExtension>().get() : nullptr;
  };
  ASSERT_TRUE(RunUntil([&] { return hand() && hand()->IsButtonClickable(); }));
  EXPECT_EQ(Game->FindComponent<MapSceneController>()->GetCurrentWorldNumber(), 2);
  EXPECT_FALSE(KQPopupAccessor::Instance()->IsActive());
  // The tutorial's hand points to the shop.
  hand()->ForceButtonClick();
  EXPECT_TRUE(
      RunUntil([] { return dynamic_cast<EnterShopPopup*>(KQPopupAccessor::Instance()->GetActivePopup()); }));
  EXPECT_FALSE(TutorialViewManager::IsActive());
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(MapSceneTest, AFailedUpdateDoesNotBlockTouchesAndPopups) {
  ASSERT_TRUE(OpenMap());
  auto* map = Game->FindComponent<MapSceneController>();
  // Makes the reload fail, and keeps the view so that it can be put back once the failure has been
  // logged. World() must not be called in between, since it dereferences SagaMap.
  const auto view = std::exchange(map->SagaMap, nullptr);
  int completions = 0;
  map->ReloadMapSceneWithTransitionAnimation(true, [&] { ++completions; });
  EXPECT_TRUE(RunUntil([&] { return !Log->Lines.empty(); }));
  map->SagaMap = view;
  EXPECT_TRUE(RunUntil([&] { return IsOnMap(); }));
  // Zero would mean that the failure has swallowed the callback, and two that the callback ran
  // once for the failure and once more afterwards.
  EXPECT_EQ(completions, 1) << "the transition must not stay over the map";
}

TEST_F(MapSceneTest, ATutorialThatEndsEarlyGivesThePopupBackThatItHadTaken) {
  ASSERT_TRUE(OpenMap());
  WinUpTo(1, 4);
  KnowsTutorials = false;
  // Without any record of tutorials, the tap on node 4, which has just been unlocked, starts one.
  Services::Need<PlayerManager>().PlayerData().TutorialProgress.Clear();
  Tap(*World().GetButtonForNode({"main", 1, "", 4}));
  ASSERT_TRUE(RunUntil([] { return TutorialViewManager::IsActive(); }));
  // Changes the shape of the window in the middle of the tutorial. Entry() has to stay null, since
  // the tutorial holds the popup and it isn't the active one meanwhile.
  Game->SetScreenSize({768, 1024});
  for (int i = 0; i < 30; ++i) Game->RunFrame();
  EXPECT_FALSE(Entry());
  // The popup has to return as the active one and still work, so its button is tapped afterwards
  // to enter the level.
  TutorialViewManager::ForceQuitTutorial();
  ASSERT_TRUE(RunUntil([&] { return Entry() && !Entry()->IsOpening; }));
  EXPECT_FALSE(TutorialViewManager::IsActive());
  Tap(*Entry()->EnterLevelButton);
  EXPECT_TRUE(RunUntil([&] { return Scene(); }));
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(MapSceneTest, ANodeLeadsIntoItsLevelAndTheTruckDrivesOnAfterIt) {
  ASSERT_TRUE(OpenMap());
  const NodeLocation first("main", 1, "", 1), second("main", 1, "", 2);
  Tap(*World().GetButtonForNode(second));
  EXPECT_FALSE(KQPopupAccessor::Instance()->IsActive()) << "the second node is locked";
  Tap(*World().GetButtonForNode(first));
  ASSERT_TRUE(RunUntil([&] { return Entry() && !Entry()->IsOpening; }));
  Tap(*Entry()->EnterLevelButton);
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));

  // The level that was entered isn't played to its end. Its win is recorded directly before the
  // transition leads back to the map.
  Win(first, 3);
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  ASSERT_TRUE(RunUntil([&] { return Truck() && !BaseSceneTransitionController::IsTransitioning(); }));
  // The times below count from the first frame with a truck and without a transition: the truck
  // starts after about 2 seconds, stops at about 3.5, and the next level's popup follows at about
  // 4.8.
  const double shown = Now();
  const RectTransform& truck = *Truck()->Placement;
  const Vec2 start = truck.AnchoredPosition();
  // A tap while the drive is pending must neither open the first level nor delay the truck. The
  // times and the missing popup below prove both.
  Tap(*World().GetButtonForNode(first));
  ASSERT_TRUE(RunUntil([&] { return truck.AnchoredPosition() != start; }));
  EXPECT_NEAR(Now() - shown, 2.0, 0.2);
  // The wait ends in the first frame whose position equals the one before. std::exchange returns
  // the previous position and stores the current one. Beginning with the start can't end the wait
  // at once, because the truck has already left it.
  Vec2 last = start;
  ASSERT_TRUE(
      RunUntil([&] { return std::exchange(last, truck.AnchoredPosition()) == truck.AnchoredPosition(); }));
  EXPECT_NEAR(Now() - shown, 3.5, 0.25);
  EXPECT_FALSE(KQPopupAccessor::Instance()->IsActive());
  ASSERT_TRUE(RunUntil([&] { return Entry(); }));
  EXPECT_NEAR(Now() - shown, 4.8, 0.3);
  // The popup must belong to the second node, so the selection is compared as well as the popup's
  // presence.
  EXPECT_EQ(Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection()->Index,
            second);
  EXPECT_FALSE(Services::Need<ClientSessionData>().MapAnimationData.ShouldAnimateTruckMoving);
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(MapSceneTest, OpensAtTheLevelPlayedLast) {
  ASSERT_TRUE(OpenMap());
  WinUpTo(1, 9);
  // The truck is at level 10, where the map opens until a level was played.
  for (const int level : {10, 9, 1}) {
    const NodeLocation node("main", 1, "", level);
    // For level 10 the session stays untouched, which checks the default. This pass has to come
    // first, because the later ones store a location and no longer leave the default to be seen.
    if (level < 10) Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession = node;
    ASSERT_TRUE(OpenMap());
    const Rect place = World().GetButtonForNode(node)->GetRect()->WorldRect();
    const Rect screen = Game->FindComponent<Canvas>()->GetRect()->WorldRect();
    // Only the height is compared, since the question is whether the map has scrolled far enough.
    // The whole button must lie between the lower and the upper edge of the canvas.
    EXPECT_TRUE(place.Y > screen.Y && place.Top() < screen.Top()) << level;
  }
}

TEST_F(MapSceneTest, FriendsStandAtTheirNodesAndInTheirWorlds) {
  ASSERT_TRUE(OpenMap());
  const PlayerManager& player = Services::Need<PlayerManager>();
  PlayerFriendsManager& friends = Services::Need<PlayerFriendsManager>();
  friends.ProcessFriendsData(
      {MakeFriendDocument(player, "<b>Ann", "main_1_3"), MakeFriendDocument(player, "Bo", "main_1_3"),
       MakeFriendDocument(player, "Cy", "main_3_1"), MakeFriendDocument(player, "Di", "main_3_1")});
  // The test invokes the listeners itself, so that the open map takes over the new list.
  friends.Listeners();
  // This reference is used until the friends have left, so the map must not be loaded again before
  // that.
  const auto& third = dynamic_cast<MainPathNodeButton&>(*World().GetButtonForNode({"main", 1, "", 3}));
  EXPECT_TRUE(third.FriendsContainer->IsActive());
  // Ann comes first in the list and stands in front, Bo takes the second frame, and the third
  // stays hidden. The tag in her name must not change the id.
  EXPECT_EQ(third.FrontFriendImage->FacebookId, "id-<b>Ann");
  EXPECT_TRUE(third.SecondFriendFrame->IsActive());
  EXPECT_FALSE(third.ThirdFriendFrame->IsActive());

  Game->FindComponent<DrawerView>()->ChangeWindowViewState(NavigatorViewOptionKeys::Map);
  for (int i = 0; i < 30; ++i) Game->RunFrame();
  // Two friends are in the first world and two in the third, which is locked.
  EXPECT_EQ(Game->FindComponents<WorldNavigatorFriendsPanelCell>().size(), 4u);
  // Without PICTURES no file is written, and the checks stay the same.
  if (const char* folder = std::getenv("PICTURES")) {
    Game->GetService<Graphics>()->SaveScreenshot(std::filesystem::path(folder) / "friends.png");
  }
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
  friends.ProcessFriendsData({});
  friends.Listeners();
  EXPECT_FALSE(third.FriendsContainer->IsActive()) << "all friends have left";
  // The map must no longer listen after it was closed.
  Game->GetScenes().Load(KQConstants::SplashSceneName);
  Game->RunFrame();
  // Has no expectation of its own. A listener that the closed map had left behind would be called
  // here with its objects gone.
  Services::Need<PlayerFriendsManager>().Listeners();
}

TEST_F(MapSceneTest, TheSwitchesOfTheDrawerAreKeptAndTheBackKeyClosesIt) {
  ASSERT_TRUE(OpenMap());
  const auto pressBack = [&] {
    // The key comes before the frames, unlike in the test of the delivery, so the effect can be
    // checked as soon as the lambda returns.
    Game->GetInput().PushBack();
    for (int i = 0; i < 60; ++i) Game->RunFrame();
  };
  pressBack();
  EXPECT_TRUE(RunUntil([&] { return IsOnMap(); })) << "there is nothing to close";
  DrawerView& drawer = *Game->FindComponent<DrawerView>();
  drawer.ChangeWindowViewState(NavigatorViewOptionKeys::Settings);
  for (int i = 0; i < 60; ++i) Game->RunFrame();
  const auto& settings = *Game->FindComponent<SettingsWindow>();
  // The cast to a reference throws std::bad_cast if another kind of store is registered, which
  // ends the test here.
  auto& store = dynamic_cast<KQDataStore&>(Services::Need<IDataStore>());
  settings.MusicToggle->SetOn(false);
  // Pending data is written first and then read through a new DeviceGameSettings, so the checks
  // concern the stored value and not the state of the switch. Music and sound are stored apart:
  // switching off the first must leave the second on.
  store.WritePendingData();
  EXPECT_FALSE(DeviceGameSettings(store).LoadPlayerMusicSetting());
  EXPECT_TRUE(DeviceGameSettings(store).LoadPlayerSFXSetting());
  settings.SoundFXToggle->SetOn(false);
  store.WritePendingData();
  EXPECT_FALSE(DeviceGameSettings(store).LoadPlayerSFXSetting());
  Game->FindComponent<HelpSettings>()->PrivacyPolicyButton->Invoke();
  for (int i = 0; i < 60; ++i) Game->RunFrame();
  EXPECT_TRUE(KQPopupAccessor::Instance()->GetActivePopup()) << "nobody says that no browser opens";
  // The popup lies over the drawer, so the first press may take only the popup and the second the
  // drawer.
  pressBack();
  EXPECT_TRUE(drawer.IsOpen());
  pressBack();
  EXPECT_FALSE(drawer.IsOpen());
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(MapSceneTest, AnAnswerOfTheSupportShowsWhileThePlayerStays) {
  ASSERT_TRUE(OpenMap());
  const auto isBadgeShown = [&] {
    const NavigatorView& buttons = *Game->FindComponent<DrawerView>()->Nav;
    return buttons.GetButtonForOption(NavigatorViewOptionKeys::Settings)->RedNotification->IsActive();
  };
  const auto account = [] { return Services::Need<OnlineStore>().GetSession().User; };
  ASSERT_TRUE(RunUntil([&] { return !account().empty(); }));
  EXPECT_FALSE(isBadgeShown());
  // The folder bears the name of the account, so it can be created only after the session has a
  // user. The map isn't loaded again from here on, so the badge has to appear by itself.
  const std::filesystem::path letters = Folder / "online/support" / account();
  std::filesystem::create_directories(letters);
  std::ofstream(letters / "1-team.txt") << "Hello!";
  EXPECT_TRUE(RunUntil(isBadgeShown));
}

TEST_F(MapSceneTest, TheTruckHasATuneThatRestsForOtherMusic) {
  ASSERT_TRUE(OpenMap());
  // Other music may silence the tune by stopping it, muting it or lowering its volume, so all
  // three are checked. The source is fetched on each call and may be missing.
  const auto isHeard = [&] {
    const AudioSource* tune = Truck()->Audio.Get();
    return tune && tune->IsPlaying() && !tune->IsMuted && tune->Volume > 0;
  };
  EXPECT_TRUE(RunUntil(isHeard));
  BaseAudioManager::PlayAudio(AudioConstants::MUSIC_BOSS_POPUP);
  EXPECT_TRUE(RunUntil([&] { return !isHeard(); }));
  // The name of the tune is a common beginning followed by the theme of this truck. Playing it
  // again has to end the rest.
  BaseAudioManager::PlayAudio(AudioConstants::MUS_MAP_LOOP_PER + Truck()->OptionalTheme);
  EXPECT_TRUE(RunUntil(isHeard));
}

TEST_F(MapSceneTest, NewProgressIsShownOnceTheDrawerIsClosed) {
  ASSERT_TRUE(OpenMap());
  DrawerView& drawer = *Game->FindComponent<DrawerView>();
  drawer.ChangeWindowViewState(NavigatorViewOptionKeys::Settings);
  // Progress changes while the drawer is open. The map must hold the update back, so the truck
  // still stands at node 1 after 60 frames.
  WinUpTo(1, 3);
  for (int i = 0; i < 60; ++i) Game->RunFrame();
  EXPECT_EQ(Truck()->LastLocation.Node, 1);
  drawer.Close();
  // Checks for the truck in each frame, because there may be none while the map is updated.
  ASSERT_TRUE(RunUntil([&] { return Truck() && Truck()->LastLocation.Node == 3; }));
  EXPECT_FALSE(World().GetButtonForNode({"main", 1, "", 3})->NodeIsLocked());
  ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
}

TEST_F(MapSceneTest, ShowsStarsWonOnAnotherDevice) {
  ASSERT_TRUE(OpenMap());
  const NodeLocation first("main", 1, "", 1);
  Win(first, 1);
  // Index 2 is the third star, which a win with one star leaves off. The button is fetched anew on
  // each call, because the map may be rebuilt after the sync.
  const auto isLastStarOn = [&] {
    const auto& level = dynamic_cast<const MainPathNodeButton&>(*World().GetButtonForNode(first));
    return level.Stars[2]->CurrentState() == Animator::Hash("ANIM_NodeStar_On");
  };
  ForgetBoxes();
  // Drops what the win has prepared for the session. The truck then has to reach node 2 because
  // the map notices the new progress.
  Services::Need<ClientSessionData>().MapAnimationData = {};
  ASSERT_TRUE(RunUntil([&] { return Truck() && Truck()->LastLocation.Node == 2 && IsOnMap(); }));
  ASSERT_FALSE(isLastStarOn());

  // The sync replaces the document with the merged one.
  AccountManager& account = Services::Need<AccountManager>();
  // The three stars are recorded in a copy, so the running game learns nothing of them before
  // SwitchPlayer().
  const auto merged = account.PlayerData->Copy();
  const auto progress =
      std::dynamic_pointer_cast<SagaMapProgressProfile>(merged->UniverseProgresses.Get("main"));
  progress->LinearProgress.Get(first.Export())->RecordProgress(1, 3, 2000);
  // Nothing reloads the map after the switch. It has to notice the replaced document and light the
  // star by itself.
  account.SwitchPlayer(merged, merged->Copy());
  EXPECT_TRUE(RunUntil(isLastStarOn));
}

TEST_F(MapSceneTest, TheLastNodeOfAWorldLeadsThroughThePortal) {
  ASSERT_TRUE(OpenMap());
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  const auto world = Services::Need<UniverseAccessor>().GetManager().GetUniverse()->GetWorldByNumber(1);
  // Goes through the levels of the world in order, so the session ends with the last node as the
  // one just played.
  for (const auto& node : world->Nodes) {
    for (const std::string& level : node->GetUniqueIds()) {
      const auto result = progress->RecordProgress(node.get(), level, 2, 1000);
      auto& run = Services::Need<ClientSessionData>();
      run.LastPlayedNodeLocationDuringThisSession = NodeLocation(node.get());
      run.PrepareAnimationsForLevelCompletion(result, progress.get(), node.get());
    }
  }
  ASSERT_EQ(progress->HighestNodeUnlocked->World, 2);
  ForgetBoxes();
  // Starts a delivery that recorded wins can't complete.
  ASSERT_TRUE(Services::Need<KQStoryMissionService>().StartFreshStoryMission("pier-breakfast"));
  Game->GetScenes().Load(KQConstants::MapSceneName);
  // The map is null while the scene is loading. Nobody taps a node here: the map has to move to
  // world 2 and open the popup by itself.
  ASSERT_TRUE(RunUntil([&] {
    const auto* map = Game->FindComponent<MapSceneController>();
    return map && map->GetCurrentWorldNumber() == 2 && Entry();
  }));
  EXPECT_TRUE(World().GetButtonForNode(*progress->HighestNodeUnlocked));
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(MapOfNewWorldTest, AWorldWithoutAPaintingCanBePlayed) {
  // Waits only for IsOnMap(), whereas OpenMap() would also wait for a truck and the online
  // services.
  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
  // Starts a delivery that recorded wins can't complete.
  ASSERT_TRUE(Services::Need<KQStoryMissionService>().StartFreshStoryMission("pier-breakfast"));
  KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
  // Worlds are numbered from 1 and the added one is at the end, so its number equals the count.
  const int last = static_cast<int>(catalogue.GetUniverse()->Worlds.size());
  WinUpTo(last, 2);
  const NodeLocation second("main", last, "", 2);
  Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession = second;
  catalogue.GetSelector().SelectWorld(last);
  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([&] {
    const auto* map = Game->FindComponent<MapSceneController>();
    return IsOnMap() && map->GetCurrentWorldNumber() == last;
  }));
  // The type shows which view was chosen for the world. The cast gives null for any other view,
  // and the test stops there.
  const auto* world = dynamic_cast<const DebugWorldView*>(&World());
  ASSERT_TRUE(world);
  // The world's twelve nodes are divided into sections of ten.
  ASSERT_EQ(world->AllSectionsData.size(), 2u);
  EXPECT_EQ(world->AllSectionsData.back().MainPathNodes.size(), 2u);
  if (const char* folder = std::getenv("PICTURES")) {
    Game->GetService<Graphics>()->SaveScreenshot(std::filesystem::path(folder) / "new-world.png");
  }
  World().SelectButtonForNodeLocation(second);
  EXPECT_TRUE(RunUntil([&] { return Entry(); }));
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}
