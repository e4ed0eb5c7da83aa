/*
 * Follows a level from its start to a win, a loss, a replay or a failure, and checks what is
 * shown, saved and given back on the way. The fixture doesn't start a level, so each test begins
 * with StartFirstLevel and then uses moves, a cheat or a request to quit to get where it needs to
 * be. RunUntil does the waiting, often together with Shown. Several tests break one part on
 * purpose, such as a mission or the online service, and expect the player to get on regardless.
 * The collected log is checked only by the test that replays a level.
 */
#include "GamePlayer.h"
#include "SentEvents.h"
#include "WordsOnScreen.h"
#include "app/level/LevelSceneController.h"
#include "context/KQConstants.h"
#include "engine/EngineFixture.h"
#include "engine/widgets/Button.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "guidance/missions/MissionLifecycle.h"
#include "level/engine/extensions/InstantReplayRecorderResponder.h"
#include "level/engine/session/LevelSession.h"
#include "level/engine/session/Ping.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/view/hud/GeneralHudOverlayExtensionView.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/account/AccountData.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/PlaythroughManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "sdk/online/OnlineStore.h"
#include "ui/popups/general/ProblemOkPopup.h"
#include "ui/popups/liveops/LiveOpsPopup.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/popups/road/LostALifePopup.h"
#include "ui/popups/road/YouWinPopup.h"

namespace {

// Adds the log target and the service for words on the screen before a test starts its level.
class LevelSceneTest : public testing::Test, protected GamePlayer {
 protected:
  LevelSceneTest() {
    LogControl::AddTarget(Log);
    Game->AddService<WordsOnScreen>(*Game);
  }
  ~LevelSceneTest() override { LogControl::RemoveTarget(Log); }

  /// Returns the open popup if it is a T, else null.
  template <class T>
  static T* Shown() {
    // A popup that is still opening counts as not shown, so a test can press its buttons as soon
    // as this returns it.
    auto* popup = dynamic_cast<T*>(KQPopupAccessor::Instance()->GetActivePopup());
    return popup && !popup->IsOpening ? popup : nullptr;
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

}  // namespace

TEST_F(LevelSceneTest, APlayLeadsToTheMapAndCanBeReplayed) {
  ASSERT_TRUE(StartFirstLevel());
  EXPECT_FALSE(BaseSceneTransitionController::IsTransitioning());
  // The handle becomes false once the level's scene is gone, which ends the loop below.
  const Handle<LevelSceneController> first = Scene();
  // Kept beyond the scene, because the recording and the result are read from it after the map has
  // been reached.
  const auto played = first->SessionBuilder.GetSession();
  int moves = 0;
  while (first) {
    ASSERT_TRUE(MakeMove()) << "after " << moves;
    ++moves;
    // Without this wait, the next one could end at once, because the level would still look ready
    // from before the move.
    ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }));
    // Closing the win or lose screen leads to the next scene.
    ASSERT_TRUE(RunUntil([&] {
      Popup* popup = KQPopupAccessor::Instance()->GetActivePopup();
      if (popup && !popup->IsOpening && !IsOnMap()) popup->GoBack();
      return MayPlayerMove() || IsOnMap();
    }));
  }
  EXPECT_GT(moves, 1);

  UniverseSelector& selector = Services::Need<UniverseAccessor>().GetManager().GetSelector();
  const std::string type = LevelReplayBuilder::ReplaySelectionKey;
  // The override and the selection must use the same key, so that the next level scene finds the
  // recording.
  selector.OverrideInGameSelection(type);
  selector.SelectLevel(played->GetUpdateResponder<InstantReplayRecorderResponder>()->ExportRecording(), type);
  BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
  // Scene() may be null during the transition, so it is checked before its builder is read.
  const auto isReplay = [&] { return Scene() && Scene()->SessionBuilder.IsInstantReplay; };
  ASSERT_TRUE(RunUntil([&] { return isReplay() && Scene()->SessionBuilder.GetSession(); }));
  const auto replayed = Scene()->SessionBuilder.GetSession();
  // The level's thread sleeps for only 1 ms when it is idle, which speeds up the replay.
  LevelSessionRoutine::SetSessionSleepForTag(LevelSessionBuilder::DisplayRoutineTag, 1);
  ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
  // A session without a summary gives false and -1, a score that a finished level isn't expected
  // to have.
  const auto resultOf = [](const LevelSession& session) {
    const auto summary = session.GetUpdateResponder<GameResultsResponder>()->GetResults()->Summary;
    return summary ? std::pair(summary->HasWon, summary->FinalScore) : std::pair(false, -1);
  };
  EXPECT_EQ(resultOf(*replayed), resultOf(*played));
  // Two sessions without a result would be equal too, so the comparison above counts only together
  // with a real score.
  EXPECT_GT(resultOf(*played).second, 0);
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(LevelSceneTest, APauseTellsHowTheLevelStands) {
  ASSERT_TRUE(StartFirstLevel());
  ASSERT_TRUE(MakeMove());
  // The move must be finished before the pause, so that it is counted as the one used move.
  ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }));
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  // Starts collecting before the click, so that the event can't be missed.
  const SentEvents events({"level_pause"});
  Game->FindComponent<GeneralHudOverlayExtensionView>()->Pause->HandleClick();
  ASSERT_TRUE(RunUntil([&] { return !events.All().empty(); }));
  const AnalyticsParameters& told = events.All().front().Parameters;
  EXPECT_EQ(TextOf(told.At("moves_used")), "1");
  EXPECT_EQ(TextOf(told.At("level_replayed")), "No");
}

TEST_F(LevelSceneTest, AWonLevelOffersNoPause) {
  ASSERT_TRUE(StartFirstLevel());
  const Button& pause = *Game->FindComponent<GeneralHudOverlayExtensionView>()->Pause;
  // The button has to be usable first; otherwise the last check could pass without the win having
  // any effect.
  ASSERT_TRUE(RunUntil([&] { return pause.IsInteractable; }));
  InputManager::Find<LevelCheatInputExtension>()->SendCheatInput(LevelCheatType::Win);
  // Stops at whichever comes first. If the win popup is shown while the button still works, the
  // expectation below fails.
  ASSERT_TRUE(RunUntil([&] { return !pause.IsInteractable || Shown<YouWinPopup>(); }));
  EXPECT_FALSE(pause.IsInteractable) << "it would offer to quit at the cost of a life";
}

TEST_F(LevelSceneTest, ALevelThatCannotBeOpenedOffersTheWayOut) {
  ASSERT_TRUE(StartFirstLevel());
  KQUniverseManager& manager = Services::Need<UniverseAccessor>().GetManager();
  const auto selected = manager.GetSelector().GetActiveLevelSelection();
  // Keeps the node and the setup of the valid selection and replaces only the id, so that the
  // level itself is what can't be opened.
  manager.SelectLevel(selected->Node, "no-such-level", selected->Setup);
  Services::Need<ClientSessionData>().ClearReplayLevelSessionProfile();
  BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
  // The popup must be open and the transition over before the button is tapped.
  ASSERT_TRUE(
      RunUntil([] { return Shown<ProblemOkPopup>() && !BaseSceneTransitionController::IsTransitioning(); }));
  Tap(*Shown<ProblemOkPopup>()->OkayButton);
  ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
  EXPECT_FALSE(KQPopupAccessor::Instance()->IsActive());
}

TEST_F(LevelSceneTest, ALevelEndsEvenIfItsResultCannotBeRecorded) {
  ASSERT_TRUE(StartFirstLevel());
  // Replaces the step that sends the recording with one that throws. The popup for the lost life
  // must appear all the same.
  Services::Need<PlaythroughManager>().SendRecording = [](const auto&...) {
    throw std::runtime_error("no recording");
  };
  InputManager::Find<QuitGameInputExtension>()->RequestQuitGame();
  EXPECT_TRUE(RunUntil(Shown<LostALifePopup>));
}

TEST_F(LevelSceneTest, AWinIsSavedBeforeItIsShownEvenWithoutTheOnlineService) {
  ASSERT_TRUE(StartFirstLevel());
  // The fault is added after the start, so only the win has to do without the service.
  Services::Need<OnlineStore>().AddFault({OnlineFault::Kinds::Away});
  InputManager::Find<LevelCheatInputExtension>()->SendCheatInput(LevelCheatType::Win);
  ASSERT_TRUE(RunUntil([] { return Shown<YouWinPopup>(); }));
  // Opens the store anew on each call, so it sees what is in the files and not what the running
  // game holds in memory. A missing map counts as not saved.
  const auto isSaved = [this] {
    KQDataStore store(Folder);
    const auto player = PlayerDataStore(store).LoadPlayer();
    const auto map =
        std::dynamic_pointer_cast<SagaMapProgressProfile>(player->UniverseProgresses.Get("main"));
    return map && map->HighestNodeUnlocked->Node == 2;
  };
  // Without a display, frames run faster than the disk can save, so the test waits for the file.
  for (int i = 0; i < 300 && !isSaved(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(100));
  EXPECT_TRUE(isSaved());
}

TEST_F(LevelSceneTest, AWinIsRecordedThoughAMissionFails) {
  // Has no missions to show and throws when the level is over, which is the step that must not
  // keep the win from being recorded.
  struct BrokenMissions : IMissionService {
    void Initialize() override {}
    std::vector<MissionProgressPtr> GetAllActiveMissions() override { return {}; }
    std::string GetProviderCategoryKey() const override { return "broken"; }
    void AfterLevel() override { throw std::runtime_error("broken mission"); }
  };
  // Static, so that it outlives the fixture and the game in which it is registered.
  static BrokenMissions missions;
  ASSERT_TRUE(StartFirstLevel());
  Services::Need<MissionLifecycle>().AddActiveMissionProvider(missions);
  InputManager::Find<LevelCheatInputExtension>()->SendCheatInput(LevelCheatType::Win);
  ASSERT_TRUE(RunUntil(Shown<YouWinPopup>));
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  // The first level is won, so the second node must be open despite the exception.
  EXPECT_EQ(progress->HighestNodeUnlocked->Export(), "main_1_2");
}

TEST_F(LevelSceneTest, AnErrorCostsNeitherALifeNorTheBoosters) {
  // Throws as soon as the level asks for its kind, which brings the error into the running level.
  struct BrokenPing : Ping {
    const Kind& GetKind() const override { throw std::runtime_error("broken level"); }
  };
  ASSERT_TRUE(StartFirstLevel());
  const PlayerManager& player = Services::Need<PlayerManager>();
  BoosterInventoryModule& boosters = player.BoosterInventoryModule;
  boosters.GiftBooster(BoosterOptions::Moves, "test", 1);
  // The booster is taken along into the level, so an amount of 1 after the error means that it
  // isn't lost.
  ASSERT_TRUE(boosters.TakeAlong(BoosterOptions::Moves));
  ASSERT_TRUE(MakeMove());
  // The player must be recorded as being in a session first; otherwise the last check would prove
  // nothing.
  ASSERT_TRUE(RunUntil([&] { return Services::Need<PlaythroughManager>().LoadPlayerInSession(); }));
  Scene()->SessionBuilder.GetCallbacks()->Ping(std::make_shared<BrokenPing>());
  ASSERT_TRUE(RunUntil(Shown<ProblemOkPopup>));
  EXPECT_EQ(boosters.GetBoosterInventoryAmount(BoosterOptions::Moves), 1);
  EXPECT_FALSE(Services::Need<PlaythroughManager>().LoadPlayerInSession())
      << "the next start would take a life";
}

TEST_F(LevelSceneTest, AReplayOffersTheBoosterOfAnEventThatStartsWithIt) {
  ASSERT_TRUE(StartFirstLevel());
  InputManager::Find<QuitGameInputExtension>()->RequestQuitGame();
  ASSERT_TRUE(RunUntil(Shown<LostALifePopup>));
  // Queued while the popup for the lost life is open, so the event starts between the lost level
  // and its replay.
  Services::Need<LiveOpsManager>().Queue({"Default_happy-hour_start", ""});
  Shown<LostALifePopup>()->ReplayBtn->Invoke();
  ASSERT_TRUE(RunUntil([&] {
    // The event may show its own message on the way. It is closed whenever it appears, until the
    // popup for entering the level is open.
    if (auto* message = Shown<LiveOpsPopup>()) message->GoBack();
    return Shown<EnterLevelPopup>() != nullptr;
  }));
  EXPECT_FALSE(Shown<EnterLevelPopup>()->BoosterWheel->GetBoosterButton(BoosterOptions::Moves)->IsLocked());
}

TEST_F(LevelSceneTest, ManyLevelsLeaveNoThreadBehind) {
  // On Linux, this folder has one entry for each thread of the process. The iterator can be walked
  // only once, so each count opens a new one.
  const auto countThreads = [] {
    const std::filesystem::directory_iterator threads("/proc/self/task");
    return std::distance(begin(threads), end(threads));
  };
  ASSERT_TRUE(StartFirstLevel());
  // Counted while a level is running, and compared below while another one is, so the threads of
  // one level are part of both numbers.
  const auto threads = countThreads();
  const char* wanted = std::getenv("LEVELS");
  // LEVELS sets the number of restarts, with 5 as the default. A value that isn't a number becomes
  // 0 and restarts nothing.
  for (int i = 0; i < (wanted ? std::atoi(wanted) : 5); ++i) ASSERT_TRUE(PlayAgain()) << i;
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  // Threads that decode music end by themselves.
  EXPECT_TRUE(RunUntil([&] { return countThreads() <= threads; })) << countThreads();
}
