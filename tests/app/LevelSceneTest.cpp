#include <filesystem>
#include <thread>

#include "app/AppComponents.h"
#include "app/constants/KQConstants.h"
#include "app/context/ApplicationContext.h"
#include "app/level/LevelSceneController.h"
#include "engine/EngineFixture.h"
#include "engine/StandardParts.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Camera.h"
#include "engine/platform/Input.h"
#include "level/engine/extensions/InstantReplay.h"
#include "level/engine/session/LevelSession.h"
#include "level/match3/elements/MatchThreeTags.h"
#include "level/match3/lifecycle/GameOver.h"
#include "level/rules/session/KQLevelSession.h"
#include "level/view/board/BoardView.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

namespace {

/// The shipped game, played by touches.
class LevelSceneTest : public testing::Test {
 protected:
  LevelSceneTest() {
    LogControl::AddTarget(Log);
    EngineOptions options;
    options.DataFolder = GAME_SOURCE_FOLDER "/data";
    options.PersistentFolder = Folder;
    options.FixedFrameTime = 1 / 30.0f;
    options.IsHeadless = true;
    Game = std::make_unique<Engine>(options);
    AddStandardParts(*Game);
    AddAppComponents(Game->GetClasses());
  }
  ~LevelSceneTest() override {
    Game.reset();
    LogControl::RemoveTarget(Log);
    std::filesystem::remove_all(Folder);
  }

  /// Frames until the answer is yes. The session's thread gets its time too.
  template <class Question>
  bool RunUntil(Question&& isDone) {
    for (int i = 0; i < 20000; ++i) {
      if (isDone()) return true;
      Game->RunFrame();
      if (i % 4 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
  }
  LevelSceneController* Scene() const { return Game->FindComponent<LevelSceneController>(); }
  bool MayPlayerMove() const {
    const LevelSceneController* scene = Scene();
    const KQViewController* views = scene ? scene->ViewBuilder.Controller.Get() : nullptr;
    if (!views || views->IsBlocked()) return false;
    const auto active = scene->SessionBuilder.GetCallbacks()->GetAllActiveSequenceIDs();
    return std::ranges::find(active, KQLevelSession::SequencePlayerInput) != active.end();
  }

  static std::string ColorAt(const BoardView& board, CellPosition position) {
    const auto element = board.FindElementOnCellOnLayer(board.GetCellView(position), MainLayer::ClassKind);
    const auto* color =
        element && element->LastElement ? element->LastElement->GetTag<MatchableTag>() : nullptr;
    return color ? color->MatchIdentifier : "";
  }
  /// Whether the piece of `from` would stand in a line of three at `to`.
  static bool Matches(const BoardView& board, CellPosition from, CellPosition to) {
    const std::string color = ColorAt(board, from);
    if (color.empty() || ColorAt(board, to).empty()) return false;
    for (const auto& [a, b] : {std::pair(1, 0), std::pair(0, 1)}) {
      int line = 1;
      for (const int way : {-1, 1}) {
        for (CellPosition at{to.A + a * way, to.B + b * way}; at != from && ColorAt(board, at) == color;
             at = {at.A + a * way, at.B + b * way}) {
          ++line;
        }
      }
      if (line >= 3) return true;
    }
    return false;
  }
  /// Swipes two pieces that match after it. False when none do.
  bool MakeMove() {
    const auto* board = Game->FindComponent<BoardView>();
    for (const CellContainerPtr& cell : board->GetAllCellViews()) {
      const CellPosition from = cell->GetBoardPosition();
      for (const CellPosition to : {CellPosition{from.A + 1, from.B}, CellPosition{from.A, from.B + 1},
                                    CellPosition{from.A - 1, from.B}, CellPosition{from.A, from.B - 1}}) {
        const CellContainerPtr other = board->GetCellView(to);
        if (!other || !Matches(*board, from, to)) continue;
        Touch(TouchPhase::Began, *cell);
        Touch(TouchPhase::Moved, *other);
        Touch(TouchPhase::Ended, *other);
        return true;
      }
    }
    return false;
  }
  void Touch(TouchPhase phase, const CellContainer& cell) {
    const Vec3 place = cell.CellCollider->GetTransform().Position();
    Game->GetInput().PushTouch(0, phase, Camera::Main()->WorldToScreen(place).XY());
    Game->RunFrame();
  }

  std::filesystem::path Folder =
      std::filesystem::temp_directory_path() / fmt::format("level-test-{}", getpid());
  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
  std::unique_ptr<Engine> Game;
};

}  // namespace

TEST_F(LevelSceneTest, APlayLeadsToTheNextOneAndCanBeReplayed) {
  Game->GetScenes().Load("SplashScene");
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  EXPECT_FALSE(BaseSceneTransitionController::IsTransitioning());
  const Handle<LevelSceneController> first = Scene();
  const auto played = first->SessionBuilder.GetSession();
  int moves = 0;
  while (first) {
    ASSERT_TRUE(MakeMove()) << "after " << moves;
    ++moves;
    ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }));
    ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  }
  EXPECT_GT(moves, 1);

  UniverseSelector& selector = UniverseAccessor::GetInstance()->GetManager().GetSelector();
  const std::string type = LevelReplayBuilder::ReplaySelectionKey;
  selector.OverrideInGameSelection(type);
  selector.SelectLevel(played->GetUpdateResponder<InstantReplayRecorderResponder>()->ExportRecording(), type);
  BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
  const auto isReplay = [&] { return Scene() && Scene()->SessionBuilder.IsInstantReplay; };
  ASSERT_TRUE(RunUntil([&] { return isReplay() && Scene()->SessionBuilder.GetSession(); }));
  const auto replayed = Scene()->SessionBuilder.GetSession();
  // It plays one touch after each rest.
  LevelSessionRoutine::SetSessionSleepForTag(LevelSessionBuilder::DisplayRoutineTag, 1);
  ASSERT_TRUE(RunUntil([&] { return !isReplay() && MayPlayerMove(); }));
  const auto resultOf = [](const LevelSession& session) {
    const auto summary = session.GetUpdateResponder<GameResultsResponder>()->GetResults()->Summary;
    return summary ? std::pair(summary->HasWon, summary->FinalScore) : std::pair(false, -1);
  };
  EXPECT_EQ(resultOf(*replayed), resultOf(*played));
  EXPECT_GT(resultOf(*played).second, 0);
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(LevelSceneTest, ALevelThatCannotBeOpenedOffersTheWayOut) {
  Game->GetScenes().Load("SplashScene");
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  KQUniverseManager& manager = UniverseAccessor::GetInstance()->GetManager();
  const auto selected = manager.GetSelector().GetActiveLevelSelection();
  manager.SelectLevel(selected->Node, "no-such-level", selected->Setup);
  KQConstants::ClearReplayLevelSessionProfile();
  BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
  const auto problem = [] {
    return dynamic_cast<ProblemOkPopup*>(KQPopupAccessor::Instance()->GetActivePopup());
  };
  ASSERT_TRUE(RunUntil([&] {
    return problem() && !problem()->IsOpening && !BaseSceneTransitionController::IsTransitioning();
  }));
  const Vec3 button = problem()->OkayButton->GetTransform().Position();
  for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
    Game->GetInput().PushTouch(0, phase, Camera::Main()->WorldToScreen(button).XY());
    Game->RunFrame();
  }
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  EXPECT_FALSE(KQPopupAccessor::Instance()->IsActive());
}

TEST_F(LevelSceneTest, ManyLevelsLeaveNoThreadBehind) {
  const auto countThreads = [] {
    const std::filesystem::directory_iterator threads("/proc/self/task");
    return std::distance(begin(threads), end(threads));
  };
  Game->GetScenes().Load("SplashScene");
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  const auto threads = countThreads();
  for (int i = 0; i < 10; ++i) {
    BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
    ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); })) << i;
  }
  EXPECT_EQ(countThreads(), threads);
}
