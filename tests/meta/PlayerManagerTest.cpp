/*
 * Rules for lives, timed rewards, coins, boosters, diamond fragments and videos are checked on the
 * player that the fixture creates. Time passes only when a test changes `Now`, so waiting, expiry
 * and clocks that are set back can be simulated exactly. The modules work on the player in
 * `Account`, which some tests therefore prepare or inspect directly. Steps within a test build on
 * each other, so a changed amount or time shifts the expectations after it.
 */
#include <gtest/gtest.h>

#include "PlayerWithMap.h"
#include "meta/account/AccountData.h"
#include "meta/account/PlayerDeltaMerge.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/LivesModule.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/player/WalletModule.h"
#include "meta/rewards/VideoAdRewardsModule.h"

// In milliseconds, the unit of `Now`.
constexpr int64_t Minute = 60000;

TEST_F(PlayerWithMap, LivesComeBackOneEachHalfHour) {
  LivesModule& lives = Player().LivesModule;
  lives.LoseLives(4, "lose");
  // One of five lives is left, so four waits of 1800 seconds each are due.
  EXPECT_EQ(lives.SecondsLeftToFullHearts(), 4 * 1800);
  Now += 30 * Minute;
  // At exactly 30 minutes the wait is 0, but the life is added only once that moment has passed.
  // The next wait counts from the due moment, not from the call, hence the second that is already
  // missing from it below.
  EXPECT_EQ(lives.CalculateTimeRemaining(), 0);
  EXPECT_EQ(lives.GetLives(), 1);
  Now += 1000;
  EXPECT_EQ(lives.CalculateTimeRemaining(), 30 * Minute - 1000);
  EXPECT_EQ(lives.GetLives(), 2);
  // The game was closed during this time.
  Now += 500 * Minute;
  lives.CalculateTimeRemaining();
  EXPECT_EQ(lives.GetLives(), 5);
  lives.CalculateTimeRemaining();
  EXPECT_FALSE(lives.TimerIsRunning());
  // Five entries: one for the loss of four lives together and one for each life that came back.
  EXPECT_EQ(Account.Player->LivesHistory.size(), 5u);
  // After the clock is set back, the waiting time starts again.
  lives.LoseLife();
  Now -= 1000 * Minute;
  // If the old start were kept, the player would have to wait more than 1000 minutes.
  EXPECT_EQ(lives.CalculateTimeRemaining(), 30 * Minute);
}

TEST_F(PlayerWithMap, OnlyGivenLivesExceedTheMaximum) {
  LivesModule& lives = Player().LivesModule;
  EXPECT_FALSE(lives.AddSingleRestrictedLife("test"));
  lives.LoseLife();
  // Four and three would make seven; this kind of gift stops at five and still reports success.
  EXPECT_TRUE(lives.AddLives(3, true, "test"));
  EXPECT_EQ(lives.GetLives(), 5);
  EXPECT_TRUE(lives.AddUnrestrictedLives(3, "test"));
  EXPECT_EQ(lives.GetLives(), 8);
  EXPECT_FALSE(lives.AddUnrestrictedLives(-1, "test"));
}

TEST_F(PlayerWithMap, TimedRewardsRunOnFromTheirEndOrFromNow) {
  TimedRewardInventoryModule& rewards = Player().TimedRewardInventoryModule;
  const std::string lives = "time-limited!lives_unrestricted!30";
  EXPECT_TRUE(rewards.AddNewlyActiveTimeReward(lives));
  // The second half hour is appended to the end of the first, which gives one hour.
  EXPECT_TRUE(rewards.AddNewlyActiveTimeReward(lives));
  EXPECT_EQ(rewards.TimeLeftInfiniteLives(), "1h");
  Player().LivesModule.LoseLife();
  // While unlimited lives are active, a loss costs nothing.
  EXPECT_EQ(Player().LivesModule.GetLives(), 5);
  Now += 90 * Minute;
  EXPECT_FALSE(rewards.IsUnlimitedLivesActive());
  // The hour ended 30 minutes ago. Appending to that old end would leave no time at all, so the
  // reward starts from now.
  EXPECT_TRUE(rewards.AddNewlyActiveTimeReward(lives));
  EXPECT_EQ(rewards.TimeLeftInfiniteLives(), "30:00");

  rewards.Debug_StartInfiniteUseReward("booster_tile-pop", 10);
  EXPECT_EQ(rewards.GetActiveUnlimitedBoosters().size(), 1u);
  Now += 10 * Minute;
  // A reward is over at its end time itself, not a moment later.
  EXPECT_TRUE(rewards.GetActiveUnlimitedBoosters().empty());
  EXPECT_FALSE(rewards.AddNewlyActiveTimeReward("time-limited!lives_unrestricted!soon"));
}

TEST_F(PlayerWithMap, SpendsOnlyWhatIsThere) {
  WalletModule& wallet = Player().WalletModule;
  EXPECT_FALSE(wallet.Pay(51));
  // A negative price would otherwise add coins.
  EXPECT_FALSE(wallet.Pay(-10));
  EXPECT_TRUE(wallet.Pay(50));
  EXPECT_EQ(wallet.GetCoins(), 0);

  BoosterInventoryModule& boosters = Player().BoosterInventoryModule;
  EXPECT_FALSE(boosters.SelectBooster("booster_plus-moves"));
  boosters.GiftBooster("booster_plus-moves", "test", 1);
  EXPECT_TRUE(boosters.SelectBooster("booster_plus-moves"));
  // One owned booster can be selected once; selecting it again would promise two.
  EXPECT_FALSE(boosters.SelectBooster("booster_plus-moves"));
  EXPECT_TRUE(boosters.ConsumeBooster("booster_plus-moves"));
  EXPECT_FALSE(boosters.ConsumeBooster("booster_plus-moves"));

  // The boosters were selected for a level that never started, because the game was killed or the level was
  // damaged.
  boosters.GiftBooster("booster_plus-moves", "test", 1);
  EXPECT_TRUE(boosters.TakeAlong("booster_plus-moves"));
  EXPECT_EQ(boosters.GetBoosterInventoryAmount("booster_plus-moves"), 0);
  // `TakeAlong` has already emptied the inventory. Initialising gives the booster back, and the
  // second run shows that this happens just once.
  for (int i = 0; i < 2; ++i) Player().AsyncInitialize(nullptr);
  EXPECT_EQ(boosters.GetBoosterInventoryAmount("booster_plus-moves"), 1);

  DiamondFragmentInventoryModule& fragments = Player().DiamondFragmentsModule;
  fragments.Gift(3, "test");
  EXPECT_TRUE(fragments.DeductDiamondBoxAmount());
  // The first box takes two of the three fragments; the next one costs six.
  EXPECT_EQ(fragments.GetFragments(), 1);
  EXPECT_EQ(fragments.DiamondBoxRequiredFragments(), 6);
}

/// After a deletion, the device starts with a new player and then finds its own account.
TEST_F(PlayerWithMap, ANewPlayerBringsNoCoinsIntoAnExistingAccount) {
  const auto local = Player().NewPlayer("offline"), remote = Player().NewPlayer("device");
  for (const auto& player : {local, remote}) AccountData().UpdateShare(*player);
  // The copy as cached state means that nothing was changed locally, so the starting coins of
  // `local` must not be added to those of `remote`.
  EXPECT_EQ(PlayerDeltaMerge(*local, *local->Copy(), *remote).Merge()->CoinBalance, remote->CoinBalance);
}

TEST_F(PlayerWithMap, AGameThatIsQuitInALevelCostsALife) {
  struct Case {
    int Lives;
    int64_t MinutesSinceThen;
    int LivesAfterwards;
  };
  // From five lives, one is lost after 10 minutes, but after 30 minutes it has already come back.
  // Three lives become two without credit for the 100 minutes, and zero doesn't turn negative.
  for (const Case& one : {Case{3, 100, 2}, {5, 10, 4}, {5, 30, 5}, {0, 10, 0}}) {
    SCOPED_TRACE(one.Lives);
    Account.Player->Lives = one.Lives;
    Player().SavePlayerInSession(true);
    Services::Need<ClientSessionData>().PreviousSessionClientTime = Now - one.MinutesSinceThen * Minute;
    Player().CheckForPreviouslyInSessionLifeDeduction();
    // The second call must find nothing left to deduct.
    Player().CheckForPreviouslyInSessionLifeDeduction();
    EXPECT_EQ(Player().LivesModule.GetLives(), one.LivesAfterwards);
  }
}

TEST_F(PlayerWithMap, AVideoIsAvailableAgainAfterAnHour) {
  VideoAdRewardsModule videos(Player());
  Account.Player->VideoAdsData.QuantityOfVideoAdsAllowed = 1;
  for (const int clockChange : {0, -1000}) {
    ASSERT_TRUE(videos.AreVideoAdsAllowed(true)) << clockChange;
    videos.MarkVideoAsWatched();
    Now += clockChange * Minute;
    EXPECT_FALSE(videos.AreVideoAdsAllowed(true)) << clockChange;
    Now += 60 * Minute;
    // With the clock set back, the time of watching still lies 940 minutes ahead here, and yet the
    // video must be available.
    EXPECT_TRUE(videos.AreVideoAdsAllowed(true)) << "an hour after a clock change of " << clockChange;
  }
}
