/*
 * Checks that a game killed at any moment leaves a save that is complete and loses or doubles
 * nothing. Most tests come in pairs: a disabled test plays without end in a child process and
 * reports its progress with `KilledProgram::Tell`, while its partner has it killed and then
 * examines the folder both share. The folder is kept between rounds, so each child continues from
 * what the last one left behind. One test runs in a single process and checks that a won level is
 * saved while the online service is away.
 */
#include "KilledProgram.h"
#include "PaidOrders.h"
#include "app/GamePlayer.h"
#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "engine/core/Scenes.h"
#include "engine/widgets/Button.h"
#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreIapProcessor.h"
#include "liveops/store/StoreManager.h"
#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/LevelProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "sdk/billing/BillingWindow.h"
#include "ui/popups/road/YouWinPopup.h"
#include "ui/store/CoinStorePopup.h"

namespace {

// Set by the parent test before it starts the child, which inherits it and fails at once without
// it.
constexpr const char* FolderVariable = "GAME_SAVE_FOLDER";

/// Each of the three worlds has ten levels and a gate with three more.
constexpr int LevelsOfAWorld = 13;
constexpr int AllLevels = 3 * LevelsOfAWorld;

/// Expected save after this number of won levels.
std::string Expected(int wins) {
  // Wins inside a gate don't move the player, so the node stops at 11. After 12 wins the player is
  // at node 11 of world 1 with 890 coins and 3 lives; win 13 leads to node 1 of world 2.
  const NodeLocation highest("main", 1 + wins / LevelsOfAWorld, "", 1 + std::min(wins % LevelsOfAWorld, 10));
  return fmt::format("{} coins, {} lives, at {}", 50 + 70 * wins, 5 - wins % 5, highest.Export());
}

// Must give the same wording as `Expected`, since the two texts are compared as a whole.
std::string Found(const PlayerData& player) {
  const auto map = std::dynamic_pointer_cast<SagaMapProgressProfile>(player.UniverseProgresses.Get("main"));
  return fmt::format("{} coins, {} lives, at {}", player.CoinBalance, player.Lives,
                     map ? map->HighestNodeUnlocked->Export() : "no node");
}

/// Wins the highest level for 100 coins and spends 30 of them; loses a life or restores all lives.
void WinALevel(PlayerManager& player) {
  SagaMapProgressProfile& map = *player.UniverseProgressModule.GetMainSagaMapProgressProfile();
  const auto node =
      Services::Need<UniverseAccessor>().GetManager().GetLoader().GetNodeByIndex(*map.HighestNodeUnlocked);
  // Records only the first level without stars. A gate has several levels in one node, so it takes
  // several calls to pass it.
  for (const std::string& level : node->GetUniqueIds()) {
    if (map.GetLevelProgress(node.get(), level, true)->NumberOfStars > 0) continue;
    map.RecordProgress(node.get(), level, 1, 100);
    break;
  }
  // Two steps on purpose for the check: a save between them would hold 150 coins after the first
  // win, which fits no number of wins (one win gives 120).
  player.WalletModule.Gift(100, "test");
  player.WalletModule.Pay(30);
  // Lives go 5, 4, 3, 2, 1 and back to 5, which is the `5 - wins % 5` of `Expected`.
  if (player.LivesModule.GetLives() > 1) {
    player.LivesModule.LoseLife();
  } else {
    player.LivesModule.AddLives(4, true, "test");
  }
}

/// Returns the number of opened boxes that are neither claimed nor waiting to be claimed. The test counts
/// claimed boxes in `NumberOfInviteClicks`.
int LostBoxes(const PlayerData& player) {
  // With 7 boxes opened, 5 claimed and 2 waiting the result is 0. A positive result means lost
  // boxes, a negative one boxes counted twice.
  return player.History.Spend.NumberOfMysteryBoxesCollected - player.History.Social.NumberOfInviteClicks -
         static_cast<int>(player.UnclaimedBoxes.size());
}

/// In microseconds. Longest time until the game is killed; long enough for a purchase on a busy machine.
constexpr int MaxPurchaseDuration = 3000000;

EngineOptions OptionsOf(const char* folder) {
  EngineOptions options = GamePlayer::MakeOptions();
  options.PersistentFolder = folder;
  return options;
}

}  // namespace

// Runs only as the child process of the test below.
TEST(KilledGame, DISABLED_WinsAndSpendsUntilKilled) {
  const char* folder = getenv(FolderVariable);
  ASSERT_TRUE(folder);
  GamePlayer game(OptionsOf(folder));
  game.Game->GetScenes().Load("SplashScene");
  ASSERT_TRUE(game.RunUntil([] { return ApplicationContext::IsGameReady(); }));
  PlayerManager& player = Services::Need<PlayerManager>();
  // The number of wins is derived from the saved coins, so a restarted child goes on where the
  // save ended: 190 coins mean 2 wins.
  for (int wins = (player.WalletModule.GetCoins() - 50) / 70;; ++wins) {
    // Pausing has to save the player before `Tell` reports the number, because the parent takes
    // every reported win as being on the disk.
    game.Game->SetPaused(true);
    game.Game->SetPaused(false);
    KilledProgram::Tell(wins);
    game.Game->RunFrame();
    if (wins < AllLevels - 1) {
      WinALevel(player);
    } else {
      Services::Need<AccountManager>().NewPlayer();
      // The loop's increment makes this 0, the number of wins of the new player. Reported numbers
      // thus run from 0 to 38.
      wins = -1;
    }
  }
}

TEST(KilledGame, StartsAgainWithThePlayerOfOneMoment) {
  // The parent reads the save without starting a game, so it registers the converters for player
  // data itself.
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  std::string folder = std::filesystem::temp_directory_path() / "killed-game-XXXXXX";
  // `mkdtemp` replaces the X's inside the string, so `folder` holds the real name from here on.
  ASSERT_TRUE(mkdtemp(folder.data()));
  setenv(FolderVariable, folder.c_str(), 1);
  for (int round = KilledProgram::Rounds(2); round > 0; --round) {
    const auto safe = KilledProgram::Run("KilledGame.DISABLED_WinsAndSpendsUntilKilled", 20000);
    ASSERT_TRUE(safe) << "the game ended by itself";
    KQDataStore store(folder);
    const auto player = PlayerDataStore(store).LoadPlayer();
    ASSERT_TRUE(player);
    const int wins = (player->CoinBalance - 50) / 70;
    // The kill may come after the next win was saved but before it was reported. After 38 the next
    // state is the new player with 0 wins, hence the modulo.
    EXPECT_TRUE(wins == *safe || wins == (*safe + 1) % AllLevels) << wins << " after " << *safe;
    // The division above rounds down, so a balance from the middle of a win also fails here, as do
    // lives or a node from another moment.
    EXPECT_EQ(Found(*player), Expected(wins));
  }
  std::filesystem::remove_all(folder);
}

// Makes the online service unavailable before the level is won: saving must not wait for it.
TEST(KilledGame, SavesAWonLevelBeforeShowingIt) {
  GamePlayer game;
  ASSERT_TRUE(game.StartFirstLevel());
  Services::Need<OnlineStore>().AddFault({OnlineFault::Kinds::Away});
  InputManager::Find<LevelCheatInputExtension>()->SendCheatInput(LevelCheatType::Win);
  ASSERT_TRUE(game.RunUntil([] {
    const auto* result = dynamic_cast<YouWinPopup*>(KQPopupAccessor::Instance()->GetActivePopup());
    return result && !result->IsOpening;
  }));
  // Without a display, frames run faster than the disk can save, so the test waits for the file.
  std::string highest;
  // Waits at most 2 seconds. Each try opens a new store, so that it sees the file and not the
  // running game's memory. The text ends with the highest node, which is the second after the win.
  for (int i = 0; i < 20 && !highest.ends_with("_2"); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    KQDataStore store(game.Folder);
    highest = Found(*PlayerDataStore(store).LoadPlayer());
  }
  EXPECT_TRUE(highest.ends_with("_2")) << highest;
}

// Runs only as the child process of the test below.
TEST(KilledGame, DISABLED_WinsBoxesUntilKilled) {
  const char* folder = getenv(FolderVariable);
  ASSERT_TRUE(folder);
  GamePlayer game(OptionsOf(folder));
  game.Game->GetScenes().Load(KQConstants::MapSceneName);
  // Boxes from the previous run are shown before any other action is possible.
  const auto closeBoxes = [&] {
    // The accessor may not exist yet while the scene loads, and a popup that is still opening is
    // left alone until a later call.
    Popup* box = KQPopupAccessor::Instance() ? KQPopupAccessor::Instance()->GetActivePopup() : nullptr;
    if (box && !box->IsOpening) box->Close();
  };
  // Blocks until the map is free and no box is waiting, and only then hands out the player.
  // Otherwise old boxes would be claimed after the counter below was set, and be counted twice.
  auto& player = [&]() -> PlayerManager& {
    EXPECT_TRUE(game.RunUntil([&] {
      closeBoxes();
      return game.IsOnMap() && !KQPopupAccessor::Instance()->IsActive() &&
             Services::Need<PlayerManager>().PlayerData().UnclaimedBoxes.empty();
    }));
    return Services::Need<PlayerManager>();
  }();
  // `NumberOfInviteClicks` counts the claimed boxes here. All boxes from the previous run were claimed above.
  player.PlayerData().History.Social.NumberOfInviteClicks =
      player.PlayerData().History.Spend.NumberOfMysteryBoxesCollected;
  for (int boxes = 1;; ++boxes) {
    // The callback runs when the box is claimed. Its counter is part of the same player document
    // as the waiting boxes, so one save holds both.
    Services::Need<KQRewardablesManager>().RewardAll({{"mystery_gold", 1}}, "test", [&player] {
      ++player.PlayerData().History.Social.NumberOfInviteClicks;
    });
    game.Game->SetPaused(true);
    game.Game->SetPaused(false);
    KilledProgram::Tell(player.PlayerData().History.Spend.NumberOfMysteryBoxesCollected);
    // Runs 0 to 40 frames, and only every third round tries to close a box, so the kill meets
    // boxes in different stages: just won, opening or claimed.
    for (int frame = 0; frame < boxes % 5 * 10; ++frame) game.Game->RunFrame();
    if (boxes % 3 == 0) closeBoxes();
  }
}

TEST(KilledGame, LosesNoBoxThatWasWon) {
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  std::string folder = std::filesystem::temp_directory_path() / "killed-game-XXXXXX";
  ASSERT_TRUE(mkdtemp(folder.data()));
  setenv(FolderVariable, folder.c_str(), 1);
  int waited = 0;
  for (int round = KilledProgram::Rounds(1); round > 0; --round) {
    const auto safe = KilledProgram::Run("KilledGame.DISABLED_WinsBoxesUntilKilled", 400000);
    ASSERT_TRUE(safe) << "the game ended by itself";
    KQDataStore store(folder);
    const auto player = PlayerDataStore(store).LoadPlayer();
    ASSERT_TRUE(player);
    // May be higher than the reported number, if the child was killed between saving a box and
    // reporting it.
    EXPECT_GE(player->History.Spend.NumberOfMysteryBoxesCollected, *safe);
    EXPECT_EQ(LostBoxes(*player), 0);
    waited += static_cast<int>(player->UnclaimedBoxes.size());
  }
  // If no box was ever waiting at a kill, the rounds haven't tested the case that matters.
  EXPECT_GT(waited, 0);
  RecordProperty("BoxesThatWaited", waited);
  std::filesystem::remove_all(folder);
}

// Runs only as the child process of the test below.
TEST(KilledGame, DISABLED_BuysCoinsUntilKilled) {
  const char* folder = getenv(FolderVariable);
  ASSERT_TRUE(folder);
  GamePlayer game(OptionsOf(folder));
  game.Game->GetScenes().Load(KQConstants::MapSceneName);
  const auto shown = [] { return KQPopupAccessor::Instance()->GetActivePopup(); };
  for (int purchase = 1;; ++purchase) {
    ASSERT_TRUE(game.RunUntil([&] {
      if (!game.IsOnMap()) return false;
      // Closes what the previous purchase or the previous run has left open, since the store is
      // opened only from a free map.
      if (shown() && !shown()->IsOpening) shown()->Close();
      return !KQPopupAccessor::Instance()->IsActive() && StoreManager::IsConnectedToIAPProvider();
    }));
    Services::Need<IStoreUIController>().OpenCoinStore("test");
    CoinStoreBuyOptionCell* pack = nullptr;
    ASSERT_TRUE(game.RunUntil([&] {
      const auto* store = dynamic_cast<CoinStorePopup*>(shown());
      // The pack is looked up only after the store has finished opening, and tapped only once its
      // button can be pressed.
      if (store && !store->IsOpening) pack = game.Game->FindComponent<CoinStoreBuyOptionCell>();
      return pack && pack->BuyButton->CanPress();
    }));
    game.Tap(*pack->BuyButton);
    KilledProgram::Tell(purchase);
    BillingWindow* payment = nullptr;
    ASSERT_TRUE(game.RunUntil([&] { return payment = game.Game->FindComponent<BillingWindow>(); }));
    game.Game->RunFrame();
    // Purchases 2, 5, 8 and so on are cancelled; these must not bring coins.
    game.Tap(*(purchase % 3 == 2 ? payment->CancelButton : payment->PayButton));
    ASSERT_TRUE(game.RunUntil([&] {
      // Neither the store nor the processing popup is an outcome, so the loop waits for the popup
      // that follows them.
      return shown() && !dynamic_cast<CoinStorePopup*>(shown()) &&
             shown()->Identifier != "PaymentProcessingPopup";
    }));
  }
}

TEST(KilledGame, DeliversEachPackThatWasPaidOnce) {
  std::string folder = std::filesystem::temp_directory_path() / "killed-game-XXXXXX";
  ASSERT_TRUE(mkdtemp(folder.data()));
  setenv(FolderVariable, folder.c_str(), 1);
  for (int round = KilledProgram::Rounds(3); round > 0; --round) {
    ASSERT_TRUE(KilledProgram::Run("KilledGame.DISABLED_BuysCoinsUntilKilled", MaxPurchaseDuration))
        << "the game ended by itself";
  }
  // After the last kill the game starts once more, in this process, so that payments left open can
  // still be delivered.
  GamePlayer game(OptionsOf(folder.c_str()));
  game.Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(game.RunUntil([&] { return game.IsOnMap() && StoreManager::IsConnectedToIAPProvider(); }));
  // The service's record of payments decides what the player should own, independent of what the
  // killed games knew.
  const auto paid = ReadPaidProducts(Services::Need<OnlineStore>().Folder());
  int coins = 50;
  for (const std::string& id : paid) {
    const auto product =
        Services::Need<StoreManager>().GetProduct(StoreIapProcessor::GetInternalProductId(id));
    // Starts from the 50 coins of a new player and adds only coins; other rewards in a pack count
    // as 0.
    for (const RewardGrant& reward : product->Rewards) coins += reward.Id == "coin" ? reward.Amount : 0;
  }
  // Reads the player's document each time, because a sync replaces it.
  const auto owned = [] { return Services::Need<PlayerManager>().PlayerData().CoinBalance; };
  EXPECT_TRUE(game.RunUntil([&] { return owned() >= coins; }));
  // Reaching the sum shows that nothing is missing. The extra frames give a second delivery time
  // to arrive, which the exact comparison would then reveal.
  for (int i = 0; i < 200; ++i) game.Game->RunFrame();
  EXPECT_EQ(owned(), coins) << paid.size() << " packs were paid";
  RecordProperty("PaidPacks", static_cast<int>(paid.size()));
}
