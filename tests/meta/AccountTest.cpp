/*
 * Checks how an account keeps its player on the device: across restarts, switches between players,
 * damaged or old documents, and periodic saves. The tests change the account or write raw text
 * into the store, call Start to read the folder again with new objects, and compare what comes
 * back. Changes live in memory until they are saved, and the store writes its file when pending
 * data is written. Some tests therefore call WritePendingData before they look at the file or
 * restart.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "TestFolder.h"
#include "framework/core/Json.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/storage/Utf16.h"
#include "framework/threading/TaskQueue.h"
#include "meta/account/AccountManager.h"
#include "meta/account/DeviceGameSettings.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/account/PlayerDeltaMerge.h"
#include "meta/player/PlayerData.h"
#include "meta/progress/SagaMapProgressProfile.h"

namespace {

/// A device with an account. `Start` restarts the game.
class AccountTest : public testing::Test {
 protected:
  AccountTest() { Start(); }
  // The old account goes first because it refers to the old store. The folder stays the same, so
  // the new pair finds what the previous one has written.
  void Start() {
    Account.reset();
    Store.reset();
    Store = std::make_unique<KQDataStore>(_folder);
    Account = std::make_unique<AccountManager>(*Store);
    // Gives each new player the same QuillbayId, "me". Tests change that id when they need a
    // different person.
    Account->MakeNewPlayer = [](const std::string& id) {
      auto player = std::make_shared<PlayerData>();
      player->gameSparksId = id;
      player->QuillbayId = "me";
      return player;
    };
    Account->Initialize(nullptr);
  }
  std::string File() const { return KQDataStore::GetFilePath(_folder); }
  std::string Backup() const { return KQDataStore::GetTempPath(_folder); }

  std::unique_ptr<KQDataStore> Store;
  std::unique_ptr<AccountManager> Account;

 private:
  const std::string _folder = MakeTestFolder();
};

}  // namespace

TEST_F(AccountTest, KeepsThePlayerFromRunToRun) {
  EXPECT_TRUE(Account->IsTempPlayer());
  const std::string device = Account->AccountData.DeviceId;
  EXPECT_EQ(device.size(), 36u);
  // NewPlayer counts as a switch. Switching to a copy with the same id doesn't, so the count stays
  // at 1.
  int switches = 0;
  const auto listening = Account->PlayerSwitched.Listen([&] { ++switches; });
  Account->NewPlayer();
  Account->SwitchPlayer(Account->PlayerData->Copy(), nullptr);
  EXPECT_EQ(switches, 1) << "the same player again";
  // The boosters and the unannounced prizes belong to the player. They survive a switch to the
  // same player and are dropped when another one takes over.
  Account->AccountData.BoostersTakenAlong = {"booster_color-clear"};
  Account->AccountData.LiveOpsQueue.UnannouncedPrizes.resize(1);
  Account->SwitchPlayer(Account->PlayerData->Copy(), nullptr);
  EXPECT_EQ(Account->AccountData.BoostersTakenAlong.size(), 1u);
  const auto me = Account->PlayerData->Copy(), other = me->Copy();
  other->QuillbayId = "other";
  Account->SwitchPlayer(other, nullptr);
  EXPECT_TRUE(Account->AccountData.BoostersTakenAlong.empty());
  EXPECT_TRUE(Account->AccountData.LiveOpsQueue.UnannouncedPrizes.empty());
  // Back to the first player, whose state is saved below.
  Account->SwitchPlayer(me, nullptr);
  EXPECT_TRUE(Account->IsOfflinePlayer());
  Account->PlayerData->CoinBalance = 70;
  // Eight replays are more than are kept. After the restart the last five remain, so the entry at
  // index 3 moves to index 0.
  Account->AccountData.InstantReplayQueue.Queue.resize(8);
  Account->AccountData.InstantReplayQueue.Queue[3].Replay = "the oldest that is kept";
  Account->SaveNow();
  // Changed after saving, so the next run must still see 70.
  Account->PlayerData->CoinBalance = 1;

  Start();
  EXPECT_EQ(Account->PlayerData->CoinBalance, 70);
  // The cached player is a separate document. Saving the 70 coins doesn't carry them over to it.
  EXPECT_EQ(Account->CachedPlayerData->CoinBalance, 0);
  EXPECT_EQ(Account->AccountData.DeviceId, device);
  ASSERT_EQ(Account->AccountData.InstantReplayQueue.Queue.size(), 5u);
  EXPECT_EQ(Account->AccountData.InstantReplayQueue.Queue[0].Replay, "the oldest that is kept");

  // Only the backup is left, as after a failure while it was replacing the file.
  std::filesystem::rename(File(), Backup());
  // The file itself is gone, so the player has to come from the path of the backup.
  Start();
  EXPECT_EQ(Account->PlayerData->CoinBalance, 70);
}

// The device returns to an older state of its player, and the server gets the changes of both states.
TEST_F(AccountTest, ChangesAfterASwitchDontReplaceEarlierOnes) {
  Account->NewPlayer();
  // The state to return to, with 0 coins. It also serves as the common base of the merge below.
  const auto older = Account->PlayerData->Copy();
  Account->PlayerData->CoinBalance += 10;
  // Called after each change, so that the coins are noted as this device's contribution before the
  // player is switched or merged.
  Account->UpdateShare();
  const auto onServer = Account->PlayerData->Copy();
  Account->SwitchPlayer(older->Copy(), nullptr);
  Account->PlayerData->CoinBalance += 7;
  Account->UpdateShare();
  // The server has 10 coins and the device 7, both counted from 0. Had the 7 replaced the 10 as
  // the device's contribution, the sum would fall short of 17.
  EXPECT_EQ(PlayerDeltaMerge(*Account->PlayerData, *older, *onServer).Merge()->CoinBalance, 17);
}

TEST_F(AccountTest, ManyPeopleWithoutALogOutDontPushOutUnsentProgress) {
  Account->NewPlayer();
  Account->PlayerData->CoinBalance = 3;
  // Signs in a person whose document on the server has no coins. Coins found after signing in
  // again must therefore come from this device.
  const auto connect = [&](int person) {
    const auto onServer = std::make_shared<PlayerData>();
    onServer->QuillbayId = onServer->gameSparksId = onServer->facebookId = std::to_string(person);
    Account->SwitchAccount(onServer, true);
  };
  connect(1);
  Account->PlayerData->CoinBalance = 5;
  // Eighteen more people follow the first one, and none of them logs out.
  for (int person = 2; person < 20; ++person) connect(person);
  Account->SaveNow();
  Start();
  // The server's document is empty again, so the 5 coins are the progress that person 1 left on
  // the device before the restart.
  connect(1);
  EXPECT_EQ(Account->PlayerData->CoinBalance, 5);
  const auto own = Account->TakeOwnGame();
  ASSERT_TRUE(own);
  EXPECT_EQ(own->CoinBalance, 3) << "the device's own game";
}

TEST_F(AccountTest, BacksUpAnUnreadableDocument) {
  // Truncated JSON, which can't be parsed.
  Store->Set(PlayerDataStore::PlayerDataKey, R"({"CoinBalance":)");
  Store->WritePendingData();
  Start();
  EXPECT_TRUE(Account->IsTempPlayer());
  // The new player is saved under the key of the damaged text. The text has to survive under a key
  // of its own.
  Account->NewPlayer();
  Account->SaveNow();
  Start();
  EXPECT_EQ(Store->Get("playerData.unreadable", ""), R"({"CoinBalance":)");
}

TEST_F(AccountTest, OldDocumentsGetTheirIdsAndNewerOnesKeepTheirVersion) {
  const int current = PlayerData::CodeVersion;
  // An empty id is replaced by a generated one of 36 characters, and an existing id stays. An
  // older version is raised to the current one, but 99 isn't lowered.
  const struct {
    const char* Text;
    size_t IdLength;
    int Version;
  } cases[] = {{R"({"SchemaVersion":2,"QuillbayId":""})", 36, current},
               {R"({"SchemaVersion":5,"QuillbayId":"x"})", 1, current},
               {R"({"SchemaVersion":99,"QuillbayId":"x"})", 1, 99}};
  for (const auto& one : cases) {
    Store->Set(PlayerDataStore::PlayerDataKey, one.Text);
    const auto player = PlayerDataStore(*Store).LoadPlayer();
    EXPECT_EQ(player->QuillbayId->size(), one.IdLength);
    EXPECT_EQ(player->SchemaVersion, one.Version);
  }
}

TEST_F(AccountTest, IsSavedPeriodicallyAfterChanges) {
  Account->NewPlayer();
  Store->WritePendingData();
  // Asks first, as a caller that saves periodically would, so nothing is saved without a change.
  const auto save = [&] {
    if (Account->ShouldSave()) Account->Save(false);
  };
  const auto writtenAt = [&] { return std::filesystem::last_write_time(File()); };
  // The time of the last write shows whether the file was touched, which its content alone
  // wouldn't.
  const auto before = writtenAt();
  save();
  Store->WritePendingData();
  EXPECT_EQ(writtenAt(), before);
  Account->PlayerData->CoinBalance = 7;
  save();
  Store->WritePendingData();
  EXPECT_GT(writtenAt(), before);
  // A game that is killed during a level must cost a life.
  Account->AccountData.PlayerCurrentlyInLevelSession = true;
  EXPECT_TRUE(Account->ShouldSave());
  save();
  EXPECT_FALSE(Account->ShouldSave());
}

TEST_F(AccountTest, DeviceSettingsAreOnUntilTheyAreChanged) {
  // Only the music setting is saved, so the sound effects have no entry in the document. A missing
  // entry has to be read as on.
  DeviceGameSettings(*Store).SavePlayerMusicSetting(false);
  Store->WritePendingData();
  Start();
  const DeviceGameSettings settings(*Store);
  EXPECT_FALSE(settings.LoadPlayerMusicSetting());
  EXPECT_TRUE(settings.LoadPlayerSFXSetting());
  EXPECT_EQ(Store->Get(DeviceGameSettings::Key, ""), R"({"MusicSetting":false,"LastClientTimeSeen":0})");
}
