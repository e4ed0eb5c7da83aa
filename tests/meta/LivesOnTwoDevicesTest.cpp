/*
 * Simulates a player with two devices that share one document on a server, and checks that lives
 * are lost and grow back as they would on a single device. Each Device holds its own player, the
 * last state known from the server, and the module that counts lives. Sync merges these with the
 * server's document, and afterwards both sides agree. The clock is replaced by a variable, so that
 * hours pass without waiting.
 */
#include <gtest/gtest.h>

#include "framework/core/Random.h"
#include "framework/values/TimeUtils.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerDataMerge.h"
#include "meta/player/PlaythroughData.h"
#include "meta/player/TimedRewardInventoryModule.h"

namespace {

class LivesOnTwoDevices : public testing::Test {
 protected:
  // Its modules refer to the device itself, so a device must stay where it was created. The loops
  // below use references for that reason.
  struct Device : IPlayerAccount {
    std::shared_ptr<PlayerData> Player = std::make_shared<PlayerData>();
    std::shared_ptr<PlayerData> Cached;
    PlaythroughData Plays;
    TimedRewardInventoryModule Rewards{*this};
    LivesModule Lives{*this, Rewards};

    Device() {
      Player->Lives = LivesModule::GenerationMax;
      Cached = Player->Copy();
    }
    const std::shared_ptr<PlayerData>& GetPlayerData() const override { return Player; }
    void SetPlayerData(std::shared_ptr<PlayerData> player) override { Player = std::move(player); }
    bool IsTempPlayer() const override { return false; }
    void NewPlayer() override {}
    PlaythroughData& GetPlaythroughData() override { return Plays; }

    /// Synchronises once and updates the server's document.
    void Sync(std::shared_ptr<PlayerData>& server) {
      // This copy is what the server merges, with the cached state as the common base. It then
      // serves as the base for merging the answer, so changes made after sending would count as
      // local ones.
      const auto sent = Player->Copy();
      server = PlayerDataMerge(sent.get(), Cached.get(), server.get()).Merge();
      Player = PlayerDataMerge(Player.get(), sent.get(), server.get()).Merge();
      Cached = server->Copy();
      Lives.CalculateTimeRemaining();
    }
  };

  LivesOnTwoDevices() {
    // The source is a plain function pointer, so the lambda can't capture anything. That is why
    // Now is static.
    TimeUtils::Source = +[] { return Now; };
  }
  ~LivesOnTwoDevices() override { TimeUtils::Source = Clock; }

  static inline int64_t Now = 0;
  // Initialised before the constructor's body replaces the source, so it holds the real clock for
  // the destructor to restore.
  int64_t (*Clock)() = TimeUtils::Source;
};

}  // namespace

// Both devices lose lives, partly offline, while lives grow back continuously.
TEST_F(LivesOnTwoDevices, EndAsOneDeviceWould) {
  for (int seed = 0; seed < 25; ++seed) {
    Random random(seed);
    Now = 1700000000000;
    // The single device suffers each loss and serves as the reference. The other two share the
    // same losses at random.
    Device alone, devices[2];
    auto server = alone.Player->Copy();
    for (int loss = 0; loss < 12; ++loss) {
      Now += random.NextInt(5, 75) * TimeUtils::MILLISECONDS_IN_A_MIN + random.NextInt(0, 999);
      alone.Lives.CalculateTimeRemaining();
      // Brings the devices to the same moment before a life is taken, so that regrown lives are
      // counted first.
      for (Device& device : devices) device.Lives.CalculateTimeRemaining();
      // Keeps at least one life. With none left, the other device could lose a life that no longer exists.
      if (alone.Lives.GetLives() < 2) continue;
      alone.Lives.LoseLife();
      devices[random.NextInt(0, 2)].Lives.LoseLife();
      // About half of the losses are followed by a sync of a random device, so changes pile up
      // offline in between.
      if (random.NextInt(0, 2) == 0) devices[random.NextInt(0, 2)].Sync(server);
    }
    Now += TimeUtils::MILLISECONDS_IN_A_MIN;
    alone.Lives.CalculateTimeRemaining();
    // Device 0 sends its changes, device 1 sends its own and receives both, and device 0 needs a
    // second turn to learn of those from device 1.
    for (const int device : {0, 1, 0}) devices[device].Sync(server);
    for (Device& device : devices) {
      EXPECT_EQ(device.Lives.GetLives(), alone.Lives.GetLives()) << "history " << seed;
      // The remaining times may differ by up to a second.
      EXPECT_NEAR(static_cast<double>(device.Lives.CalculateTimeRemaining()),
                  static_cast<double>(alone.Lives.CalculateTimeRemaining()), 1000)
          << "history " << seed;
    }
  }
}

TEST_F(LivesOnTwoDevices, GrowBackAfterTheClockWasSetBack) {
  Now = 1700000000000;
  Device device;
  auto server = device.Player->Copy();
  device.Lives.LoseLife();
  device.Sync(server);
  // The regrowth now starts a day in the future, and the server's document says the same.
  Now -= TimeUtils::MILLISECONDS_IN_A_DAY;
  device.Lives.CalculateTimeRemaining();
  // Two hours must suffice for the one lost life. If the future start were kept, or came back with
  // a sync, it would take more than a day.
  for (int minute = 0; minute < 120 && !device.Lives.HasMaxLives(); ++minute) {
    Now += TimeUtils::MILLISECONDS_IN_A_MIN;
    device.Sync(server);
  }
  EXPECT_TRUE(device.Lives.HasMaxLives());
}
