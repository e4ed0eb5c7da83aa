/*
 * Fixes the results of small value helpers: merged lists, a queue, number and text formatting,
 * seeded random draws, clocks and weights. Inputs and expected results are written out, so a
 * change of rounding, order or draw shows at once. The time tests replace a static time source and
 * move a static offset; both must be set back at the end, as later tests read the same state.
 */
#include <gtest/gtest.h>

#include <map>

#include "framework/profiles/Helper.h"
#include "framework/values/Clock.h"
#include "framework/values/DictionaryOfLists.h"
#include "framework/values/GlobalRandomManager.h"
#include "framework/values/IgnoredErrorConfiguration.h"
#include "framework/values/ListUtils.h"
#include "framework/values/NormalNumberFormatter.h"
#include "framework/values/NormalWeightCalculationResults.h"
#include "framework/values/PriorityQueue.h"
#include "framework/values/TimeLock.h"

using Texts = std::vector<std::string>;

TEST(ListUtils, MergesHistories) {
  struct Case {
    Texts Local, Cache, Remote;
    int Limit;
    Texts Expected;
  };
  // The result is the remote list followed by the local entries that the cache lacks: c and d in
  // the first case. An entry that is cached but gone from the remote list stays removed, as in the
  // fourth. A duplicate keeps its last place, so b, a and then b give a, b. The limit drops
  // entries from the front: 7 entries with a limit of 5 lose a and b.
  const Case cases[] = {
      {{"a", "b", "c", "d"},
       {"a", "b", "x", "y"},
       {"a", "b", "x", "y", "z"},
       10,
       {"a", "b", "x", "y", "z", "c", "d"}},
      {{"a", "b", "c", "d"}, {"a", "b", "x", "y"}, {"a", "b", "x", "y", "z"}, 5, {"x", "y", "z", "c", "d"}},
      {{}, {}, {"a", "b", "c"}, 2, {"b", "c"}},
      {{"a"}, {"a", "b"}, {}, 5, {}},
      {{"a", "b"}, {"a"}, {"b", "a"}, 5, {"a", "b"}},
  };
  for (const Case& one : cases) {
    // The old content must be replaced, not extended.
    Texts merged = {"old"};
    ListUtils::MergeUniqueLists(merged, one.Local, one.Cache, one.Remote, one.Limit);
    EXPECT_EQ(merged, one.Expected);
  }
  Texts local = {"a", "b"};
  ListUtils::MergeUniqueLists(local, local, {"a"}, {"a", "c"}, 5);
  EXPECT_EQ(local, (Texts{"a", "c", "b"})) << "the result may be one of the lists";
}

TEST(PriorityQueue, SmallestThenEarliestLeavesFirst) {
  PriorityQueue<std::string> queue;
  queue.Enqueue("p", 2);
  queue.Enqueue("q", 1);
  queue.Enqueue("r", 1);
  std::string order;
  while (queue.Count() > 0) order += queue.Dequeue();
  EXPECT_EQ(order, "qrp");
}

TEST(NumberFormatter, GroupsDigitsAndRoundsHalvesAway) {
  EXPECT_EQ(SpaceNumberFormatter::DisplayInt(1234567, "n0"), "1 234 567");
  // The sign doesn't count as a digit, so three digits get no separator.
  EXPECT_EQ(NormalNumberFormatter::DisplayInt(-100, "n0"), "-100");
  EXPECT_EQ(NormalNumberFormatter::DisplayInt(-1000, "n2"), "-1,000.00");
  EXPECT_EQ(NormalNumberFormatter::DisplayDouble(2.5, "n0"), "3");
  // A value that rounds to zero loses its minus sign.
  EXPECT_EQ(NormalNumberFormatter::DisplayDouble(-0.4, "n0"), "0");
  // 1234.125 is exact in binary, so this is a true half and goes up to .13.
  EXPECT_EQ(NormalNumberFormatter::DisplayDouble(1234.125, "n2"), "1,234.13");
}

TEST(Helper, RemovesWhitespaceOutsideQuotes) {
  // The escaped quote doesn't end the quoted text, so the space after it stays. In the next case a
  // quote that is never closed protects everything up to the end.
  EXPECT_EQ(Helper::RemoveWhitespace("{ \"a b\" :\t\"c \\\" d\" ,\n1 }"), "{\"a b\":\"c \\\" d\",1}");
  EXPECT_EQ(Helper::RemoveWhitespace("a \"b c"), "a\"bc");
}

TEST(IgnoredErrors, MatchAnywhereInTheText) {
  EXPECT_TRUE(IgnoredErrorConfiguration::ShouldIgnoreError("the request timed out again"));
  EXPECT_FALSE(IgnoredErrorConfiguration::ShouldIgnoreError(""));
  EXPECT_FALSE(IgnoredErrorConfiguration::ShouldIgnoreError("disk full"));
}

// Recorded plays depend on these numbers, so they must never change.
TEST(RandomCreator, DrawsKnownNumbersFromASeed) {
  Random random(12345);
  std::vector<int> drawn;
  for (int i = 0; i < 6; ++i) drawn.push_back(RandomCreator::RandNumber(0, 1000, random));
  EXPECT_EQ(drawn, (std::vector<int>{337, 909, 405, 139, 516, 95}));
  // This draw and the shuffle continue with the generator that the six draws left behind, so one
  // draw more or less would shift all that follows.
  EXPECT_DOUBLE_EQ(RandomCreator::RandDouble(10, 20, random), 15.379976952684483);
  std::vector<int> list = {0, 1, 2, 3, 4, 5, 6, 7};
  RandomCreator::Shuffle(list, random);
  EXPECT_EQ(list, (std::vector<int>{5, 7, 6, 3, 0, 4, 2, 1}));
}

TEST(Clock, FollowsTheServerAndTheDevice) {
  // 1.9999 seconds are cut, not rounded, to 1 second and to 1999 milliseconds.
  TimeUtils::Date late = TimeUtils::epoch + std::chrono::microseconds(1999900);
  EXPECT_EQ(TimeUtils::GetUnixTimeInSeconds(late), 1);
  EXPECT_EQ(TimeUtils::GetUnixTimeInMilliseconds(late), 1999);

  const auto source = TimeUtils::Source.exchange(+[]() -> int64_t { return 5000; });
  // Zero leaves the device's time in force. With 9000 the clock runs 4000 ahead of the device and
  // then follows it, so 10 more on the device gives 9010.
  Clock::SetRealTime(0);
  EXPECT_EQ(Clock::GetTime(), 5000);
  Clock::SetRealTime(9000);
  EXPECT_EQ(Clock::GetTime(), 9000);
  TimeUtils::DevOffset = 10;
  EXPECT_EQ(Clock::GetTime(), 9010);
  TimeUtils::DevOffset = 0;
  Clock::Offset = 0;
  TimeUtils::Source = source;
}

TEST(TimeLock, OpensAfterItsTime) {
  const auto source = TimeUtils::Source.exchange(+[]() -> int64_t { return 5000; });
  TimeLock lock(100);
  EXPECT_TRUE(lock.TryToLock());
  EXPECT_FALSE(lock.TryToLock());
  EXPECT_THROW(lock.Lock(), std::logic_error);
  lock.Unlock();
  lock.Lock();
  // The source stands still, so only this offset moves the time. The lock still holds at 99 and is
  // open at exactly 100.
  TimeUtils::DevOffset = 99;
  EXPECT_TRUE(lock.IsLocked());
  TimeUtils::DevOffset = 100;
  EXPECT_FALSE(lock.IsLocked());
  TimeUtils::DevOffset = 0;
  TimeUtils::Source = source;
}

namespace {
void ExpectShares(const Weights& actual, const std::vector<std::pair<std::string, float>>& expected) {
  // A different size leaves the function here, which keeps the index below within the expected
  // list. The order of the keys is compared too.
  ASSERT_EQ(actual.size(), expected.size());
  size_t i = 0;
  for (const auto& [key, share] : actual) {
    EXPECT_EQ(key, expected[i].first);
    EXPECT_NEAR(share, expected[i].second, 1e-6) << key;
    ++i;
  }
}
}  // namespace

TEST(Weights, BecomeShares) {
  using Zero = ZeroBasedWeightCalculationResults;
  using Normal = NormalWeightCalculationResults;
  ExpectShares(Normal::ConvertToPercentages({{"a", 1}, {"b", 3}}), {{"a", 0.25f}, {"b", 0.75f}});
  // A sum of zero gives shares of zero instead of a division by zero.
  ExpectShares(Normal::ConvertToPercentages({{"a", 0}, {"b", 0}}), {{"a", 0}, {"b", 0}});
  // Weights are raised before the division, so zero and negative ones get a share too: 0 and 1
  // become 1 and 2 of 3, -2 and 0 become 1 and 3 of 4, and 0.5 and 1.5 become 2 and 3 of 5.
  ExpectShares(Zero::ConvertToPercentages({{"a", 0}, {"b", 1}}), {{"a", 1 / 3.f}, {"b", 2 / 3.f}});
  ExpectShares(Zero::ConvertToPercentages({{"a", -2}, {"b", 0}}), {{"a", 0.25f}, {"b", 0.75f}});
  ExpectShares(Zero::ConvertToPercentages({{"a", 0.5f}, {"b", 1.5f}}), {{"a", 0.4f}, {"b", 0.6f}});
  ExpectShares(Zero::ConvertToPercentages({{"a", 0}, {"b", 1}}).ToWeights(), {{"a", 0}, {"b", 1}});

  Zero shares;
  shares["a"] = 0.2f;
  shares["b"] = 0.3f;
  shares["c"] = 0.5f;
  // The share of a rises to 0.3, and the remaining 0.7 is split between b and c at 3 to 5: 0.2625
  // and 0.4375.
  ExpectShares(shares.CalculateDesiredPercentages({{"a", 0.1f}}),
               {{"a", 0.3f}, {"b", 0.2625f}, {"c", 0.4375f}});
  // The raised shares 1.2 and 1.3 don't fit into one. They are scaled to 0.99999 together, 1.2 /
  // 2.5 * 0.99999 = 0.4799952, and c keeps 0.00001.
  ExpectShares(shares.CalculateDesiredPercentages({{"b", 1}, {"a", 1}}),
               {{"a", 0.4799952f}, {"b", 0.5199948f}, {"c", 0.00001f}});
  EXPECT_TRUE(shares.CalculateDesiredPercentages({{"z", 0.1f}}).empty());
}

TEST(Weights, AreRolledInProportion) {
  Random random(7);
  const Weights weights{{"never", 0}, {"rare", 1}, {"often", 9}};
  std::map<std::string, int> drawn;
  for (int i = 0; i < 10000; ++i) ++drawn[NormalWeightCalculationResults::Roll(weights, random)];
  EXPECT_EQ(drawn["never"], 0);
  // One part in ten of 10000 rolls is 1000, with a standard deviation of 30, so the tolerance is
  // four of those.
  EXPECT_NEAR(drawn["rare"], 1000, 120);
  EXPECT_EQ(NormalWeightCalculationResults().Roll(random), "");
}
