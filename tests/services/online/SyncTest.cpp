/*
 * Runs a server and several game devices as processes of their own and checks that earned coins
 * reach the other devices once, whatever breaks in between. StartDevice hands a folder and a
 * server address to a child process, which runs the disabled test of the Device suite: it reads
 * commands, answers them, and synchronises after every pass of its loop. The answer to "settle"
 * holds the coin balance and the total of the earning notes, so a lost or doubled change shows in
 * the numbers. Killing a device and starting it again shows what its folder has kept. The last
 * test uses a device inside the test process instead.
 */
#include <gtest/gtest.h>

#include "DeviceProcess.h"
#include "LogLines.h"
#include "TestFolder.h"
#include "TestServer.h"
#include "framework/profiles/ProfileParser.h"
#include "meta/player/GoodsCount.h"
#include "service/requests/AccountRequests.h"
#include "service/requests/SocialRequests.h"
#include "services/online/OnlineDevice.h"

namespace {

/// Runs devices of one player as separate processes, and a server.
class SyncTest : public testing::Test {
 protected:
  // The child processes add the converters themselves; this call is for the test that runs a
  // device in this process.
  SyncTest() { ProfileParser::AddConverters(PlayerData::MakeConverters()); }

  std::unique_ptr<DeviceProcess> StartDevice(const std::string& name) { return StartDevice(name, _online); }
  // Both variables must be set before the process is made, because the device test reads them with
  // getenv. Start is called for every device, also while the server is running, and it brings back
  // a killed server, which the tests rely on after _online.Kill().
  std::unique_ptr<DeviceProcess> StartDevice(const std::string& name, TestServer& online) {
    setenv("GAME_TEST_KEPT", (_folder + "/" + name).c_str(), 1);
    setenv("GAME_TEST_ONLINE", online.Start().c_str(), 1);
    // The DISABLED_ prefix keeps the command loop out of a normal test run, so the second flag is
    // needed to run it here.
    return std::make_unique<DeviceProcess>(std::vector<std::string>{
        "device", "--gtest_filter=Device.DISABLED_RunsCommands", "--gtest_also_run_disabled_tests"});
  }

 protected:
  /// Logs out two devices of Ann, which then connect her again.
  void LogOutWithUnsentChanges(const std::function<void(OnlineDatabase&)>& logOut) {
    // Both devices share 100 coins before each earns 5 more that the server refuses, and dies with
    // them unsent. After the log out both amounts must still arrive: 100 + 5 + 5 = 110.
    auto first = StartDevice("first"), second = StartDevice("second");
    first->Tell("earn 100");
    first->Tell("settle");
    second->Tell("settle");
    for (const auto* device : {&first, &second}) {
      (*device)->Tell("refuse PatchPlayerEvent");
      (*device)->Tell("earn 5");
      (*device)->Kill();
    }
    {
      // The block ends the life of this connection before the devices start again. The transaction
      // makes the whole log out visible to the server at once.
      SqliteConnection data(_online.Folder + "/service.sqlite");
      data.Begin();
      logOut(data);
      data.Commit();
    }
    // The devices return in the opposite order. The second one settles twice, since the coins that
    // the first delivers come after its own first settle.
    second = StartDevice("second"), first = StartDevice("first");
    for (const auto* device : {&second, &first, &second}) (*device)->Tell("settle");
    EXPECT_EQ(first->Tell("settle"), "110 110");
    EXPECT_EQ(second->Tell("settle"), "110 110");
  }

  // Must stay above _online, whose initializer reads it.
  const std::string _folder = MakeTestFolder();
  TestServer _online{_folder + "/online", GAME_SERVER};
};

/// Returns the player's coins and the sum of those earned. The other goods must have the same amounts.
std::string DescribeGoods(const PlayerData& player) {
  int earned = 0;
  // A note ends in a space and the amount, and stoi skips the space and keeps a minus sign, so "
  // -30" counts as -30. A note without a space would make substr throw.
  for (const auto& [note, isDone] : player.TutorialProgress)
    earned += std::stoi(note.substr(note.rfind(' ')));
  // One differing amount is enough to return another text, which then fails the comparison in the
  // test and names the goods that missed or repeated a change.
  for (const auto& [goods, count] : GoodsCount::Of(player)) {
    if (count != player.CoinBalance)
      return fmt::format("{} {}, but {} coins", count, goods, player.CoinBalance);
  }
  return fmt::format("{} {}", player.CoinBalance, earned);
}

}  // namespace

/// Runs in the process of each device. "earn N" earns coins. "lose REQUEST" loses the next answer to this
/// request, and "refuse REQUEST" refuses all of them. "settle" synchronises, and returns the player's coins
/// and the sum of those earned, or an error.
TEST(Device, DISABLED_RunsCommands) {
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  OnlineDevice device(getenv("GAME_TEST_KEPT"), getenv("GAME_TEST_ONLINE"));
  device.Start();
  DeviceProcess::Answer(device.Connect() ? "ready" : "not connected");
  // The loop has no exit of its own; the tests end the process with Kill. The frame and the sync
  // at its end also run when no command has matched, so changes travel without a "settle".
  while (true) {
    // Without a space, find returns npos: the command is then the whole line, and npos + 1 wraps
    // to 0, so the value is the whole line as well. That is harmless for "settle", which ignores
    // its value.
    const std::string line = DeviceProcess::ReadWord(0), command = line.substr(0, line.find(' ')),
                      value = line.substr(line.find(' ') + 1);
    if (command == "earn") {
      device.Earn(std::stoi(value));
      DeviceProcess::Answer("earned");
    } else if (command == "lose") {
      device.Store.AddFault({OnlineFault::Kinds::AnswerLost, value, "", 0, 1});
      DeviceProcess::Answer("lost");
    } else if (command == "refuse") {
      device.Store.AddFault({OnlineFault::Kinds::Refused, value, "busy"});
      DeviceProcess::Answer("refused");
    } else if (command == "settle") {
      DeviceProcess::Answer(device.Settle() ? DescribeGoods(*device.Account.PlayerData) : "not settled");
    }
    device.Frame();
    device.Sync.Sync();
    // A rest of one millisecond keeps the loop from occupying a processor core.
    usleep(1000);
  }
}

TEST_F(SyncTest, NeitherLosesNorDoublesCoinsWhenAnAnswerIsLost) {
  auto first = StartDevice("first");
  EXPECT_EQ(first->Tell("earn 100"), "earned");
  EXPECT_EQ(first->Tell("settle"), "100 100");
  auto second = StartDevice("second");
  EXPECT_EQ(second->Tell("settle"), "100 100");

  // After a lost answer the device can't know whether the server has applied its change. It has to
  // send it again without having it counted twice.
  for (const char* request : {"PatchPlayerEvent", "AccountDetailsRequest"}) {
    first->Tell(std::string("lose ") + request);
    second->Tell(std::string("lose ") + request);
  }
  EXPECT_EQ(first->Tell("earn 50"), "earned");
  // Spending goes the same way as earning, with a negative amount: 100 + 50 - 30 = 120.
  EXPECT_EQ(second->Tell("earn -30"), "earned");
  // This answer is not compared, since the change of the second device may not have arrived yet.
  first->Tell("settle");
  EXPECT_EQ(second->RepeatUntil("120 120", "settle"), "120 120");
  first->Kill();
  // The new process has just its folder and the server to go by, and must reach the same sums.
  first = StartDevice("first");
  EXPECT_EQ(first->RepeatUntil("120 120", "settle"), "120 120");
}

TEST_F(SyncTest, PlayGoesOnWhileTheServerIsAway) {
  auto first = StartDevice("first");
  first->Tell("earn 100");
  EXPECT_EQ(first->Tell("settle"), "100 100");
  _online.Kill();
  EXPECT_EQ(first->Tell("earn 20"), "earned");
  // The device process was not restarted, so the server has to be reachable again at the address
  // which the device read at its start.
  _online.Start();
  EXPECT_EQ(first->Tell("settle"), "120 120");
}

/// Another online service was used temporarily.
TEST_F(SyncTest, RewardsWonWithAnotherOnlineFolderAreKept) {
  // Each device gets a foreign server of its own, so the two never meet there. The servers are
  // declared before the devices and therefore outlive them.
  TestServer elsewhere[] = {TestServer(_folder + "/elsewhere-of-first", GAME_SERVER),
                            TestServer(_folder + "/elsewhere-of-second", GAME_SERVER)};
  std::unique_ptr<DeviceProcess> devices[] = {StartDevice("first"), StartDevice("second")};
  devices[0]->Tell("earn 100");
  devices[0]->Tell("settle");
  devices[1]->Tell("settle");
  int sum = 100;
  // The account was created on the first device and adopted by the second. Each device leaves the folder
  // twice.
  for (const int away : {0, 1, 1, 0}) {
    const char* name = away == 0 ? "first" : "second";
    // It is unknown whether the last change before the switch has arrived.
    devices[away]->Tell("lose PatchPlayerEvent");
    devices[away]->Tell("earn 7");
    // A tenth of a second leaves time for some passes of the device's loop, so the change may have
    // been sent before the kill, though its answer was lost.
    usleep(100000);
    devices[away]->Kill();
    devices[away] = StartDevice(name, elsewhere[away]);
    devices[away]->Tell("earn 50");
    devices[away]->Tell("settle");
    // Earned after the settle, so this coin may still be unsent when the device leaves the foreign
    // server. It has to come home with the 50.
    devices[away]->Tell("earn 1");
    devices[1 - away]->Tell("earn 20");
    devices[1 - away]->Tell("settle");
    devices[away]->Kill();
    devices[away] = StartDevice(name);
    // One round adds 7 before the switch, 50 and 1 elsewhere, and 20 on the other device, which
    // makes 78. The expected sums are thus 178, 256, 334 and 412.
    sum += 78;
    const std::string sums = fmt::format("{} {}", sum, sum);
    EXPECT_EQ(devices[away]->Tell("settle"), sums) << "the " << name << " device came back";
    EXPECT_EQ(devices[1 - away]->Tell("settle"), sums);
  }
}

TEST_F(SyncTest, AnOlderBackupOfTheOnlineFolderTakesNothingAlong) {
  auto first = StartDevice("first"), second = StartDevice("second");
  first->Tell("earn 100");
  first->Tell("settle");
  second->Tell("settle");
  first->Kill(), second->Kill();
  // The server is stopped before its folder is copied, so that the copy doesn't catch a database
  // in the middle of a write. StartDevice starts it again.
  _online.Kill();
  std::filesystem::copy(_online.Folder, _folder + "/backup", std::filesystem::copy_options::recursive);
  first = StartDevice("first"), second = StartDevice("second");
  first->Tell("earn 500");
  first->Tell("settle");
  second->Tell("earn 30");
  second->Tell("settle");
  // Not settled on purpose: these 7 coins may be known to the second device alone when the folder
  // goes back to the backup.
  second->Tell("earn 7");
  first->Kill(), second->Kill();
  _online.Kill();
  std::filesystem::remove_all(_online.Folder);
  std::filesystem::rename(_folder + "/backup", _online.Folder);
  first = StartDevice("first"), second = StartDevice("second");
  second->Tell("earn 1");
  // The backup knows of 100 coins. The devices must bring back the rest, 500 from the first and 30
  // + 7 + 1 from the second, which makes 638. The first settles again to fetch what the second
  // brought.
  for (const auto* device : {&first, &second, &first}) (*device)->Tell("settle");
  EXPECT_EQ(first->Tell("settle"), "638 638");
  EXPECT_EQ(second->Tell("settle"), "638 638");
}

/// Simulates the replacement of a damaged online database by an empty one.
TEST_F(SyncTest, AnOnlineFolderThatIsBegunAnewGetsWhatEachDeviceWon) {
  auto first = StartDevice("first"), second = StartDevice("second");
  first->Tell("earn 100");
  first->Tell("settle");
  second->Tell("settle");
  second->Tell("earn 30");
  second->Tell("settle");
  first->Tell("earn 5");
  second->Tell("earn 7");
  first->Kill(), second->Kill();
  _online.Kill();
  std::filesystem::remove_all(_online.Folder);
  // The first device meets the empty database alone and fills it before the second one joins.
  // Together they must restore 100 + 30 + 5 + 7 = 142.
  first = StartDevice("first");
  first->Tell("settle");
  second = StartDevice("second");
  for (const auto* device : {&second, &first}) (*device)->Tell("settle");
  EXPECT_EQ(first->Tell("settle"), "142 142");
  EXPECT_EQ(second->Tell("settle"), "142 142");
}

TEST_F(SyncTest, UnsentChangesSurviveAResetPassword) {
  LogOutWithUnsentChanges([](OnlineDatabase& data) {
    // The stored password is read before the reset and written back after it, so that the one the
    // devices enter still matches. The update has no WHERE clause and sets it in every row of the
    // table.
    const std::string known = data.Run("SELECT Password FROM SocialPeople")[0].Text("Password");
    SocialRequests::ResetPassword(data, "Ann");
    // The devices enter the same password again.
    data.Run("UPDATE SocialPeople SET Password = ?", known);
  });
}

TEST_F(SyncTest, UnsentChangesSurviveALogOut) {
  LogOutWithUnsentChanges([](OnlineDatabase& data) { SocialRequests::LogOutDevices(data, "Ann"); });
}

TEST_F(SyncTest, UnsentChangesCountOnceInACopiedFolder) {
  auto first = StartDevice("first");
  first->Tell("earn 100");
  first->Tell("settle");
  // The refusal keeps the next coins in the folder as unsent changes, so that the copies below
  // contain them.
  first->Tell("refuse PatchPlayerEvent");
  first->Tell("earn 200");
  // The paused process can't write while its folder is copied.
  first->Pause();
  std::filesystem::copy(_folder + "/first", _folder + "/running", std::filesystem::copy_options::recursive);
  first->Resume();
  first->Tell("earn 1");
  first->Kill();
  std::filesystem::copy(_folder + "/first", _folder + "/copy", std::filesystem::copy_options::recursive);
  // The fault lived in the killed process, so the new one can send: 100 + 200 + 1 + 10 = 311.
  first = StartDevice("first");
  first->Tell("earn 10");
  EXPECT_EQ(first->Tell("settle"), "311 311");
  // Both copies still hold the 200 coins as unsent, and "copy" also the 1, though the first device
  // has delivered them by now. Only what is earned from here on may be added: 311 + 5 = 316, then
  // 316 + 3 = 319.
  const auto copy = StartDevice("copy"), running = StartDevice("running");
  copy->Tell("earn 5");
  EXPECT_EQ(copy->Tell("settle"), "316 316");
  running->Tell("earn 3");
  EXPECT_EQ(running->Tell("settle"), "319 319");
}

TEST_F(SyncTest, ReportsARefusedDocumentAtTheLogOut) {
  OnlineDevice device(_folder + "/device", _online.Start());
  device.Start();
  ASSERT_TRUE(device.Connect());
  ASSERT_TRUE(device.Settle());
  std::string shown;
  device.Authentication.ShowNoInternetPopup = [&] { shown = "no internet"; };
  device.Authentication.ShowRefusedPopup = [&] { shown = "refused"; };
  const auto log = std::make_shared<LogLines>();
  LogControl::AddTarget(log);
  std::string& text = device.Account.PlayerData->History.OriginalVersion;
  // This one text already uses up the permitted length, so the document around it exceeds the
  // limit.
  text.assign(AccountRequests::MaxDocumentLength, 'x');
  device.Sync.Sync();
  ASSERT_TRUE(device.RunUntil([&] { return !device.Sync.IsSyncing(); }));
  device.Disconnect();
  EXPECT_EQ(shown, "refused");
  EXPECT_EQ(device.Account.PlayerData->History.OriginalVersion.size(), AccountRequests::MaxDocumentLength);
  // The refusal must be logged once in all, although a log out follows the sync.
  EXPECT_EQ(std::ranges::count_if(log->Lines,
                                  [](const std::string& line) { return line.find("too long") != line.npos; }),
            1);
  LogControl::RemoveTarget(log);

  // With the text gone the document fits again and the device can settle, so the next log out
  // fails for the missing server and not for the length.
  device.Account.PlayerData->History.OriginalVersion.clear();
  ASSERT_TRUE(device.Settle());
  _online.Kill();
  device.Disconnect();
  EXPECT_EQ(shown, "no internet");
}
