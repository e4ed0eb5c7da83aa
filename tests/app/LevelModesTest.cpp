#include "GamePlayer.h"
#include "LogLines.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/rules/AttentivePlayer.h"
#include "level/rules/modes/UnattendedPlay.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/view/content/ContentAccessor.h"

namespace {

/// Plays ahead, without a screen, what fingers are going to play on it: the same seed and the same moves give
/// the same level.
class Planner : public AttentivePlayer {
 public:
  KIND(Planner, AttentivePlayer)
  void DoScoringAi(IAiMoveScorer& scorer) override {
    // By a chance of its own, since fingers draw none of the level's.
    const LevelSessionRandomManager::Scope choices(Choices);
    const auto moves = scorer.ComputeAllPossibleMoves(*SessionCallbacks);
    if (moves.empty()) throw std::runtime_error(AiMove::NoMovesExceptionMessage);
    const auto move = std::static_pointer_cast<SwapAiMove>(ChooseMoveBasedOnStrength(moves));
    Moves.emplace_back(move->Cells[0]->GetPosition(), move->Cells[1]->GetPosition());
    move->DoMove(*SessionCallbacks);
  }

  Random Choices{1};
  std::vector<std::pair<CellPosition, CellPosition>> Moves;
};

/// Plays the first level of its kind; with LEVEL_IDS, all of them that it names, to their very ends.
class LevelModes : public testing::TestWithParam<const char*>, protected GamePlayer {
 protected:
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
    std::ranges::sort(ids);
    const KQUniverseManager& manager = UniverseAccessor::GetInstance()->GetManager();
    std::erase_if(ids, [&](const std::string& id) { return manager.BuildMini(id)->Setup->Id != GetParam(); });
    if (!IsWhole && ids.size() > 1) ids.resize(1);
    return ids;
  }
  /// Moves that end the running level like this, as it stands before its first one.
  void PlanTo(bool win) {
    const auto data =
        std::dynamic_pointer_cast<const KQRequiredLevelDataProfile>(ContentAccessor::Instance()->Data);
    for (int attempt = 1; attempt <= 50; ++attempt) {
      UnattendedPlay play(KQConstants::CurrentReplayLevelSessionProfile, data,
                          Scene()->SessionBuilder.GetSession()->GetSeed());
      const auto planner = play.Session->AddResponder<Planner>();
      planner->SequencePlayerInput = KQLevelSession::SequencePlayerInput;
      planner->AiLevel = AiResponder::AiLevelToddler;
      planner->Strength = win ? AiResponder::MaxStrength : 0;
      planner->Choices = Random(attempt);
      Planned = play.Run();
      Moves = planner->Moves;
      if (Planned.HasWon == win) return;
    }
    FAIL() << "can't be " << (win ? "won" : "lost");
  }

  void Play(bool win) {
    ASSERT_TRUE(StartLevel());
    ASSERT_NO_FATAL_FAILURE(PlanTo(win));
    std::shared_ptr<const GameSummaryUpdate> result;
    Scene()->ViewBuilder.Controller->DisplayResult = [&](const GameSummaryUpdate& summary, auto&) {
      result = std::make_shared<GameSummaryUpdate>(summary);
    };
    const auto* board = Game->FindComponent<BoardView>();
    for (const auto& [from, to] : Moves) {
      ASSERT_TRUE(RunUntil([&] { return result || MayPlayerMove(); }));
      ASSERT_FALSE(result) << "the plan had more moves";
      Swipe(*board->GetCellView(from), *board->GetCellView(to));
      ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }));
    }
    ASSERT_TRUE(RunUntil([&] { return result != nullptr; }));
    EXPECT_EQ(result->HasWon, win);
    EXPECT_EQ(result->FinalScore, Planned.Score);
  }

  const bool IsWhole = std::getenv("LEVEL_IDS") != nullptr;
  UnattendedPlay::Result Planned;
  std::vector<std::pair<CellPosition, CellPosition>> Moves;
};

}  // namespace

TEST_P(LevelModes, IsWonAndLostByItsMoves) {
  const auto log = std::make_shared<LogLines>();
  LogControl::AddTarget(log);
  ASSERT_TRUE(StartFirstLevel());
  const std::vector<std::string> levels = FindLevels();
  ASSERT_FALSE(levels.empty() && !IsWhole) << "no such level";
  for (const std::string& level : levels) {
    SCOPED_TRACE(level);
    SelectLevel(level);
    ASSERT_NO_FATAL_FAILURE(Play(true));
    // Nobody else plays this level meanwhile.
    if (!IsWhole) const_cast<KQSessionProfile&>(*KQConstants::CurrentReplayLevelSessionProfile).Moves = 4;
    ASSERT_NO_FATAL_FAILURE(Play(false));
  }
  LogControl::RemoveTarget(log);
  EXPECT_TRUE(log->Lines.empty()) << log->Lines.front();
}

INSTANTIATE_TEST_SUITE_P(All, LevelModes,
                         testing::Values("profile_level_fulfill-orders", "profile_level_collection",
                                         "profile_level_unpacking", "profile_level_gather",
                                         "profile_level_harvest", "profile_level_boss"));
