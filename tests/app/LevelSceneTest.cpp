#include "GamePlayer.h"
#include "SentEvents.h"
#include "WordsOnScreen.h"
#include "context/KQConstants.h"
#include "engine/EngineFixture.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "level/engine/extensions/InstantReplayRecorderResponder.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/view/hud/GeneralHudOverlayExtensionView.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlaythroughManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "ui/popups/general/ProblemOkPopup.h"
#include "ui/popups/road/LostALifePopup.h"

namespace {

class LevelSceneTest : public testing::Test, protected GamePlayer {
 protected:
  LevelSceneTest() {
    LogControl::AddTarget(Log);
    Game->AddService<WordsOnScreen>(*Game);
  }
  ~LevelSceneTest() override { LogControl::RemoveTarget(Log); }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

}  // namespace

TEST_F(LevelSceneTest, APlayLeadsToTheMapAndCanBeReplayed) {
  ASSERT_TRUE(StartFirstLevel());
  EXPECT_FALSE(BaseSceneTransitionController::IsTransitioning());
  const Handle<LevelSceneController> first = Scene();
  const auto played = first->SessionBuilder.GetSession();
  int moves = 0;
  while (first) {
    ASSERT_TRUE(MakeMove()) << "after " << moves;
    ++moves;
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
  selector.OverrideInGameSelection(type);
  selector.SelectLevel(played->GetUpdateResponder<InstantReplayRecorderResponder>()->ExportRecording(), type);
  BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
  const auto isReplay = [&] { return Scene() && Scene()->SessionBuilder.IsInstantReplay; };
  ASSERT_TRUE(RunUntil([&] { return isReplay() && Scene()->SessionBuilder.GetSession(); }));
  const auto replayed = Scene()->SessionBuilder.GetSession();
  // The level's thread sleeps for only 1 ms when it is idle, which speeds up the replay.
  LevelSessionRoutine::SetSessionSleepForTag(LevelSessionBuilder::DisplayRoutineTag, 1);
  ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
  const auto resultOf = [](const LevelSession& session) {
    const auto summary = session.GetUpdateResponder<GameResultsResponder>()->GetResults()->Summary;
    return summary ? std::pair(summary->HasWon, summary->FinalScore) : std::pair(false, -1);
  };
  EXPECT_EQ(resultOf(*replayed), resultOf(*played));
  EXPECT_GT(resultOf(*played).second, 0);
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(LevelSceneTest, APauseTellsHowTheLevelStands) {
  ASSERT_TRUE(StartFirstLevel());
  ASSERT_TRUE(MakeMove());
  ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }));
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  const SentEvents events({"level_pause"});
  Game->FindComponent<GeneralHudOverlayExtensionView>()->Pause->HandleClick();
  ASSERT_TRUE(RunUntil([&] { return !events.All().empty(); }));
  const AnalyticsParameters& told = events.All().front().Parameters;
  EXPECT_EQ(TextOf(told.At("moves_used")), "1");
  EXPECT_EQ(TextOf(told.At("level_replayed")), "No");
}

TEST_F(LevelSceneTest, ALevelThatCannotBeOpenedOffersTheWayOut) {
  ASSERT_TRUE(StartFirstLevel());
  KQUniverseManager& manager = Services::Need<UniverseAccessor>().GetManager();
  const auto selected = manager.GetSelector().GetActiveLevelSelection();
  manager.SelectLevel(selected->Node, "no-such-level", selected->Setup);
  Services::Need<ClientSessionData>().ClearReplayLevelSessionProfile();
  BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
  const auto problem = [] {
    return dynamic_cast<ProblemOkPopup*>(KQPopupAccessor::Instance()->GetActivePopup());
  };
  ASSERT_TRUE(RunUntil([&] {
    return problem() && !problem()->IsOpening && !BaseSceneTransitionController::IsTransitioning();
  }));
  Tap(*problem()->OkayButton);
  ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
  EXPECT_FALSE(KQPopupAccessor::Instance()->IsActive());
}

TEST_F(LevelSceneTest, ALevelEndsEvenIfItsResultCannotBeRecorded) {
  ASSERT_TRUE(StartFirstLevel());
  Services::Need<PlaythroughManager>().SendRecording = [](const auto&...) {
    throw std::runtime_error("no recording");
  };
  InputManager::Find<QuitGameInputExtension>()->RequestQuitGame();
  EXPECT_TRUE(
      RunUntil([] { return dynamic_cast<LostALifePopup*>(KQPopupAccessor::Instance()->GetActivePopup()); }));
}

TEST_F(LevelSceneTest, ManyLevelsLeaveNoThreadBehind) {
  const auto countThreads = [] {
    const std::filesystem::directory_iterator threads("/proc/self/task");
    return std::distance(begin(threads), end(threads));
  };
  ASSERT_TRUE(StartFirstLevel());
  const auto threads = countThreads();
  const char* wanted = std::getenv("LEVELS");
  for (int i = 0; i < (wanted ? std::atoi(wanted) : 5); ++i) ASSERT_TRUE(PlayAgain()) << i;
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  // Threads that decode music end by themselves.
  EXPECT_TRUE(RunUntil([&] { return countThreads() <= threads; })) << countThreads();
}
