/*
 * Checks which boosters belong to each time of the game and in what order, and which are locked at
 * a given place. Progress stands in for the player's state with fixed unlock levels, so the tests
 * can compare them with the level played and with the highest level reached.
 */
#include <gmock/gmock.h>

#include "framework/core/OrderedMap.h"
#include "level/rules/boosters/BoosterUnlockRequirementsAccessor.h"
#include "level/rules/boosters/KQBoosterFactory.h"

namespace {

using testing::ElementsAre;

TEST(Boosters, ByTimeInTheOrderOfTheGame) {
  const KQBoosterFactory factory;
  EXPECT_THAT(factory.GetIdsByTime(Booster::Time::Post),
              ElementsAre("booster_plus-moves", "booster_color-clear", "booster_color-change"));
  EXPECT_THAT(
      factory.GetIdsByTime(Booster::Time::Mid),
      ElementsAre("booster_tile-pop", "booster_line-clear_vertical", "booster_line-clear_horizontal"));
}

class Progress : public IBoosterUnlockProgress {
 public:
  int GetLevelUnlockForBooster(const std::string& id) const override { return Unlocks.Get(id); }
  std::string GetAnalyticsNumberForHighestAchievedNode() const override { return "20"; }
  bool KnowsPlace(const BoosterLevelPlace&) const override { return Knows; }

  OrderedMap<std::string, int> Unlocks{{"early", 10}, {"now", 12}, {"late", 21}};
  bool Knows = true;
};

TEST(Boosters, LockedByTheLevelOrByProgress) {
  Progress progress;
  const BoosterUnlockRequirementsAccessor locks(progress);
  const std::vector<std::string> all = {"early", "now", "late", "free"};
  const BoosterLevelPlace level{"main", {"11", "12"}, 2};
  EXPECT_THAT(locks.GetLockedBoosters(level, {"free"}, all), ElementsAre("free", "late"));
  // At level 11 the booster for 12 is still locked, while at level 12 above it isn't.
  EXPECT_THAT(locks.GetLockedBoosters(BoosterLevelPlace{"main", {"11", "12"}, 1}, {}, all),
              ElementsAre("now", "late"));
  // Outside the main levels the progress of 20 decides, so only the booster for 21 is locked.
  EXPECT_THAT(locks.GetLockedBoosters(BoosterLevelPlace{"shop", {"1"}, 1}, {}, all), ElementsAre("late"));
  EXPECT_THAT(locks.GetLockedBoosters(std::nullopt, {"free"}, all), ElementsAre("free"));
  // For an unknown place only the boosters listed by the level stay locked.
  progress.Knows = false;
  EXPECT_THAT(locks.GetLockedBoosters(level, {"free"}, all), ElementsAre("free"));
}

}  // namespace
