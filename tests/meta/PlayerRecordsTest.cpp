/*
 * Single records of a player are merged here without an account or a server. Each merge takes the
 * local state, the cached state that both sides started from, and the remote state; comparing with
 * the cached one tells a new entry from one that the other side has removed. Amounts add up the
 * changes of both sides, while times and events follow rules of their own. The last test fills a
 * social profile from a network's answer before merging it.
 */
#include <gtest/gtest.h>

#include "framework/core/Json.h"
#include "framework/values/TimeUtils.h"
#include "meta/player/PlayerData.h"

TEST(TimedRewards, StartedAndEndedOnEitherSideAreMerged) {
  const int64_t now = TimeUtils::GetTimeNowInMilliseconds();
  // Builds one side from ids and the minutes left; a negative number means that the reward has run
  // out.
  const auto side = [now](std::vector<std::pair<const char*, int>> minutes) {
    TimedRewardInventory inventory;
    for (const auto& [id, left] : minutes) {
      inventory.ActiveTimedRewards.Set(id, TimedReward(id, now + left * TimeUtils::MILLISECONDS_IN_A_MIN));
    }
    return inventory;
  };
  auto merged = side({});
  // For "all", the latest end wins: 5, not 5 + 4 - 3 = 6. An entry that is cached but missing on
  // one side was ended there and goes; one without a cached entry was started and stays. "over" is
  // dropped because its time has passed.
  merged.Merge(side({{"all", 5}, {"ended there", 5}, {"started here", 5}, {"over", -1}}),
               side({{"all", 3}, {"ended there", 5}, {"ended here", 5}}),
               side({{"all", 4}, {"ended here", 5}, {"started there", 5}, {"over", -1}}));
  const auto expected = side({{"started there", 5}, {"started here", 5}, {"all", 5}});
  EXPECT_TRUE(merged.IsEqual(&expected));
}

TEST(DiamondFragments, AreMerged) {
  DiamondFragmentInventory local, cache, remote;
  local.Amount = 5, cache.Amount = 3, remote.Amount = 4;
  local.LifeTimeTotalFragments = 20, cache.LifeTimeTotalFragments = 18, remote.LifeTimeTotalFragments = 19;
  remote.HasOpenedADiamondBoxAtLeastOnce = true;
  // The target is also the first source, so its values must be read before they are overwritten: 5
  // + 4 - 3 = 6 and 20 + 19 - 18 = 21.
  local.Merge(local, cache, remote);
  EXPECT_EQ(WriteJson(local),
            R"({"Amount":6,"HasOpenedADiamondBoxAtLeastOnce":true,"LifeTimeTotalFragments":21})");
}

TEST(LiveOpsTracking, DropsEventsThatEndedHereAndLeavesTheOthersToEndHere) {
  const auto event = [](const char* run, int64_t end) {
    auto event = std::make_shared<LiveOpsEventData>();
    event->UniqueId = run;
    event->OverrideEndTime = end;
    return event;
  };
  LiveOpsTrackingData local, cache, remote;
  // For "both", only the local end differs from the cached one, so 9 wins over 5. Events are
  // barred by their key, runs by their unique id.
  local.ActiveEvents = {{"both", event("1", 9)}, {"run over", event("2", 0)}, {"mine", event("3", 0)}};
  remote.ActiveEvents = {{"both", event("1", 5)}, {"run over", event("2", 0)}, {"barred", event("4", 0)}};
  cache.ActiveEvents = {{"both", event("1", 5)}};
  remote.InvalidatedUniqueIds = {"2"};
  local.InvalidatedEventIds = {"barred"};
  LiveOpsTrackingData merged = remote;
  merged.Merge(local, cache, remote);
  ASSERT_EQ(merged.ActiveEvents.size(), 3u);
  EXPECT_EQ(merged.ActiveEvents.At("both")->OverrideEndTime, 9);
  EXPECT_TRUE(merged.ActiveEvents.Contains("mine"));
  EXPECT_TRUE(merged.ActiveEvents.Contains("run over")) << "what was earned here isn't given yet";
  // The other device receives the record, but has already ended the event.
  LiveOpsTrackingData there = merged;
  // Without a local entry there is nothing left to earn, so the invalidated run "2" is removed.
  there.Merge({}, {}, merged);
  EXPECT_FALSE(there.ActiveEvents.Contains("run over"));
}

TEST(SocialProfile, TakesTheAnswerOfTheNetwork) {
  FacebookExtendedData profile;
  std::optional<std::string> shortName;
  EXPECT_TRUE(profile.DoesNeedToSyncData());
  // The number 12 is stored as text, and the short name is also handed out through the second
  // argument.
  profile.SyncData({{"id", 12}, {"short_name", "Ann"}, {"birthday", "01/02/1990"}}, shortName);
  EXPECT_FALSE(profile.DoesNeedToSyncData());
  EXPECT_EQ(shortName, "Ann");
  EXPECT_EQ(profile.Data.Keys(), (std::vector<std::string>{"url", "id", "short_name", "birthday"}));
  EXPECT_EQ(profile.GetField("id"), "12");

  FacebookExtendedData merged;
  merged.Merge(profile, {}, {});
  // `url` and `short_name` are not carried over by the merge.
  EXPECT_EQ(WriteJson(merged.Data), R"({"id":"12","birthday":"01/02/1990"})");
}
