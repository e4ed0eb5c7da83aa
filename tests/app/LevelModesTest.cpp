/*
 * Plays whole levels by touch, once to a win and once to a loss, and compares the outcome with a
 * simulation. PlanTo simulates the running level with its own profile, data and seed until a plan
 * ends as wanted; Play then swipes the planned moves on the real board and expects the same score.
 * Planning has to happen before the first swipe, because the simulation starts from the beginning
 * of the level. ResultKeeper catches the result in place of the usual display, and a level without
 * a goal is tested separately with extra data.
 */
#include <gtest/gtest.h>

#include "GamePlayer.h"
#include "LogLines.h"
#include "app/level/LevelSceneController.h"
#include "engine/widgets/Button.h"
#include "framework/core/Services.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/rules/ai/AttentivePlayer.h"
#include "level/rules/modes/UnattendedPlay.h"
#include "level/rules/session/KQLevelSession.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/view/board/BoardView.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/hud/HudView.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/progress/ClientSessionData.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "ui/popups/level/PauseGamePopup.h"

namespace {

/// Simulates the level without a display to find the moves that are then played by touches: the same seed and
/// moves give the same result.
class Planner : public AttentivePlayer {
 public:
  KIND(Planner, AttentivePlayer)
  void DoScoringAi(IAiMoveScorer& scorer) override {
    // Separate random generator, so that planning doesn't change the level's random sequence.
    const LevelSessionRandomManager::Scope choices(Choices);
    const auto moves = scorer.ComputeAllPossibleMoves(*SessionCallbacks);
    // There is nothing to choose from an empty list, so the simulation stops with an exception
    // here.
    if (moves.empty()) throw std::runtime_error(AiMove::NoMovesExceptionMessage);
    const auto move = std::static_pointer_cast<SwapAiMove>(ChooseMoveBasedOnStrength(moves));
    // Positions are kept instead of cells, because the cells belong to the simulation, while the
    // touches need the matching views on the real board.
    Moves.emplace_back(move->Cells[0]->GetPosition(), move->Cells[1]->GetPosition());
    move->DoMove(*SessionCallbacks);
  }

  // The seed 1 is only a default; PlanTo replaces the generator for each attempt.
  Random Choices{1};
  std::vector<std::pair<CellPosition, CellPosition>> Moves;
};

/// Stores the result of the running level and skips the screens that follow it.
class ResultKeeper : protected GamePlayer {
 protected:
  using GamePlayer::GamePlayer;
  // Starts the selected level and catches its result. The handler is set after the start because
  // it belongs to the new scene's controller, so each level needs its own call. Clearing Result
  // keeps that of an earlier level from ending the next one's waits at once.
  bool Begin() {
    if (!StartLevel()) return false;
    Result = nullptr;
    Scene()->ViewBuilder.Controller->DisplayResult = [this](const GameSummaryUpdate& summary, auto&) {
      // Stores a copy, so the result stays readable after the level's own summary is gone.
      Result = std::make_shared<GameSummaryUpdate>(summary);
    };
    return true;
  }

  std::shared_ptr<const GameSummaryUpdate> Result;
};

/// Wins and loses the first level of each mode. With LEVEL_IDS, plays the named levels instead.
class LevelModes : public testing::TestWithParam<const char*>, protected ResultKeeper {
 protected:
  // Returns the sorted ids of the levels that belong to the tested mode. LEVEL_IDS is split at
  // white space; otherwise a file with the stem Level_basic gives the id basic.
  std::vector<std::string> FindLevels() const {
    std::vector<std::string> ids;
    if (const char* wanted = std::getenv("LEVEL_IDS")) {
      std::istringstream words(wanted);
      ids.assign(std::istream_iterator<std::string>(words), {});
    } else {
      for (const auto& file : std::filesystem::directory_iterator("data/Universes/Levels")) {
        const std::string name = file.path().stem().string();
        if (name.starts_with("Level_")) ids.push_back(name.substr(strlen("Level_")));
      }
    }
    // A directory is listed in no fixed order, so without sorting the one level that is kept below
    // could differ between machines.
    std::ranges::sort(ids);
    const KQUniverseManager& manager = Services::Need<UniverseAccessor>().GetManager();
    // Named levels are filtered by mode as well, so a mode may end up with none of them.
    std::erase_if(ids, [&](const std::string& id) { return manager.BuildMini(id)->Setup->Id != GetParam(); });
    if (!IsWhole && ids.size() > 1) ids.resize(1);
    return ids;
  }
  /// Finds moves that win or lose the running level, in which no move has been made yet.
  void PlanTo(bool win) {
    const auto data =
        std::dynamic_pointer_cast<const KQRequiredLevelDataProfile>(ContentAccessor::Instance()->Data);
    // Each attempt simulates the same level with the same seed and changes only the planner's own
    // choices, from seed 1 to 50. The first plan with the wanted end is kept in Planned and Moves.
    for (int attempt = 1; attempt <= 50; ++attempt) {
      UnattendedPlay play(Services::Need<ClientSessionData>().CurrentReplayLevelSessionProfile, data,
                          Scene()->SessionBuilder.GetSession()->GetSeed());
      const auto planner = play.Session->AddResponder<Planner>();
      planner->SequencePlayerInput = KQLevelSession::SequencePlayerInput;
      planner->AiLevel = AiResponder::AiLevelToddler;
      // The strongest choices look for a win and the weakest for a loss.
      planner->Strength = win ? AiResponder::MaxStrength : 0;
      planner->Choices = Random(attempt);
      Planned = play.Run();
      Moves = planner->Moves;
      if (Planned.HasWon == win) return;
    }
    // A fatal failure returns only from this function, so Play wraps the call in
    // ASSERT_NO_FATAL_FAILURE to stop as well.
    FAIL() << "can't be " << (win ? "won" : "lost");
  }

  void Play(bool win) {
    ASSERT_TRUE(Begin());
    ASSERT_NO_FATAL_FAILURE(PlanTo(win));
    const auto* board = Game->FindComponent<HudView>()->GetActiveBoard();
    for (const auto& [from, to] : Moves) {
      // Waits for either event, so that a level which ends too early is reported as such and not
      // as a wait that failed.
      ASSERT_TRUE(RunUntil([&] { return Result || MayPlayerMove(); }));
      ASSERT_FALSE(Result) << "the plan had more moves";
      Swipe(*board->GetCellView(from), *board->GetCellView(to));
      // The swipe must have been taken before the next round; otherwise the level would still look
      // ready and the next swipe would come too early.
      ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }));
    }
    ASSERT_TRUE(RunUntil([&] { return Result != nullptr; }));
    EXPECT_EQ(Result->HasWon, win);
    // An equal score shows that the touches led to the same course as the simulation, not just to
    // the same end.
    EXPECT_EQ(Result->FinalScore, Planned.Score);
  }

  const bool IsWhole = std::getenv("LEVEL_IDS") != nullptr;
  UnattendedPlay::Result Planned;
  std::vector<std::pair<CellPosition, CellPosition>> Moves;
};

/// All shipped levels have a goal, so the test provides a level without a goal.
class LevelWithoutGoal : public testing::Test, protected ResultKeeper {
 protected:
  LevelWithoutGoal() : ResultKeeper(Options()) {}
  // Static, because it supplies the argument for the base class before this object is constructed.
  // GAME_SOURCE_FOLDER must be a string literal, since it is joined with the path at compile time.
  static EngineOptions Options() {
    EngineOptions options = MakeOptions();
    options.ExtraDataFolders = {GAME_SOURCE_FOLDER "/tests/data"};
    return options;
  }
};

}  // namespace

TEST_F(LevelWithoutGoal, IsWonWithItsLastMoveAndLostOnlyByGivingUp) {
  ASSERT_TRUE(StartFirstLevel());
  SelectLevel("basic");
  ASSERT_TRUE(Begin());
  // Some swipes are rejected, so there may be more swipes than moves.
  for (int swipes = 0; !Result && swipes < 50; ++swipes) {
    // The level may end during the wait, so the result is checked again before the next swipe.
    ASSERT_TRUE(RunUntil([&] { return Result || MayPlayerMove(); }));
    if (!Result) MakeMove();
  }
  ASSERT_TRUE(Result);
  EXPECT_TRUE(Result->HasWon);
  EXPECT_GT(Result->FinalScore, 0);

  ASSERT_TRUE(Begin());
  ASSERT_TRUE(MakeMove());
  // Waits first for the move to be taken and then for the level to be ready again. The second wait
  // alone could succeed before the move has begun.
  ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }));
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  Tap(*Game->FindComponent<GeneralHudOverlayExtensionView>()->Pause);
  PauseGamePopup* pause = nullptr;
  ASSERT_TRUE(RunUntil([&] {
    pause = dynamic_cast<PauseGamePopup*>(KQPopupAccessor::Instance()->GetActivePopup());
    return pause && !pause->IsOpening;
  }));
  pause->HomeButton->Invoke();
  ASSERT_TRUE(RunUntil([&] { return Result != nullptr; }));
  EXPECT_FALSE(Result->HasWon);
}

TEST_P(LevelModes, IsWonAndLostByItsMoves) {
  const auto log = std::make_shared<LogLines>();
  LogControl::AddTarget(log);
  ASSERT_TRUE(StartFirstLevel());
  const std::vector<std::string> levels = FindLevels();
  // No level at all is an error only for the shipped data; with LEVEL_IDS, a mode without a named
  // level simply has nothing to play.
  ASSERT_FALSE(levels.empty() && !IsWhole) << "no such level";
  for (const std::string& level : levels) {
    SCOPED_TRACE(level);
    SelectLevel(level);
    ASSERT_NO_FATAL_FAILURE(Play(true));
    // The level has ended, so its thread doesn't read the profile now.
    if (!IsWhole)
      const_cast<KQSessionProfile&>(*Services::Need<ClientSessionData>().CurrentReplayLevelSessionProfile)
          .Moves = 4;
    // The loss is planned after the limit has been lowered to 4 moves, which makes it easier to
    // find. Levels named by LEVEL_IDS keep their own limit.
    ASSERT_NO_FATAL_FAILURE(Play(false));
  }
  LogControl::RemoveTarget(log);
  EXPECT_TRUE(log->Lines.empty()) << log->Lines.front();
}

// Each value becomes a test of its own and is compared with the setup id of the levels in
// FindLevels.
INSTANTIATE_TEST_SUITE_P(All, LevelModes,
                         testing::Values("profile_level_fulfill-orders", "profile_level_collection",
                                         "profile_level_unpacking", "profile_level_gather",
                                         "profile_level_harvest", "profile_level_boss"));
