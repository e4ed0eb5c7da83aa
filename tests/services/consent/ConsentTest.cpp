/*
 * Plays whole stories of consent, export and deletion with a simulated device and an online
 * service that keeps its data in a folder. An OnlineDevice takes its own state from the kept
 * folder and shares the online folder with other devices, so building a second one on the same
 * folders acts as a restart or as another player's device. Deletion has two halves:
 * RightToBeForgotten removes the account in the service, and RevokeLocal removes the files of the
 * device. Many tests put the device in an inner block, because its destruction may still write
 * files and the result is checked afterwards. They then reset Recorder::IsSilenced, which is
 * shared by the whole process.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "DeviceProcess.h"
#include "TestFolder.h"
#include "context/ApplicationContext.h"
#include "engine/platform/Preferences.h"
#include "framework/network/AddressText.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
#include "sdk/attribution/AttributionClient.h"
#include "sdk/recorder/Recorder.h"
#include "service/SqliteConnection.h"
#include "service/requests/AccountRequests.h"
#include "services/adapters/KochavaService.h"
#include "services/consent/ConsentServices.h"
#include "services/consent/GDPRManager.h"
#include "services/online/LogEventRequests.h"
#include "services/online/OnlineDevice.h"

using testing::HasSubstr;

namespace {

/// Counts the players' accounts in the service's folder, optionally only those with a document.
int64_t CountAccounts(const std::filesystem::path& online, bool haveDocuments = false) {
  // An SQL count without grouping returns exactly one row even if the table is empty, so taking
  // row 0 is valid.
  return SqliteConnection(online / "service.sqlite")
      .Run(std::string("SELECT count(*) AS N FROM Accounts") +
           (haveDocuments ? " WHERE Document IS NOT NULL" : ""))[0]
      .Number("N");
}

/// Deletes the account on another device of its player. Returns the claim code.
std::string DeleteElsewhere(OnlineDevice& device, const GameSparksCredentials& credentials,
                            const std::string& online) {
  // A second store and back end on the same folder have their own login. They meet the first
  // device only through the stored data, so that device isn't told directly about the deletion.
  OnlineStore store(online);
  BackEnd other(store);
  AuthenticationRequest logIn("AuthenticationRequest");
  logIn.Data = {{"userName", *credentials.Username}, {"password", *credentials.Password}};
  // The device's Await drives the other connection too. The callbacks write to local variables by
  // reference, which relies on Await not returning before done has been called.
  device.Await([&](auto done) { other.Send(logIn, [done](const auto&) { done(); }); });
  LogEventRequest_GdprRtbf request;
  // The deletion carries the password again, in addition to the login.
  request.Data.Set("password", *credentials.Password);
  std::string claimCode;
  device.Await([&](auto done) {
    other.Send(request, [&, done](const BackEndResponse& response) {
      claimCode = response.Text("claimCode");
      done();
    });
  });
  return claimCode;
}

/// Part of the save file that takes long to write.
struct SlowDocument : Describable {
  explicit SlowDocument(int milliseconds) : Milliseconds(milliseconds) {}
  void Describe(Fields&) override {
    // Set before the pause, so that whoever sees the flag knows that the write has begun and still
    // has the whole pause ahead of it.
    IsBeingSaved = true;
    usleep(Milliseconds * 1000);
  }
  const int Milliseconds;
  // Atomic, because the test polls it while the save file may be written on another thread. All
  // instances share it.
  static inline std::atomic<bool> IsBeingSaved = false;
};

/// Returns as soon as writing the save file has begun.
void StartSlowSave(OnlineDevice& device, int milliseconds) {
  // Clears what an earlier slow save left behind; otherwise the wait below would end before this
  // write has begun.
  SlowDocument::IsBeingSaved = false;
  device.File.SetPending("slow", std::make_shared<SlowDocument>(milliseconds), false);
  device.File.WriteSoon();
  // A failed ASSERT returns from this helper only, which is why it has to be void, and the calling
  // test goes on.
  ASSERT_TRUE(device.RunUntil([] { return SlowDocument::IsBeingSaved.load(); }));
}

/// Creates the account of a person who plays on another device.
void MakeGuest(const std::string& kept, const std::string& online) {
  // The device is gone when the function ends, so what later tests meet is the account in the
  // online folder. Their Connect switches to it, which shows as a balance of 0 coins.
  OnlineDevice guests(kept, online);
  guests.Start();
  ASSERT_TRUE(guests.Connect());
  ASSERT_TRUE(guests.Settle());
}

}  // namespace

TEST(Consent, IsAskedForWhereTheLawWantsIt) {
  // The cases cover a lower-case country, an encoding or @ suffix, the Canary Islands (IC), and
  // locales that name no country, for which nobody is asked.
  const struct {
    const char* Locale;
    bool IsAsked;
  } cases[] = {{"fr_FR.UTF-8", true},  {"en_GB", true}, {"es_IC@euro", true}, {"de_de.UTF-8", true},
               {"en_US.UTF-8", false}, {"en", false},   {"", false},          {"C", false}};
  for (const auto& one : cases)
    EXPECT_EQ(GDPRManager::IsInGDPRCountry(one.Locale), one.IsAsked) << one.Locale;
  // The last three locales have no country, so the "US" of the fifth case must still be
  // remembered.
  EXPECT_EQ(GDPRManager::LastCountryCode, "US");
}

/// Gives consent, exports the data and deletes everything with the real service.
TEST(Consent, PlayersCanReadExportAndDeleteTheirData) {
  // The space and the percent sign test how addresses are built. If the percent sign weren't
  // escaped, "%41" would be decoded to "A" and the path would no longer start with this folder.
  const std::string folder = MakeTestFolder() + "/consent 100%41";
  const std::string kept = folder + "/kept", online = folder + "/online";
  setenv("LC_ALL", "fr_FR.UTF-8", 1);
  {
    OnlineDevice device(kept, online);
    Services more;
    // Shares the address of the device's data store without owning it: the empty shared pointer
    // has no owner, so nothing gets deleted when the services go away. The device therefore has to
    // outlive them, and it does, being declared first.
    more.Set(std::shared_ptr<KQDataStore>(std::shared_ptr<void>(), &device.File));
    more.Set(std::make_shared<KochavaService>(std::make_shared<AttributionClient>(kept)));
    MakeConsentServices();
    EXPECT_TRUE(GDPRManager::ShouldShowGDPRScreen());
    std::string error;
    // The player hasn't answered yet, and the problem is reported before the call returns, so no
    // waiting is needed.
    GDPRManager::SendConsent(nullptr, [&](const std::string& problem) { error = problem; });
    EXPECT_EQ(error, "gdpr is not valid");
    GDPRManager::SetConsentGranted(true);
    EXPECT_FALSE(GDPRManager::ShouldShowGDPRScreen());
    error.clear();
    device.Await([&](auto done) {
      GDPRManager::SendConsent(nullptr, [&, done](const std::string& problem) { error = problem, done(); });
    });
    EXPECT_NE(error, "") << "there is no connection yet";

    device.Start();
    ASSERT_TRUE(device.Connect());
    // An unusual amount that can be recognised in the exported page further down.
    device.Earn(4321);
    ASSERT_TRUE(device.Settle());
    bool isKnown = false;
    device.Await([&](auto done) {
      GDPRManager::CheckConsent(
          [&, done](bool isGranted) {
            isKnown = isGranted;
            done();
          },
          nullptr);
    });
    EXPECT_TRUE(isKnown);

    const std::string letters = online + "/support/" + *device.Account.PlayerData->gameSparksId;
    const std::string letter = "I moved to 5 Harbour Road.";
    Disk::Local()->Write(letters + "/1-player.txt", Bytes(letter.begin(), letter.end()));
    // These three bytes are "cG5n" in base64, the text that the exported page has to contain as an
    // embedded picture.
    Disk::Local()->Write(online + "/people/" + *device.Account.PlayerData->facebookId + "/picture",
                         {'p', 'n', 'g'});

    std::string code, status;
    device.Await([&](auto done) {
      GDPRManager::Portability([&, done](const std::string& claim) { code = claim, done(); }, nullptr);
    });
    EXPECT_EQ(GDPRManager::GetClaimCode(), code);
    device.Await([&](auto done) {
      GDPRManager::CheckPortability([&, done](const std::string& now) { status = now, done(); }, nullptr);
    });
    EXPECT_EQ(status, GDPRManager::GDPRPortabilityStatus_Completed);
    const std::string page = GDPRManager::GetGDPRUrl(true);
    EXPECT_THAT(page, testing::Not(HasSubstr(" ")));
    // Decoding the address must lead back to the real path, with the space and "%41" intact.
    EXPECT_THAT(PathOfFileAddress(page).value_or(""),
                testing::AllOf(testing::StartsWith(folder), testing::EndsWith("/privacy/check/" + code)));
    const auto copy = TextResources::ReadFile(online + "/privacy/check/" + code);
    ASSERT_TRUE(copy);
    EXPECT_THAT(*copy, HasSubstr("4321"));
    EXPECT_THAT(*copy, HasSubstr("Ann"));
    EXPECT_THAT(*copy, HasSubstr(letter));
    EXPECT_THAT(*copy, HasSubstr("base64,cG5n\""));
    size_t accountsPrinted = 0;
    // Counts the headings. The search goes on one character after each match, and the loop ends
    // before the increment once nothing is found.
    for (size_t at = 0; (at = copy->find("<h2>Accounts<", at)) != std::string::npos; ++at) ++accountsPrinted;
    EXPECT_EQ(accountsPrinted, 1u);

    device.Account.SaveNow();
    // Both paths are needed, since the backup holds the same player data as the save file and has
    // to vanish with it.
    const std::string file = KQDataStore::GetFilePath(kept), backup = KQDataStore::GetTempPath(kept);
    // A failed write leaves this backup.
    std::filesystem::copy_file(file, backup, std::filesystem::copy_options::overwrite_existing);
    device.Await(
        [&](auto done) { GDPRManager::RightToBeForgotten([done](const std::string&) { done(); }, nullptr); });
    // The service has deleted the account, the exported data and the letters.
    EXPECT_EQ(CountAccounts(online), 0);
    EXPECT_FALSE(std::filesystem::exists(online + "/privacy/check/" + code));
    EXPECT_FALSE(std::filesystem::exists(letters));
    // The data on this device is deleted even if the database of an earlier service is damaged.
    Disk::Local()->Write(kept + "/online/service.sqlite", {'?'});
    GDPRManager::RevokeLocal();
    // Saving right after the deletion must not bring the files back.
    device.Account.SaveNow();
    // The condition is never met, so this uses up the whole time limit and gives late writes a
    // chance to show themselves.
    device.RunUntil([] { return false; }, 300);
    EXPECT_FALSE(std::filesystem::exists(file));
    EXPECT_FALSE(std::filesystem::exists(backup));
    EXPECT_TRUE(GDPRManager::ShouldShowGDPRScreen());
  }
  Recorder::IsSilenced = false;
  // Checked again after the device is destroyed, because its end is another moment at which the
  // file could be written.
  EXPECT_FALSE(std::filesystem::exists(KQDataStore::GetFilePath(kept)));
  // Later tests in this process would otherwise run with the French locale.
  unsetenv("LC_ALL");
}

TEST(Consent, OtherDevicesDontBringADeletedPlayerBack) {
  const std::string folder = MakeTestFolder(), kept = folder + "/kept", online = folder + "/online";
  std::string claimCode, told;
  const auto listen = [&told](OnlineDevice& device) {
    told.clear();
    // Only notes the claim code and doesn't call RevokeLocal, so the save file stays and the
    // second device below starts from it.
    device.Authentication.OnPlayerDeleted = [&told](const std::string& code) { told = code; };
  };
  const auto expectNoPlayer = [&](OnlineDevice& device) {
    EXPECT_TRUE(device.RunUntil([&] {
      device.Frame(1);
      return !told.empty();
    }));
    EXPECT_EQ(told, claimCode);
    // Goes on after the message has arrived, so that an account created with some delay would be
    // noticed.
    for (int i = 0; i < 50; ++i) device.Frame(1);
    // Counts accounts with a document only: a bare account may exist, but no player data may have
    // been uploaded into it.
    EXPECT_EQ(CountAccounts(online, true), 0);
  };
  {
    OnlineDevice device(kept, online);
    listen(device);
    device.Start();
    ASSERT_TRUE(device.Connect());
    device.Earn(70);
    ASSERT_TRUE(device.Settle());

    // This device does nothing meanwhile, as on the title.
    claimCode = DeleteElsewhere(device, device.Account.GetCredentials(), online);
    ASSERT_FALSE(claimCode.empty());
    expectNoPlayer(device);
  }
  // Without credentials, the device would create a new account for the player.
  OnlineDevice device(kept, online);
  listen(device);
  // Drops the credentials after loading and before the login, which is the case described above.
  // The device must still recognise that its player was deleted, and report the same claim code as
  // before.
  device.OnLoaded = [&] { device.Account.AccountData.Credentials = {}; };
  device.Start();
  // Gives the device an unsent change that it could upload for the deleted player.
  device.Earn(5);
  expectNoPlayer(device);
}

TEST(Consent, ADeviceKeepsItsOwnPlayerWhenAGuestIsDeleted) {
  const std::string folder = MakeTestFolder(), online = folder + "/online", kept = folder + "/kept";
  MakeGuest(folder + "/guest", online);
  {
    OnlineDevice device(kept, online);
    device.Provide(device.File);
    bool isDeleted = false;
    device.Authentication.OnPlayerDeleted = [&](const std::string&) {
      GDPRManager::RevokeLocal();
      isDeleted = true;
    };
    device.Start();
    device.Earn(70);
    ASSERT_TRUE(device.Settle());
    ASSERT_TRUE(device.Connect());
    // Connecting has switched to the guest's account. The credentials in the next step are
    // therefore the guest's, and the 70 coins belong to the player who was set aside.
    ASSERT_EQ(device.Coins(), 0);
    ASSERT_NE(DeleteElsewhere(device, device.Account.GetCredentials(), online), "");
    EXPECT_TRUE(device.RunUntil([&] {
      device.Frame(1);
      return isDeleted;
    }));
  }
  Recorder::IsSilenced = false;
  OnlineDevice device(kept, online);
  device.Start();
  EXPECT_TRUE(device.Settle());
  // RevokeLocal has removed the guest, and the device's own player returns with the balance from
  // before the connection.
  EXPECT_EQ(device.Coins(), 70);
}

// The device loses its login as a guest while it has unsent changes, and falls back to its own
// player. The guest stays behind as a ReplacedPlayer and must disappear once the service confirms
// that the account was deleted elsewhere, even after a local deletion and a lost answer.
TEST(Consent, ADeletionReachesUnsentChangesOnDevicesThatWereLoggedOut) {
  const std::string folder = MakeTestFolder(), online = folder + "/online", kept = folder + "/kept";
  MakeGuest(folder + "/guest", online);
  SqliteConnection data(online + "/service.sqlite");
  GameSparksCredentials credentials;
  // Points into the device's own list, or is null if nobody was replaced. The pointer is only good
  // until the list changes.
  const auto findReplaced = [](OnlineDevice& device) -> const ReplacedPlayer* {
    const auto& replaced = device.Account.ReplacedPlayers.Players;
    return replaced.empty() ? nullptr : &replaced[0];
  };
  {
    OnlineDevice device(kept, online);
    device.Start();
    device.Earn(70);
    ASSERT_TRUE(device.Settle());
    ASSERT_TRUE(device.Connect());
    // This change is made as the guest and isn't waited for, so it is still unsent when the login
    // is lost.
    device.Earn(5);
    MakeConsentServices();
    // Stands for an exported page of the guest. It must be gone after the change of player.
    Disk::Local()->Write(GDPRManager::GetPageFile(), {'?'});
    const std::string guest = *device.Account.PlayerData->gameSparksId;
    // With a new password and no social sessions, the device can't log in as the guest any more.
    // The new password is kept in credentials, so that the account can still be deleted from
    // elsewhere later.
    AccountRequests::ChangePassword(data, guest);
    data.Run("DELETE FROM SocialSessions");
    credentials = {guest, AccountRequests::GetPassword(data, guest), ""};
    device.BackEndService.ResetUser();
    EXPECT_TRUE(device.RunUntil([&] {
      device.Frame(1);
      return device.BackEndService.IsLoggedIn() && device.Coins() == 70;
    }));
    ASSERT_TRUE(findReplaced(device));
    EXPECT_FALSE(std::filesystem::exists(GDPRManager::GetPageFile()));
    for (const ClientLogEvent& report : device.Account.AccountData.ClientLogQueue.Queue) {
      // No queued report of the current player may carry the id of the replaced one, which would
      // link the two people.
      EXPECT_NE(report.Payload.quillbayId, findReplaced(device)->Local->QuillbayId);
    }
  }
  {
    OnlineDevice device(kept, online);
    device.Provide(device.File);
    device.Start();
    // Deletes the device's own player. The record of the replaced guest has to survive, since that
    // account still exists.
    GDPRManager::RevokeLocal();
  }
  Recorder::IsSilenced = false;
  {
    OnlineDevice device(kept, online);
    device.Start();
    ASSERT_TRUE(device.Settle());
    ASSERT_TRUE(findReplaced(device)) << "the account still exists, and another player was deleted here";
    ASSERT_NE(DeleteElsewhere(device, credentials, online), "");
    // Loses one answer to the question whether the account is deleted. The record must then stay,
    // because silence isn't a confirmation.
    device.Store.AddFault({OnlineFault::Kinds::AnswerLost, "IsAccountDeleted", "", 0, 1});
    device.Await([&](auto done) { device.Initializer.InitFlow(done); });
    ASSERT_TRUE(device.Settle());
    ASSERT_TRUE(findReplaced(device)) << "the answer was lost";
    // A save file that couldn't be read may still contain the deleted player's data, so it has to
    // go together with the record.
    const std::string damaged = KQDataStore::GetFilePath(kept) + ".unreadable";
    Disk::Local()->Write(damaged, {'?'});
    device.Await([&](auto done) { device.Initializer.InitFlow(done); });
    EXPECT_TRUE(device.RunUntil([&] { return !findReplaced(device); }));
    EXPECT_FALSE(std::filesystem::exists(damaged));
    // Stores the removal, so that the next start doesn't load the record again.
    device.File.WritePendingData();
  }
  OnlineDevice device(kept, online);
  device.Start();
  EXPECT_FALSE(findReplaced(device));
  EXPECT_EQ(device.Coins(), 0);
}

TEST(Consent, AGuestWhoDeletesTheirDataLeavesTheDevicesOwnPlayer) {
  const std::string folder = MakeTestFolder(), online = folder + "/online", kept = folder + "/kept";
  MakeGuest(folder + "/guest", online);
  std::string own;
  int coins = 0;
  {
    OnlineDevice device(kept, online);
    KochavaService attribution(std::make_shared<AttributionClient>(folder));
    device.Provide(device.File), device.Provide(attribution);
    device.Start();
    device.Earn(70);
    ASSERT_TRUE(device.Settle());
    // Noted before the connection, after which the account is the guest's.
    own = *device.Account.PlayerData->gameSparksId;
    coins = device.Coins();
    ASSERT_TRUE(device.Connect());
    device.Await(
        [&](auto done) { GDPRManager::RightToBeForgotten([done](const std::string&) { done(); }, nullptr); });
    // At this point the guest is the current player, so this removes the guest's data and the
    // set-aside player comes back at the next start.
    GDPRManager::RevokeLocal();
  }
  Recorder::IsSilenced = false;
  OnlineDevice device(kept, online);
  device.Start();
  EXPECT_TRUE(device.Settle());
  EXPECT_EQ(*device.Account.PlayerData->gameSparksId, own);
  EXPECT_EQ(device.Coins(), coins);
}

TEST(Consent, ARunningSaveDoesntRestoreDeletedFiles) {
  const std::string folder = MakeTestFolder(), file = KQDataStore::GetFilePath(folder);
  {
    OnlineDevice device(folder, folder + "/online");
    device.Provide(device.File);
    device.Start();
    device.Account.SaveNow();
    // Places a copy of the player's data under the name used for unreadable save files, to see
    // that it is deleted as well.
    std::filesystem::copy_file(file, file + ".unreadable");
    StartSlowSave(device, 300);
    // Changes the data while the slow write is running, so that there is a reason for another save
    // after it.
    device.File.Set("changed", "meanwhile");
    GDPRManager::RevokeLocal();
    // A sync that is still running would try to store its transaction like this.
    EXPECT_FALSE(device.File.WritePendingData());
    EXPECT_FALSE(std::filesystem::exists(file + ".unreadable"));
  }
  Recorder::IsSilenced = false;
  // The write that was running has ended by now, and neither it nor the end of the device may have
  // put the file back.
  EXPECT_FALSE(std::filesystem::exists(file));
}

/// Runs in its own process, which is killed before the files are deleted.
TEST(Consent, DISABLED_DeletesEverything) {
  // Disabled, because it needs the folder from this variable, which the next test sets before it
  // starts the process.
  const std::string folder = getenv("GAME_TEST_KEPT");
  OnlineDevice device(folder, folder + "/online");
  device.Provide(device.File);
  KochavaService attribution(std::make_shared<AttributionClient>(folder));
  device.Provide(attribution);
  MakeConsentServices();
  device.Start();
  ASSERT_TRUE(device.Connect());
  device.Earn(5);
  ASSERT_TRUE(device.Settle());
  device.Account.SaveNow();
  device.Await(
      [&](auto done) { GDPRManager::RightToBeForgotten([done](const std::string&) { done(); }, nullptr); });
  // A save of 60 seconds keeps the local deletion from finishing before the process is killed,
  // while the account in the service is already deleted.
  StartSlowSave(device, 60000);
  DeviceProcess::Answer("deleting");
  GDPRManager::RevokeLocal();
}

TEST(Consent, AnInterruptedDeletionIsRepeatedAfterTheNextStart) {
  const std::string folder = MakeTestFolder();
  setenv("GAME_TEST_KEPT", folder.c_str(), 1);
  bool isDeletedAgain = false;
  {
    DeviceProcess killed(
        {"device", "--gtest_filter=Consent.DISABLED_DeletesEverything", "--gtest_also_run_disabled_tests"});
  }
  // Proves that the process ended too early: with the file gone, the rest of the test would show
  // nothing.
  ASSERT_TRUE(std::filesystem::exists(KQDataStore::GetFilePath(folder)));
  {
    OnlineDevice device(folder, folder + "/online");
    device.Provide(device.File);
    // The service still knows of the deletion, so the restarted device is told about it and
    // repeats the local part.
    device.Authentication.OnPlayerDeleted = [&](const auto&) {
      GDPRManager::RevokeLocal();
      isDeletedAgain = true;
    };
    device.Start();
    EXPECT_TRUE(device.RunUntil([&] {
      device.Frame(1);
      return isDeletedAgain;
    }));
  }
  Recorder::IsSilenced = false;
  EXPECT_FALSE(std::filesystem::exists(KQDataStore::GetFilePath(folder)));
}
