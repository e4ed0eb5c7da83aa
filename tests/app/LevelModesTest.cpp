#include "GamePlayer.h"
#include "LogLines.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "meta/catalogue/UniverseAccessor.h"

namespace {

/// Plays the first level of its kind.
class LevelModes : public testing::TestWithParam<const char*>, protected GamePlayer {
 protected:
  void Select() {
    KQUniverseManager& manager = UniverseAccessor::GetInstance()->GetManager();
    std::set<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator("data/Universes/Levels")) {
      if (file.path().filename().string().starts_with("MiniLevel_")) files.insert(file.path());
    }
    for (const auto& file : files) {
      const std::string id = file.stem().string().substr(strlen("MiniLevel_"));
      const auto level = manager.BuildMini(id);
      if (level->Setup->Id != GetParam()) continue;
      manager.SelectLevel(manager.GetSelector().GetActiveLevelSelection()->Node, id, level->Setup);
      KQConstants::ClearReplayLevelSessionProfile();
      return;
    }
    FAIL() << "no such level";
  }
};

}  // namespace

TEST_P(LevelModes, IsWonAndLost) {
  const auto log = std::make_shared<LogLines>();
  LogControl::AddTarget(log);
  ASSERT_TRUE(StartFirstLevel());
  for (const auto end : {LevelCheatType::Win, LevelCheatType::Lose}) {
    ASSERT_NO_FATAL_FAILURE(Select());
    ASSERT_TRUE(PlayAgain());
    ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }));
    ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
    std::optional<bool> hasWon;
    Scene()->ViewBuilder.Controller->DisplayResult = [&](const GameSummaryUpdate& summary, auto&) {
      hasWon = summary.HasWon;
    };
    InputManager::GetInstance()->GetExtension<LevelCheatInputExtension>()->SendCheatInput(end);
    ASSERT_TRUE(RunUntil([&] { return hasWon.has_value(); }));
    EXPECT_EQ(hasWon, end == LevelCheatType::Win);
  }
  LogControl::RemoveTarget(log);
  EXPECT_TRUE(log->Lines.empty()) << log->Lines.front();
}

INSTANTIATE_TEST_SUITE_P(All, LevelModes,
                         testing::Values("profile_level_fulfill-orders", "profile_level_collection",
                                         "profile_level_unpacking", "profile_level_gather",
                                         "profile_level_harvest", "profile_level_boss"));
