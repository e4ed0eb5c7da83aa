/*
 * Checks that progress survives a kill. The second test starts the first one as a child process,
 * in which the automated player plays until it reaches world 2 and then reports its node again and
 * again. After the child is killed, a new game opens the same folder and must continue at the
 * reported node. The folder reaches the child through an environment variable.
 */
#include "DeveloperGame.h"
#include "KilledProgram.h"
#include "LogLines.h"
#include "TestFolder.h"
#include "app/level/LevelSceneController.h"
#include "app/scenes/SplashSceneController.h"
#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "debug/LazyAiPlayer.h"
#include "engine/core/Scenes.h"
#include "engine/widgets/Button.h"
#include "framework/core/Services.h"
#include "framework/values/GlobalRandomManager.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "ui/map/MapSceneController.h"
#include "ui/map/TruckView.h"
#include "ui/video/VideoController.h"

namespace {

constexpr const char* RecordFolderVariable = "AUTOMATED_PLAYER_FOLDER";

EngineOptions Options() {
  EngineOptions options = GamePlayer::MakeOptions();
  // The variable must be set before this is called, also for a run by hand, because `getenv`
  // returns null for an unknown name.
  options.PersistentFolder = getenv(RecordFolderVariable);
  return options;
}

PlayerManager& Player() {
  return Services::Need<PlayerManager>();
}

NodeLocation HighestNode() {
  // Needs a loaded player, so call it only once the game is ready.
  return *Player().UniverseProgressModule.GetActiveSagaMapProgressProfile()->HighestNodeUnlocked;
}

/// Makes the automated player choose the weakest moves in the next level.
void PlayBadly() {
  const auto selection =
      Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
  auto* additions = selection ? dynamic_cast<KQLevelAdditions*>(selection->Additions.get()) : nullptr;
  // Does nothing while no level is selected or the selected one has no automated player, so it can
  // be called in any frame.
  if (!additions || !additions->Ai) return;
  additions->Ai->Strength = 0;
  additions->Ai->NumberOfBoostersAllowed = {};
}

}  // namespace

// Runs as the child process of the test below, or manually.
TEST(AutomatedPlayer, DISABLED_PlaysTheFirstWorld) {
  const auto log = std::make_shared<LogLines>();
  LogControl::AddTarget(log);
  DeveloperGame game(Options());
  // Fixed seeds keep the course of the game from changing between runs.
  GlobalRandomManager::GetRandom() = Random(1);
  LevelSceneController::Seeds.emplace(1);
  LazyAiPlayer::Generate(*game.Game);
  game.Game->GetScenes().Load(KQConstants::SplashSceneName);
  const auto hasArrived = [&] {
    // Has to come first, since `Player` needs a service that exists only after the start.
    if (!ApplicationContext::IsGameReady()) return false;
    const bool isInLevel = game.Game->GetScenes().Active().Name == KQConstants::LevelSceneName;
    // Weakens the player between levels until one is lost, so that the run includes a defeat.
    // Later levels are played at normal strength.
    if (!isInLevel && Player().PlayerData().History.Game.NumberOfLevelLosses == 0) PlayBadly();
    const auto* map = game.Game->FindComponent<MapSceneController>();
    // Unlocking world 2 isn't enough: the map must also have moved there.
    return HighestNode().World == 2 && map && map->GetCurrentWorldNumber() == 2;
  };
  // This is 108,000 frames. The limit counts frames, so a slow machine doesn't reach it sooner.
  const int maxFrames = 30 * 60 * 60;
  for (int frame = 0; !hasArrived(); ++frame) {
    ASSERT_LT(frame, maxFrames) << "still at " << HighestNode().Export();
    game.Game->RunFrame();
  }
  EXPECT_GT(Player().PlayerData().History.Game.NumberOfLevelLosses, 0);
  ASSERT_TRUE(log->Lines.empty()) << log->Lines.front();
  // The pause makes the game save. It precedes the first report, so a reported node is already
  // stored when the kill comes.
  game.Game->SetPaused(true);
  game.Game->SetPaused(false);
  // Has no exit: the process runs until it is killed.
  while (true) {
    KilledProgram::Tell(HighestNode().Node);
    game.Game->RunFrame();
  }
}

TEST(AutomatedPlayer, ReachesTheSecondWorldAndIsStillThereAfterAKill) {
  setenv(RecordFolderVariable, MakeTestFolder().c_str(), 1);
  const auto node = KilledProgram::Run("AutomatedPlayer.DISABLED_PlaysTheFirstWorld", 100000);
  ASSERT_TRUE(node) << "run DISABLED_PlaysTheFirstWorld by hand to see why it ended";

  GamePlayer game(Options());
  game.Game->GetScenes().Load(KQConstants::SplashSceneName);
  ASSERT_TRUE(game.RunUntil([&] {
    // Films may appear while the title loads, so each frame skips the one that is showing.
    if (auto* film = game.Game->FindComponent<VideoController>()) film->Skip();
    const auto* title = game.Game->FindComponent<SplashSceneController>();
    return title && title->PlayBtn->CanPress();
  }));
  game.Game->FindComponent<SplashSceneController>()->PlayBtn->Invoke();
  ASSERT_TRUE(game.RunUntil([&] { return game.IsOnMap(); }));
  // The child tells only the number of the node. The world is known to be 2, because the child
  // reports nothing before it gets there.
  EXPECT_EQ(HighestNode(), NodeLocation("main", 2, "", *node));
  EXPECT_EQ(game.Game->FindComponent<MapSceneController>()->GetCurrentWorldNumber(), 2);
}
