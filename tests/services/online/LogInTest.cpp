/*
 * Plays through log-ins, account changes and synchronisations of a simulated device against an
 * online service that keeps its accounts in SQLite, and checks which account the device ends up in
 * and that no coins are lost or counted twice. The fixture holds one device at a time; building it
 * again on the same folders stands for a restart, and another save folder stands for a second
 * device. Tests put faults into the device's Store to refuse, delay or lose answers, and read or
 * change the service's database directly with SQL. The device must be started in each test after
 * its faults and server address are set. Frames drive its work, so waiting is done with conditions
 * that are checked while it runs.
 */
#include <gtest/gtest.h>

#include "TestFolder.h"
#include "framework/core/Json.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "framework/network/HttpClient.h"
#include "service/requests/AccountRequests.h"
#include "services/online/GSTypedRequestExt.h"
#include "services/online/OnlineDevice.h"

namespace {

class LogInTest : public testing::Test {
 protected:
  // Only builds the device. Starting it is left to the test, which may want the service to be away
  // from the very first request.
  LogInTest() { Start(); }
  void Start(const std::string& kept = "kept") {
    // The old device is saved and destroyed before the new one is built. Without the reset,
    // `make_unique` would build the second while the first still exists, and both would use the
    // same save folder.
    if (Device) Device->Account.SaveNow();
    Device.reset();
    Device = std::make_unique<OnlineDevice>(_folder + "/" + kept, _folder + "/online");
  }
  // Takes the files as they are on disk, without saving first. Each name can be used once per
  // test, because `copy` throws when a file already exists.
  void CopyKept(const std::string& copy) const {
    std::filesystem::copy(_folder + "/kept", _folder + "/" + copy, std::filesystem::copy_options::recursive);
  }
  // The 1 at the end limits the refusal to the next such request. Without it, requests are refused
  // until `ClearFaults`.
  void Refuse(const std::string& request, const std::string& text) {
    Device->Store.AddFault({OnlineFault::Kinds::Refused, request, text, 0, 1});
  }
  /// Adds an account with 900 coins. `ConnectAs` links it to the person.
  void AddOtherAccount() {
    // The row and its document must agree: both carry revision 3 and the id "other".
    Find(
        "INSERT INTO Accounts (Id, Document, Revision) VALUES ('other', '{\"CoinBalance\":900,\"Revision\":3,"
        "\"gameSparksId\":\"other\",\"QuillbayId\":\"other\",\"SchemaVersion\":7}', 3) RETURNING Id AS "
        "Found");
  }
  /// Runs SQL on the service's database and returns the column "Found".
  std::string Find(const std::string& statement) {
    // Uses its own connection, so it sees what the service has really stored. A statement that
    // changes data needs a RETURNING clause with a column "Found"; if no row is affected, the
    // result is "none".
    SqliteConnection data(Device->Store.Folder() + "/" + EmbeddedService::FileName);
    const auto rows = data.Run(statement);
    return rows.empty() ? "none" : rows[0].Text("Found");
  }

  // Replaced by `Start`, so references into the old device or its player must not be kept across a
  // restart.
  std::unique_ptr<OnlineDevice> Device;

 private:
  const std::string _folder = MakeTestFolder();
};

}  // namespace

TEST_F(LogInTest, FallsBackUntilTheDeviceItselfLogsIn) {
  Device->Start();
  const std::string user = Device->BackEndService.UserId();
  EXPECT_FALSE(user.empty());
  ASSERT_TRUE(Device->Connect());
  EXPECT_EQ(Device->BackEndService.UserId(), user) << "nobody had that person yet";

  // With the person's session and the saved credentials both refused, only the log-in of the
  // device itself remains. `Connect` has linked the first account to the person, so the device
  // must get a different one.
  Refuse("SocialConnectRequest", "the session has ended");
  Refuse("AuthenticationRequest", AuthenticationService::BadCredentialsError);
  int answers = 0;
  Device->Authentication.Login([&] { ++answers; });
  EXPECT_TRUE(Device->RunUntil([&] { return answers > 0; }));
  // The condition is never true, so the device simply runs on to the limit. A second call of the
  // callback would show up in this time.
  Device->RunUntil([] { return false; }, 50);
  EXPECT_EQ(answers, 1);
  EXPECT_FALSE(Services::Need<ISocialSession>().SdkIsLoggedIn());
  EXPECT_TRUE(Device->BackEndService.IsLoggedIn());
  EXPECT_NE(Device->BackEndService.UserId(), user) << "that account belongs to the person";

  // A missing answer doesn't mean that the session is invalid.
  ASSERT_TRUE(Device->Connect());
  Device->Store.AddFault({OnlineFault::Kinds::AnswerLost, "SocialConnectRequest", "", 0, 1});
  Device->Await([this](auto done) { Device->Authentication.Login(done); });
  EXPECT_TRUE(Services::Need<ISocialSession>().SdkIsLoggedIn());

  Refuse("SocialConnectRequest", AuthenticationService::ClientUpdateRequiredError);
  bool isAsked = false;
  Device->Authentication.OpenForcedUpdateAvailablePopup = [&] { isAsked = true; };
  Device->Authentication.Login([&] { ++answers; });
  EXPECT_TRUE(Device->RunUntil([&] { return isAsked; }));
  // The callback isn't called when an update is required, so the count is still that of the first
  // log-in.
  EXPECT_EQ(answers, 1);
}

TEST_F(LogInTest, AnotherServerGetsNothingThatOpensTheAccount) {
  HttpClient::OwnServer = {"https://home.example"};
  Device->Start();
  ASSERT_TRUE(Device->Connect());
  const std::string user = Device->BackEndService.UserId();
  // With the same accounts behind both addresses, the second log-in shows what the other server could do.
  Start();
  HttpClient::OwnServer = {"https://other.example"};
  Device->Start();
  EXPECT_TRUE(Device->BackEndService.IsLoggedIn());
  // The database would accept the saved credentials. Another account therefore shows that they
  // weren't sent to this address.
  EXPECT_NE(Device->BackEndService.UserId(), user);
  EXPECT_FALSE(Services::Need<ISocialSession>().SdkIsLoggedIn());

  // The first account has no coins yet, so the 5 found there at the end are these, brought along
  // from the time at the other address.
  Device->Earn(5);

  Start();
  HttpClient::OwnServer = {"https://home.example"};
  Device->Start();
  EXPECT_EQ(Device->BackEndService.UserId(), user);
  EXPECT_TRUE(Device->Settle());
  EXPECT_EQ(Device->Coins(), 5);
}

TEST_F(LogInTest, AsksForAnUpdateAsLongAsTheServiceRequiresOne) {
  const auto require = [this](int version) {
    // Leaves exactly one accepted version in the table.
    Find("DELETE FROM AcceptedVersions RETURNING 1 AS Found");
    Find(fmt::format("INSERT INTO AcceptedVersions VALUES ({}) RETURNING 1 AS Found", version));
  };
  bool isAsked = false;
  Device->Authentication.OpenForcedUpdateAvailablePopup = [&] { isAsked = true; };
  Device->Start();
  Device->Earn(70);
  ASSERT_TRUE(Device->Settle());

  require(BackEnd::DataVersion);
  Device->Earn(1);
  EXPECT_TRUE(Device->Settle()) << "with the session from before";
  // Each round makes `Login` take another way: first the saved credentials, then the device alone
  // because they are emptied, then the person's session that `Connect` opens. `ResetUser` drops
  // the current log-in, so that a new one is needed each time.
  for (const char* way : {"credentials", "device", "person"}) {
    if (way == std::string("device")) Device->Account.AccountData.Credentials = {};
    if (way == std::string("person")) Device->Connect();
    Device->BackEndService.ResetUser();
    Device->Await([this](auto done) { Device->Authentication.Login(done); });
    EXPECT_TRUE(Device->BackEndService.IsLoggedIn()) << way;
  }
  ASSERT_TRUE(Device->Settle());
  EXPECT_FALSE(isAsked);

  // Remembered to prove that the service takes nothing from a version it no longer accepts. The 5
  // coins earned below must stay on the device until then.
  const std::string document = Find("SELECT Document AS Found FROM Accounts");
  require(BackEnd::DataVersion + 1);
  Device->Earn(5);
  // As if the game had just started.
  Device->Authentication.IsInitialized = false;
  bool hasStarted = false;
  Device->Authentication.AsyncInitialize([&] { hasStarted = true; });
  EXPECT_TRUE(Device->RunUntil([&] { return isAsked; }));
  // A synchronisation must not get around the refusal either: it ends in a logged-out device and
  // an unchanged document.
  Device->Sync.Sync();
  EXPECT_TRUE(Device->RunUntil([this] { return !Device->BackEndService.IsLoggedIn(); }));
  EXPECT_EQ(Find("SELECT Document AS Found FROM Accounts"), document);

  require(BackEnd::DataVersion);
  // Nobody calls `Login` here. The frame in each check drives the timers that try again, and their
  // success also completes the start that was held up by the popup.
  const auto isBack = [this] {
    Device->Frame(1);
    return Device->BackEndService.IsLoggedIn();
  };
  EXPECT_TRUE(Device->RunUntil(isBack));
  EXPECT_FALSE(Device->Authentication.IsUpdateRequired);
  EXPECT_TRUE(hasStarted);
  EXPECT_TRUE(Device->Settle());
  // 70 from before, 1 with the old session and 5 during the refusal.
  EXPECT_EQ(Device->Coins(), 76);
}

TEST_F(LogInTest, PlaysWithoutTheServiceAndCatchesUp) {
  const auto startOffline = [this] {
    // Names no request and no number of times, so the whole service stays away until
    // `ClearFaults`.
    Device->Store.AddFault({.Kind = OnlineFault::Kinds::Away});
    Device->Store.WaitUntilIdle(std::chrono::seconds(10));
    Device->Start();
  };
  startOffline();
  EXPECT_FALSE(Device->BackEndService.IsLoggedIn());
  EXPECT_TRUE(Device->Account.IsOfflinePlayer());
  Device->Account.PlayerData->CoinBalance = 70;
  Device->Sync.Sync();
  // The service can't be reached, so the save file is all that carries the 70 coins into the next
  // run.
  Device->File.WritePendingData();
  Start();
  startOffline();
  ASSERT_EQ(Device->Coins(), 70) << "saved while offline";
  Device->Store.ClearFaults();
  // Waits until the timers have restored the connection.
  const auto isUp = [this] {
    // `RemotePlayerData` is the device's knowledge of the service's copy. It's missing while
    // offline, and 70 coins in it mean that the offline game has arrived there.
    Device->Frame(1);
    return Device->Account.RemotePlayerData && Device->Account.RemotePlayerData->CoinBalance == 70;
  };
  EXPECT_TRUE(Device->RunUntil(isUp));
}

/// For example because many new players share a network address.
TEST_F(LogInTest, ADeviceThatWaitsForItsAccountKeepsItsOwnGame) {
  Device->Start();
  ASSERT_TRUE(Device->Connect());
  Device->Earn(900);
  ASSERT_TRUE(Device->Settle());
  Start("new device");
  Device->Store.AddFault({OnlineFault::Kinds::Refused, "DeviceAuthenticationRequest", "too many attempts"});
  Device->Start();
  Device->Earn(5);
  // Without an account of its own, the device may not connect yet. Otherwise its 5 coins would
  // have no account to wait in while the person's game is shown.
  EXPECT_FALSE(Device->Connect());
  const auto isLoggedIn = [this] {
    Device->Frame(1);
    return Device->BackEndService.IsLoggedIn();
  };
  EXPECT_FALSE(Device->RunUntil(isLoggedIn, 100));
  Device->Store.ClearFaults();
  EXPECT_TRUE(Device->RunUntil(isLoggedIn));
  ASSERT_TRUE(Device->Connect());
  // The person's 900 coins and not 905: the device's own 5 stay apart and come back with
  // `Disconnect`.
  EXPECT_EQ(Device->Coins(), 900);
  Device->Disconnect();
  EXPECT_EQ(Device->Coins(), 5);
}

TEST_F(LogInTest, RestoresALostAccountWhileTheGameRuns) {
  Device->Start();
  ASSERT_TRUE(Device->Connect());
  Device->Earn(70);
  ASSERT_TRUE(Device->Settle());
  // The service forgets the account, its device, the session and the person, while the running
  // game still believes that it's logged in.
  for (const char* table : {"Accounts", "AccountDevices", "SocialSessions", "SocialPeople"}) {
    Find(std::string("DELETE FROM ") + table + " RETURNING 1 AS Found");
  }
  Device->Earn(5);
  // Forgets the known copy as well, so the 75 coins awaited below must come from a document
  // received after the loss: 70 that the device still had and 5 new ones.
  Device->Account.RemotePlayerData = nullptr;
  const auto isUp = [this] {
    Device->Frame(1);
    return Device->Account.RemotePlayerData && Device->Account.RemotePlayerData->CoinBalance == 75;
  };
  EXPECT_TRUE(Device->RunUntil(isUp));
  EXPECT_EQ(Device->Coins(), 75);
}

/// After the service has lost its data, several devices bring the same player.
TEST_F(LogInTest, APlayerWaitsWhereSomebodyElseConnects) {
  // Both devices connect as the same person. The pc stops at 10 coins; the laptop continues from
  // these and stops at 20.
  for (const char* kept : {"pc", "laptop"}) {
    Start(kept);
    Device->Start();
    ASSERT_TRUE(Device->Connect());
    Device->Earn(10);
    ASSERT_TRUE(Device->Settle());
  }
  Start("pc");
  // The folder's name is read while the device exists. The device is then destroyed before the
  // files are deleted, and the next one finds an empty service.
  const std::string online = Device->Store.Folder();
  Device.reset();
  std::filesystem::remove_all(online);
  Start("pc");
  Device->Start();
  ASSERT_TRUE(Device->Connect());
  ASSERT_TRUE(Device->Settle());

  Start("laptop");
  Device->Start();
  Device->Earn(5);
  Device->Person = "Ben";
  // The laptop still holds Ann's player, now with 25 coins. It must not become Ben's, who starts
  // with nothing, nor that of the device after logging out.
  ASSERT_TRUE(Device->Connect());
  EXPECT_EQ(Device->Coins(), 0);
  Device->Disconnect();
  EXPECT_EQ(Device->Coins(), 0);
  Device->Person = "Ann";
  ASSERT_TRUE(Device->Connect());
  EXPECT_TRUE(Device->Settle());
  // The pc has already brought back 10 coins, which are also among the laptop's 25. Adding both
  // players up would give 35.
  EXPECT_EQ(Device->Coins(), 25);
}

TEST_F(LogInTest, ReturnsToTheDevicesPlayerWhenThePasswordWasReset) {
  Device->Start();
  Device->Earn(70);
  ASSERT_TRUE(Device->Settle());
  AddOtherAccount();
  ASSERT_TRUE(Device->ConnectAs("other"));
  Device->Earn(5);
  {
    // Makes both the password and the person's session invalid, so neither leads back into the
    // other account. The block closes this connection before the device goes on.
    SqliteConnection data(Device->Store.Folder() + "/" + EmbeddedService::FileName);
    AccountRequests::ChangePassword(data, "other");
    data.Run("DELETE FROM SocialSessions");
  }
  // The session ends a day later.
  Device->BackEndService.ResetUser();
  const auto isBack = [this] {
    Device->Frame(1);
    return Device->BackEndService.IsLoggedIn() && Device->Coins() == 70;
  };
  EXPECT_TRUE(Device->RunUntil(isBack));
  EXPECT_FALSE(Services::Need<ISocialSession>().SdkIsLoggedIn());
  ASSERT_TRUE(Device->Connect());
  // The 5 coins were never settled before the log-in was lost, but must reach the other account:
  // 900 + 5. The check after `Settle` shows that they aren't added a second time.
  EXPECT_EQ(Device->Coins(), 905);
  EXPECT_TRUE(Device->Settle());
  EXPECT_EQ(Device->Coins(), 905);
}

TEST_F(LogInTest, LeavesADocumentAloneThatItCantRead) {
  Device->Start();
  Device->Earn(70);
  ASSERT_TRUE(Device->Settle());
  Find("UPDATE Accounts SET Document = '{\"CoinBalance\": [' RETURNING 1 AS Found");
  Device->Earn(5);
  int passes = 0;
  for (int i = 0; i < 100; ++i) {
    Device->Sync.Sync();
    // Right after `Sync`, this tells whether a pass has begun or the call was ignored. Of 100
    // calls, fewer than 10 may begin one, so the device has to pause after a document it can't
    // read.
    passes += Device->Sync.IsSyncing() ? 1 : 0;
    EXPECT_TRUE(Device->RunUntil([this] { return !Device->Sync.IsSyncing(); }));
    Device->Frame();
  }
  EXPECT_LT(passes, 10) << "each loads the document";
  // The text is still the broken one: saving the device's player over it could destroy what might
  // be recovered. The 70 + 5 coins remain on the device.
  EXPECT_EQ(Find("SELECT Document AS Found FROM Accounts"), "{\"CoinBalance\": [");
  EXPECT_EQ(Device->Coins(), 75);
}

/// The other device's change arrives after this device's was accepted, but before the merge is complete.
TEST_F(LogInTest, NoticesAChangeOfAnotherDeviceDuringASync) {
  Device->Start();
  Device->Earn(70);
  ASSERT_TRUE(Device->Settle());
  const std::string revision = "SELECT Revision AS Found FROM Accounts", before = Find(revision);
  Device->Store.AddFault({OnlineFault::Kinds::Slow, "PatchPlayerEvent", "", 0.3, 1});
  Device->Earn(5);
  Device->Sync.Sync();
  // The new revision shows that the service has carried out the change, while its answer is still
  // held back for 0.3 seconds.
  ASSERT_TRUE(Device->RunUntil([&] { return Find(revision) != before; }));
  // Sleeps without frames for longer than the delay, so the answer is waiting when the single
  // frame below takes it in. More frames could complete the merge before the other device's change
  // comes.
  usleep(400'000);
  Device->Frame();
  // In SQL, all right-hand sides of an UPDATE see the old row, so the column and the document get
  // the same new revision. RETURNING gives the changed document, which is then announced by hand
  // as the service would do.
  const std::string document = Find(
      "UPDATE Accounts SET Revision = Revision + 1, Document = json_set(Document, '$.Revision', Revision "
      "+ 1, '$.TutorialProgress.seen', json('true')) RETURNING Document AS Found");
  Device->BackEndService.PlayerUpdatedEvent(JsonHelper::DeserializeObject<PlayerData>(document));
  const auto isNoticed = [this] {
    Device->Sync.Sync();
    return Device->Account.PlayerData->TutorialProgress.Contains("seen");
  };
  EXPECT_TRUE(Device->RunUntil(isNoticed, 5000));
  EXPECT_EQ(Device->Coins(), 75);
}

/// Wins rewards during every step of a synchronisation, especially during the merge on the worker thread. The
/// game saves them later.
TEST_F(LogInTest, KeepsRewardsWonDuringASync) {
  Device->Start();
  int won = 0;
  for (int pass = 0; pass < 3; ++pass) {
    Device->Earn(1), ++won;
    Device->Sync.Sync();
    EXPECT_TRUE(Device->RunUntil([&] {
      // Wins a coin at each check while a pass runs, directly in the current player. If the merge
      // replaced the player with a result computed from an older state, the balance would fall
      // behind `won`.
      if (Device->Sync.IsSyncing()) ++Device->Account.PlayerData->CoinBalance, ++won;
      return !Device->Sync.IsSyncing();
    }));
  }
  EXPECT_TRUE(Device->Settle());
  EXPECT_EQ(Device->Coins(), won);
}

/// A counter increases twice if the device doesn't recognise its own change on the server.
TEST_F(LogInTest, CountsAChangeOnceAfterALostAnswer) {
  Device->Start();
  Device->Earn(1);
  ASSERT_TRUE(Device->Settle());
  // Looks the counter up anew at each call, since a restart replaces the device and its player. A
  // stored reference would dangle.
  const auto count = [this]() -> int32_t& {
    return Device->Account.PlayerData->History.Purchase.NumberOfCoinIAPPackagesPurchased;
  };
  const std::string revision = "SELECT Revision AS Found FROM Accounts";
  for (const bool isKilled : {false, true}) {
    const int32_t expected = ++count();
    // Puts the increase on disk before the synchronisation, so that the copy for the killed game
    // contains it, but not the outcome of the pass.
    Device->Account.SaveNow();
    const std::string before = Find(revision);
    Device->Store.AddFault({OnlineFault::Kinds::AnswerLost, "PatchPlayerEvent", "", 0, 1});
    Device->Sync.Sync();
    ASSERT_TRUE(Device->RunUntil([&] { return !Device->Sync.IsSyncing(); }));
    // The change has reached the database although the device got no answer. When `Settle`
    // compares the two sides again, an increase from 1 to 2 must stay 2 and not become 3.
    ASSERT_NE(Find(revision), before);
    if (isKilled) {
      // The copy lacks anything that is saved when the game ends, as after a kill.
      CopyKept("killed");
      Start("killed");
      Device->Start();
    }
    EXPECT_TRUE(Device->Settle());
    EXPECT_EQ(count(), expected) << (isKilled ? "after a restart" : "in the same run");
  }
}

TEST_F(LogInTest, IgnoresTheResultOfASyncAfterTheAccountWasSwitched) {
  Device->Start();
  Device->Store.AddFault({OnlineFault::Kinds::Slow, "UpdatePlayerEvent", "", 0.3, 1});
  Device->Earn(70);
  Device->Sync.Sync();
  // Waits until the service has stored the first document. Its answer is delayed, so the account
  // is switched while the pass is still open.
  ASSERT_TRUE(Device->RunUntil([this] { return Find("SELECT Document AS Found FROM Accounts") != ""; }));
  const auto other = Device->Account.PlayerData->Copy();
  other->gameSparksId = other->QuillbayId = "other";
  Device->Account.SwitchPlayer(other, nullptr);
  EXPECT_TRUE(Device->RunUntil([this] { return !Device->Sync.IsSyncing(); }));
  // The late result belongs to the first account and must not replace the player who is in use
  // now.
  EXPECT_EQ(Device->Account.PlayerData->gameSparksId, "other");
}

TEST_F(LogInTest, StaysInItsAccountWhenThePersonHasChangedToAnotherOne) {
  Device->Start();
  Device->Earn(70);
  ASSERT_TRUE(Device->Connect());
  ASSERT_TRUE(Device->Settle());
  AddOtherAccount();
  // RETURNING gives the values after the update, when `SocialId` is already NULL. The id is
  // therefore moved to `DisplayName` to be read from there, and no two accounts hold it at the
  // same time.
  const std::string person = Find(
      "UPDATE Accounts SET DisplayName = SocialId, SocialId = NULL"
      " WHERE Id <> 'other' RETURNING DisplayName AS Found");
  Find("UPDATE Accounts SET SocialId = '" + person + "' WHERE Id = 'other' RETURNING Id AS Found");
  Start();
  Device->Start();
  // The person's session now leads to the account with 900 coins, but the device must stay with
  // the player it has saved.
  EXPECT_EQ(Device->Coins(), 70);
}

TEST_F(LogInTest, GoesBackToTheDevicesOwnAccount) {
  Device->Start();
  Device->Earn(70);
  ASSERT_TRUE(Device->Settle());
  const std::string own = Device->BackEndService.UserId();
  // The reward is too recent to have been sent to the service.
  Device->Earn(3);
  AddOtherAccount();
  ASSERT_TRUE(Device->ConnectAs("other"));
  EXPECT_EQ(Device->Coins(), 900);

  const std::string known = *Device->Account.GetCredentials().Username;
  // Logging out needs the device's own account. If that log-in fails, the device must remain in
  // the other account with its credentials and player, and tell the user once.
  Refuse("DeviceAuthenticationRequest", "the service is full");
  int popups = 0;
  Device->Authentication.ShowNoInternetPopup = [&] { ++popups; };
  Device->Disconnect();
  EXPECT_EQ(popups, 1);
  EXPECT_EQ(Device->Account.GetCredentials().Username, known);
  EXPECT_EQ(Device->Coins(), 900);

  // The refusal was for one request, so this attempt succeeds.
  Device->Disconnect();
  EXPECT_EQ(popups, 1);
  EXPECT_EQ(Device->BackEndService.UserId(), own);
  // 70 + 3: the recent reward was brought up before the device changed to the other account.
  EXPECT_EQ(Device->Coins(), 73);
}

TEST_F(LogInTest, AnAccountStaysWithItsPersonWhenTheDeviceLogsOut) {
  Device->Start();
  Device->Earn(70);
  const std::string anns = Device->BackEndService.UserId();
  ASSERT_TRUE(Device->Connect());
  ASSERT_TRUE(Device->Settle());
  // The first account now belongs to Ann, so the device gets a new, empty one instead of returning
  // to it.
  Device->Disconnect();
  Device->Earn(5);
  ASSERT_TRUE(Device->Settle());
  // The second pass repeats the checks after a restart, when the account comes from the saved
  // files.
  for (const bool isStartedAgain : {false, true}) {
    if (isStartedAgain) Start(), Device->Start();
    EXPECT_NE(Device->BackEndService.UserId(), anns);
    EXPECT_EQ(Device->Coins(), 5);
    EXPECT_EQ(Device->Account.PlayerData->facebookId.value_or(""), "");
    EXPECT_FALSE(Services::Need<ISocialSession>().SdkIsLoggedIn());
  }
  Device->Earn(1);
  ASSERT_TRUE(Device->Connect());
  EXPECT_EQ(Device->BackEndService.UserId(), anns);
  // The device's 6 coins stay in its own account and aren't added to Ann's 70.
  EXPECT_EQ(Device->Coins(), 70);
  Device->Disconnect();
  // The data of a game that is killed now.
  CopyKept("killed");
  EXPECT_EQ(Device->Account.PlayerData->facebookId.value_or(""), "") << "the log-in has marked the own game";
  Start("killed"), Device->Start();
  EXPECT_NE(Device->BackEndService.UserId(), anns);
}

/// Failures at any step of an account change, with rewards won in the meantime, must not lose anything.
TEST_F(LogInTest, NeverLeavesAnythingBehind) {
  Device->Start();
  const std::string own = Device->BackEndService.UserId();
  AddOtherAccount();
  int popups = 0;
  Device->Authentication.ShowNoInternetPopup = [&] { ++popups; };
  // Makes the service miss this request once, so the step of the account change that sends it
  // fails.
  const auto fail = [this](const char* request) {
    Device->Store.AddFault({OnlineFault::Kinds::Away, request, "", 0, 1});
    Device->Store.WaitUntilIdle(std::chrono::seconds(10));
  };
  int coins = 0;
  // The next log-in starts automatically.
  const auto waitForLogIn = [this] {
    return Device->RunUntil([this] {
      Device->Frame(1);
      return Device->BackEndService.IsLoggedIn();
    });
  };
  // `coins` is what the device's own account must hold. After each failed change the device has to
  // find its way back by itself, with everything won on the way.
  const auto expectOwn = [&](const char* moment) {
    Device->Store.ClearFaults();
    EXPECT_TRUE(waitForLogIn()) << moment;
    EXPECT_TRUE(Device->Settle()) << moment;
    EXPECT_EQ(Device->BackEndService.UserId(), own) << moment;
    EXPECT_EQ(Device->Coins(), coins) << moment;
  };

  Device->Earn(coins += 10);
  fail("AccountDetailsRequest");
  EXPECT_FALSE(Device->ConnectAs("other"));
  expectOwn("what was won can't be brought up before connecting");

  // The listener lasts as long as the returned object, so each block below limits it to one
  // attempt.
  const auto onSwitch = [&](const std::function<void()>& action) {
    return Device->BackEndService.GameSparksIdChangedEvent.Listen(action);
  };
  {
    // The fault is added only when the user changes. The log-in to the other account has then
    // succeeded, and the request for its document is the one that fails.
    const auto switched = onSwitch([&] { fail("AccountDetailsRequest"); });
    EXPECT_FALSE(Device->ConnectAs("other"));
  }
  expectOwn("the other account's document doesn't come");
  {
    const auto switched = onSwitch([&] {
      // The user is already the other one, but the player is still the device's own, so these 3
      // coins count for the own account: 10 + 3. The condition prevents a second reward when the
      // device switches back.
      if (Device->BackEndService.UserId() == "other") Device->Earn(3), coins += 3;
    });
    EXPECT_FALSE(Device->ConnectAs("other"));
  }
  expectOwn("something is won while the account is switched");

  ASSERT_TRUE(Device->ConnectAs("other"));
  EXPECT_EQ(Device->Coins(), 900);
  Device->Earn(1);
  // The coin just won can't be saved, so logging out has to be given up and the device stays with
  // 901 coins.
  fail("PatchPlayerEvent");
  Device->Disconnect();
  EXPECT_EQ(popups, 1);
  EXPECT_EQ(Device->Coins(), 901);
  EXPECT_EQ(Device->BackEndService.UserId(), "other");
  {
    const auto switched = onSwitch([&] {
      // The reverse case: the user is already the device's, but the player is still the other one.
      // The 2 coins belong there, 901 + 2, and `coins` stays as it is.
      if (Device->BackEndService.UserId() == own) Device->Earn(2);
    });
    Device->Disconnect();
  }
  EXPECT_EQ(popups, 2) << "something is won while logging out";
  ASSERT_TRUE(waitForLogIn());
  EXPECT_EQ(Device->Coins(), 903);
  Device->Disconnect();
  EXPECT_EQ(popups, 2);
  expectOwn("logged out");
  ASSERT_TRUE(Device->ConnectAs("other"));
  EXPECT_EQ(Device->Coins(), 903);
}

TEST_F(LogInTest, LoadsFriendsWithTheirShortName) {
  Device->Start();
  ASSERT_TRUE(Device->Connect());
  // A friend needs both rows: the person, and an account that is linked to this person by
  // `SocialId`.
  Find(
      "INSERT INTO SocialPeople (Id, Name, Circle) VALUES ('ben', 'Ben Miller', '')"
      " RETURNING Id AS Found");
  Find(
      "INSERT INTO Accounts (Id, SocialId, DisplayName, Profile) VALUES ('friend', 'ben', 'Ben Miller', '{}')"
      " RETURNING Id AS Found");
  PlayerDocuments::Players friends;
  Device->Await([&](auto done) {
    Device->BackEndService.Documents.GetFriends([&friends, done](const auto& loaded) {
      // A failed request becomes an empty list, so the test fails at the size check instead of
      // reading a missing value.
      friends = loaded.value_or(PlayerDocuments::Players());
      done();
    });
  });
  ASSERT_EQ(friends.size(), 1u);
  EXPECT_EQ(friends[0]->facebookId, "ben");
  EXPECT_EQ(friends[0]->FacebookShortName, "Ben");
}

TEST_F(LogInTest, ReportsErrorsOnce) {
  Device->Start();
  const Logger logger("Level");
  logger.Error("the oven is cold");
  logger.Error("the request timed out");
  logger.Warn("the oven is warm");
  // A failure to send a report must not be reported itself.
  Refuse("ClientLogEvent", "full");
  logger.Error("the cat is out");
  const auto isSent = [this] {
    Device->Frame(1);
    return Device->Account.AccountData.ClientLogQueue.Queue.empty();
  };
  // Two of the four messages wait to be sent. The warning and the error about a timeout aren't
  // queued.
  EXPECT_TRUE(
      Device->RunUntil([this] { return Device->Account.AccountData.ClientLogQueue.Queue.size() == 2; }));
  EXPECT_TRUE(Device->RunUntil(isSent));
  // The first report was refused and then dropped. Running on shows that this refusal hasn't put a
  // new report into the queue, which could go on forever.
  Device->RunUntil([] { return false; }, 50);
  EXPECT_TRUE(isSent());
  const AnyValue report = ParseJson(Find("SELECT Data AS Found FROM AccountReports"));
  const auto* record = report.As<AnyValue::Map>();
  ASSERT_TRUE(record);
  // The logger's name stands before the message, separated by a bar.
  EXPECT_EQ(TextOf(record->Get("message")), "Level|the cat is out");
  EXPECT_NE(TextOf(record->Get("stack")), "");
  EXPECT_EQ(Find("SELECT count(*) AS Found FROM AccountReports"), "1");
}
