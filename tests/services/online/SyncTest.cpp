#include <gtest/gtest.h>

#include "KilledProgram.h"
#include "services/online/OnlineDevice.h"

namespace {

/// Two devices of one player.
class SyncTest : public testing::Test {
 protected:
  SyncTest() {
    std::string name = std::filesystem::temp_directory_path() / "sync-test-XXXXXX";
    _folder = mkdtemp(name.data());
  }
  ~SyncTest() override { std::filesystem::remove_all(_folder); }

  std::unique_ptr<DeviceProcess> StartDevice(const std::string& name) {
    setenv("GAME_TEST_KEPT", (_folder + "/" + name).c_str(), 1);
    setenv("GAME_TEST_ONLINE", Online().c_str(), 1);
    return std::make_unique<DeviceProcess>(std::vector<std::string>{
        "device", "--gtest_filter=Device.DISABLED_DoesAsItIsTold", "--gtest_also_run_disabled_tests"});
  }
  std::string Online() const { return _folder + "/online"; }

 private:
  std::string _folder;
};

}  // namespace

TEST(Device, DISABLED_DoesAsItIsTold) {
  Obey(getenv("GAME_TEST_KEPT"), getenv("GAME_TEST_ONLINE"));
}

TEST_F(SyncTest, NeitherLosesNorDoublesCoinsWhenAnAnswerIsLost) {
  OnlineStore store(Online());
  auto first = StartDevice("first");
  EXPECT_EQ(first->Tell("earn 100"), "earned");
  EXPECT_EQ(first->Tell("settle"), "100 100");
  auto second = StartDevice("second");
  EXPECT_EQ(second->Tell("settle"), "100 100");

  for (const char* request : {"PatchPlayerEvent", "AccountDetailsRequest"}) {
    store.AddFault({OnlineFault::Kinds::AnswerLost, request, "", 0, 1});
  }
  store.WaitUntilIdle(std::chrono::seconds(10));
  EXPECT_EQ(first->Tell("earn 50"), "earned");
  EXPECT_EQ(second->Tell("earn -30"), "earned");
  first->Tell("settle");
  EXPECT_EQ(second->Tell("settle"), "120 120");
  first->Kill();
  first = StartDevice("first");
  EXPECT_EQ(first->Tell("settle"), "120 120");
}

TEST_F(SyncTest, KeepsAllSumsRightWhileTwoDevicesPlayAndAreKilled) {
  EXPECT_EQ(CountWrongSums([this](const char* device) { return StartDevice(device); }, Online(),
                           KilledProgram::Rounds(4)),
            0);
}
