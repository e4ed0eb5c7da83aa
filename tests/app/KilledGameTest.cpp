#include "KilledProgram.h"
#include "app/GamePlayer.h"
#include "context/ApplicationContext.h"
#include "framework/profiles/ProfileParser.h"
#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/LevelProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"

namespace {

constexpr const char* folderVariable = "GAME_SAVE_FOLDER";

/// Three worlds of ten levels and a gate of three.
constexpr int levelsOfAWorld = 13;
constexpr int allLevels = 3 * levelsOfAWorld;

/// What the player has after so many won levels.
std::string Expected(int wins) {
  const NodeLocation highest("main", 1 + wins / levelsOfAWorld, "", 1 + std::min(wins % levelsOfAWorld, 10));
  return fmt::format("{} coins, {} lives, at {}", 50 + 70 * wins, 5 - wins % 5, highest.Export());
}

std::string Found(const PlayerData& player) {
  const auto map = std::dynamic_pointer_cast<SagaMapProgressProfile>(player.UniverseProgresses.Get("main"));
  return fmt::format("{} coins, {} lives, at {}", player.CoinBalance, player.Lives,
                     map ? map->HighestNodeUnlocked->Export() : "no node");
}

/// Wins the highest level for 100 coins and spends 30 of them; costs a life, or gives all back.
void WinALevel(PlayerManager& player) {
  SagaMapProgressProfile& map = *player.UniverseProgressModule.GetMainSagaMapProgressProfile();
  const auto node = ApplicationContext::Instance()->UniverseAccessor->GetManager().GetLoader().GetNodeByIndex(
      *map.HighestNodeUnlocked);
  for (const std::string& level : node->GetUniqueIds()) {
    if (map.GetLevelProgress(node.get(), level, true)->NumberOfStars > 0) continue;
    map.RecordProgress(node.get(), level, 1, 100);
    break;
  }
  player.WalletModule.Gift(100, "test");
  player.WalletModule.Pay(30);
  if (player.LivesModule.GetLives() > 1) {
    player.LivesModule.LoseLife();
  } else {
    player.LivesModule.AddLives(4, true, "test");
  }
}

}  // namespace

// Runs only as the child of the test below.
TEST(KilledGame, DISABLED_WinsAndSpendsUntilKilled) {
  const char* folder = getenv(folderVariable);
  ASSERT_TRUE(folder);
  EngineOptions options = GamePlayer::MakeOptions();
  options.PersistentFolder = folder;
  GamePlayer game(options);
  game.Game->GetScenes().Load("SplashScene");
  ASSERT_TRUE(game.RunUntil([] { return ApplicationContext::IsGameReady(); }));
  PlayerManager& player = *ApplicationContext::Instance()->PlayerManager;
  for (int wins = (player.WalletModule.GetCoins() - 50) / 70;; ++wins) {
    game.Game->SetPaused(true);
    game.Game->SetPaused(false);
    if (!KilledProgram::Tell(wins)) return;
    game.Game->RunFrame();
    if (wins < allLevels - 1) {
      WinALevel(player);
    } else {
      ApplicationContext::Instance()->AccountManager->NewPlayer();
      wins = -1;
    }
  }
}

TEST(KilledGame, StartsAgainWithThePlayerOfOneMoment) {
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  std::string folder = std::filesystem::temp_directory_path() / "killed-game-XXXXXX";
  ASSERT_TRUE(mkdtemp(folder.data()));
  setenv(folderVariable, folder.c_str(), 1);
  for (int round = KilledProgram::Rounds(2); round > 0; --round) {
    const auto safe = KilledProgram::Run("KilledGame.DISABLED_WinsAndSpendsUntilKilled", 20000);
    ASSERT_TRUE(safe) << "the game ended by itself";
    KQDataStore store(folder);
    const auto player = PlayerDataStore(store).LoadPlayer();
    ASSERT_TRUE(player);
    const int wins = (player->CoinBalance - 50) / 70;
    EXPECT_TRUE(wins == *safe || wins == (*safe + 1) % allLevels) << wins << " after " << *safe;
    EXPECT_EQ(Found(*player), Expected(wins));
  }
  std::filesystem::remove_all(folder);
}
