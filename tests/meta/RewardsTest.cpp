/*
 * Follows mystery boxes from the draw to the payment of their contents, and checks the level locks
 * that influence the draw. `Open` draws the contents, unclaimed boxes wait in the player's data,
 * `ShowUnclaimed` hands them to `ShowBox`, and `Claim` pays them out. A box won on the map also
 * waits as the completion reward. Several tests replace or merge the player between these steps,
 * because a box must be paid once even if the player object it came from is gone. Small JSON
 * profiles keep the expected numbers independent of the game's own content.
 */
#include <gtest/gtest.h>

#include "PlayerWithMap.h"
#include "TestContent.h"
#include "framework/core/Services.h"
#include "framework/profiles/JsonHelper.h"
#include "meta/account/AccountData.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/account/PlayerDeltaMerge.h"
#include "meta/catalogue/LevelBoosterLocks.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/PlayerBoosterProgress.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "meta/rewards/TimedReward.h"
#include "meta/rewards/TimedRewardId.h"

TEST(TimedRewardId, IsReadAndWritten) {
  const auto id = TimedRewardId::Parse("time-limited!booster_tile-pop!90");
  ASSERT_TRUE(id);
  EXPECT_EQ(id->BaseRewardId, "booster_tile-pop");
  // The last part of the id counts minutes: 90 are 1h 30m.
  EXPECT_EQ(id->GetFormattedDuration(), "1h 30m");
  EXPECT_EQ(TimedReward::GenerateTimedRewardIdentifier("booster_tile-pop", 90),
            "time-limited!booster_tile-pop!90");
  // Rejected are an empty text, a missing duration, one that isn't a number, and one that doesn't
  // fit into 32 bits.
  for (const char* text :
       {"", "time-limited!lives", "time-limited!lives!soon", "time-limited!lives!9999999999"}) {
    EXPECT_FALSE(TimedRewardId::Parse(text)) << text;
  }
}

namespace {

// Adds two box types to the fixture. The gold box has one slot with two groups whose weights add
// up to 3 + 1 + 4 = 8. The bronze box has a single option, which is drawn in spite of its weight 0
// and so gives a predictable 7 coins.
class MysteryBoxes : public PlayerWithMap {
 protected:
  MysteryBoxes() {
    _content.Add<StandardRewardsMysteryBoxesProfile>(R"({"MysteryBoxes": {
      "mystery_gold": {"ItemSlots": [{"coin": {"Options": [{"Id": "coin", "Value": 10, "Weight": 3},
                                                           {"Id": "coin", "Value": 50, "Weight": 1}]},
                                      "pop": {"Options": [{"Id": "booster_tile-pop", "Value": 1, "Weight": 4}]}}]},
      "mystery_bronze": {"ItemSlots": [{"coin": {"Options": [{"Id": "coin", "Value": 7, "Weight": 0}]}}]}}})");
  }
  MysteryBoxModule& Boxes() { return *Rewards.GetModule<MysteryBoxModule>(); }

  TestContent _content;
  // Takes the place of the base fixture's manager, whose rewards have no effect.
  Provided<KQRewardablesManager, RewardablesManager> Rewards{Player()};
};

}  // namespace

TEST_F(MysteryBoxes, DrawAmongAllUnlockedOptionsOfASlot) {
  constexpr int Draws = 2000;
  // The amounts 10, 50 and 1 differ, so they are enough to tell which option was drawn. Of 2000
  // draws, 3, 1 and 4 eighths are 750, 250 and 1000. The standard deviation is at most about 22,
  // so a tolerance of 150 practically excludes failures by chance.
  const auto expectEighths = [&](int tens, int fifties, int pops) {
    OrderedMap<int, int> counts;
    for (int i = 0; i < Draws; ++i) ++counts[Boxes().Open("mystery_gold", "")->Rewards.at(0).Amount];
    EXPECT_NEAR(counts[10], Draws * tens / 8, 150);
    EXPECT_NEAR(counts[50], Draws * fifties / 8, 150);
    EXPECT_NEAR(counts[1], Draws * pops / 8, 150);
  };
  expectEighths(3, 1, 4);
  // Must be registered before prerequisites are read, since their `ClassId` selects the type to
  // create.
  ProfileParser::AddConverter(MakePrerequisiteConverter());
  _content.Add<RewardableItemSettingsProfile>(
      R"({"Prerequisites": {"booster_tile-pop": [{"ClassId": "LevelUnlockedPrereq", "LevelId": "main_1_2_1"}]}})");
  Provided<RewardableItemSettings> items;
  EXPECT_EQ(items.GetLevelUnlockForBooster("booster_tile-pop"), 2);
  // Without the locked booster, the weights 3 and 1 share the whole: 6 and 2 eighths.
  expectEighths(6, 2, 0);
  // Winning the first level makes the second one reachable, which unlocks the booster again.
  Win("main_1_1");
  expectEighths(3, 1, 4);
}

TEST_F(MysteryBoxes, GiveTheirContentsOnceAndNotLaterThanInTheNextRun) {
  int completed = 0;
  MysteryBoxRewardResultPtr shown;
  std::function<void()> onClaimed;
  // Stands in for the popup: the test keeps the box and the callback and decides when the popup
  // closes.
  Boxes().ShowBox = [&](const MysteryBoxRewardResultPtr& box, std::function<void()> done) {
    shown = box;
    onClaimed = std::move(done);
  };
  const int coins = Player().PlayerData().CoinBalance;
  // The unknown box must not hold up the callback, which waits for the bronze box alone.
  Rewards.RewardAll({{"mystery_bronze", 1}, {"mystery_unknown", 1}}, "test", [&] { ++completed; });
  ASSERT_TRUE(shown);
  EXPECT_EQ(completed, 0);
  Boxes().Claim(shown, onClaimed);
  // A second claim of the same box pays nothing and completes nothing.
  Boxes().Claim(shown);
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(Player().PlayerData().CoinBalance, coins + 7);

  // Two boxes are won, and the game ends before their popups are closed.
  const auto won = MysteryBoxModule::OfPayment("order", {{"mystery_bronze", 1}, {"mystery_bronze", 1}});
  Boxes().AddCompletionReward(Boxes().Open(won[0].Id, "", won[0].BoxId));
  Boxes().Open(won[1].Id, "", won[1].BoxId);
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  // Writing and reading the player simulates a restart. It creates new box objects, so a claimed
  // box can't be recognised by its pointer.
  Account.Player =
      JsonHelper::DeserializeObject<PlayerData>(JsonHelper::SerializeObject(Player().PlayerData()));
  Boxes().ShowUnclaimed([&] { ++completed; });
  // Claiming the first box shows the second, which sets `onClaimed` anew. The old callback is
  // therefore taken out before the call; clearing it afterwards would lose the new one.
  for (int i = 0; i < 2; ++i) Boxes().Claim(shown, std::exchange(onClaimed, nullptr));
  EXPECT_EQ(completed, 2);
  // This box was already claimed through its restored copy, so the total stays at 7 + 2 * 7 = 21.
  Boxes().Claim(Boxes().GetCompletionReward());
  EXPECT_EQ(Player().PlayerData().CoinBalance, coins + 21);
}

TEST_F(MysteryBoxes, LoseNothingThatOnlyNewerVersionsKnow) {
  PlayerData& player = Player().PlayerData();
  const std::vector<RewardGrant> rewards = {{"coin", 5}, {"booster_comet", 2}};
  Rewards.RewardAll(rewards, "test");
  // An unknown booster is stored under its id all the same.
  EXPECT_EQ(player.BoosterInventory.Get("booster_comet"), 2);
  EXPECT_FALSE(Boxes().HasUnclaimed());
  const auto opened = std::make_shared<MysteryBoxRewardResult>();
  opened->Rewards = rewards;
  player.UnclaimedBoxes.push_back(opened);
  Rewards.Reward({"mystery_chest", 1}, "test");
  // Neither the box with the unknown booster nor the one of unknown type can be shown yet, so they
  // don't count as unclaimed. Both must still stay in the player's data.
  EXPECT_FALSE(Boxes().HasUnclaimed());
  Boxes().ShowUnclaimed(nullptr);
  EXPECT_EQ(player.UnclaimedBoxes.size(), 2u);
}

TEST_F(MysteryBoxes, KeepTheirRewardsDuringASync) {
  MysteryBoxRewardResultPtr shown;
  Boxes().ShowBox = [&](const MysteryBoxRewardResultPtr& box, const auto&) { shown = box; };
  // The share has to be up to date before the copy is taken, as the copy serves as the cached
  // state of the merge.
  AccountData().UpdateShare(Player().PlayerData());
  const auto before = Player().PlayerData().Copy();
  // Like a box of an event whose content comes later.
  Boxes().Keep(MysteryBoxModule::OfPayment("gift", {{"mystery_bronze", 1}})[0]);
  Boxes().ShowUnclaimed(nullptr);
  ASSERT_TRUE(shown);
  // The player's changes are synchronised while the box is open.
  AccountData().UpdateShare(Player().PlayerData());
  // Cached and remote state are the same, so the merge keeps the local changes but returns a new
  // player. The open box still belongs to the old one, and its claim must reach the new one.
  Account.Player = PlayerDeltaMerge(*Account.Player, *before, *before).Merge();
  const int coins = Player().PlayerData().CoinBalance;
  Boxes().Claim(shown);
  EXPECT_EQ(Player().PlayerData().CoinBalance, coins + 7);
}

TEST_F(MysteryBoxes, KeepWhatAnEventDoesntTune) {
  const auto tuned = std::make_shared<StandardRewardsMysteryBoxesProfile>();
  // An empty gold box replaces the original one, while the bronze box is missing here and must
  // come from the base content.
  tuned->MysteryBoxes.Set("mystery_gold", {});
  Services::Need<LiveOpsVariableService>().Defaults().ReplaceCache(
      {{StandardRewardsMysteryBoxesProfile::ContentVariableKey, tuned}});
  EXPECT_TRUE(Boxes().Open("mystery_gold", "")->Rewards.empty());
  EXPECT_EQ(Boxes().Open("mystery_bronze", "")->Rewards.at(0).Amount, 7);
}

TEST_F(MysteryBoxes, WaitAtTheEndOfGatesAndShops) {
  _content.Add<RewardsMysteryBoxTriggerPointsProfile>();
  for (int node = 1; node <= 10; ++node) Win("main_1_" + std::to_string(node));
  // Removes what the first ten nodes may have left, so that the next checks see the gate alone.
  Boxes().RemoveCompletionReward();
  Win("main_1_11", 1);
  // A gate has three levels and gives its box after the last one.
  Win("main_1_11", 2);
  EXPECT_FALSE(Boxes().GetCompletionReward());
  Win("main_1_11", 3);
  ASSERT_TRUE(Boxes().GetCompletionReward());
  EXPECT_EQ(Boxes().GetCompletionReward()->Type, "mystery_gold");
  Boxes().RemoveCompletionReward();
  // Winning the last level again must not give a second box.
  Win("main_1_11", 3);
  EXPECT_FALSE(Boxes().GetCompletionReward());

  Win("main_2_shop_1", 1);
  EXPECT_EQ(Player().DiamondFragmentsModule.GetFragments(), 0);
  Win("main_2_shop_1", 2);
  EXPECT_EQ(Player().DiamondFragmentsModule.GetFragments(), 1);
}

TEST_F(MysteryBoxes, ANodeThatTwoOfflineDevicesCompleteGivesItsRewardsOnce) {
  _content.Add<RewardsMysteryBoxTriggerPointsProfile>();
  // Shows nothing, so the boxes stay unclaimed and can be counted.
  Boxes().ShowBox = [](const auto&, const auto&) {};
  AccountData().UpdateShare(Player().PlayerData());
  const auto before = Account.Player;
  // Starts from a copy of the same state on both calls, so the two devices win the same nodes
  // independently.
  const auto complete = [&] {
    Account.Player = before->Copy();
    for (const char* level : {"main_1_1", "main_1_2", "main_1_3"}) Win(level);
    for (const int level : {1, 2}) Win("main_2_shop_1", level);
    AccountData().UpdateShare(*Account.Player);
    return Account.Player;
  };
  const auto here = complete(), there = complete();
  EXPECT_EQ(here->UnclaimedBoxes.size(), 2u);
  const auto merged = PlayerDeltaMerge(*here, *before, *there).Merge();
  // Simply joining the lists would give four boxes, and adding the changes would give two
  // fragments.
  EXPECT_EQ(merged->UnclaimedBoxes.size(), 2u);
  EXPECT_EQ(merged->DiamondFragmentInventory.Amount, 1);
}

TEST_F(PlayerWithMap, ABoxComesEveryFewLevelsAndNeverTheSameTwiceInARow) {
  TestContent content;
  content.Add<StandardRewardsMysteryBoxesProfile>();
  content.Add<RewardsMysteryBoxTriggerPointsProfile>();
  ProfileParser::AddConverter(MakePrerequisiteConverter());
  content.Add<RewardableItemSettingsProfile>();
  const Provided<RewardableItemSettings> items;
  const Provided<KQRewardablesManager, RewardablesManager> rewards(Player());
  auto& boxes = *rewards.GetModule<MysteryBoxModule>();
  std::string last;
  int levelsWithout = 0;
  const auto universe = Catalogue.GetManager().GetUniverse();
  ASSERT_FALSE(universe->Worlds.empty());
  for (const auto& world : universe->Worlds) {
    for (const auto& node : world->Nodes) {
      const std::string location = NodeLocation(node.get()).Export();
      const int levels = static_cast<int>(node->GetUniqueIds().size());
      for (int level = 1; level <= levels; ++level) Win(location, level);
      // The node's levels count before its box resets the number. Three levels without a box are
      // accepted, a fourth is not.
      levelsWithout += levels;
      if (const auto box = boxes.GetCompletionReward()) {
        EXPECT_NE(box->Type, last) << location;
        last = box->Type;
        levelsWithout = 0;
        // If the box stayed, the next node would find it again and report a repetition.
        boxes.RemoveCompletionReward();
      }
      EXPECT_LT(levelsWithout, 4) << location;
    }
  }
}

TEST_F(PlayerWithMap, BoostersAreLockedUntilTheirLevel) {
  ProfileParser::AddConverter(MakePrerequisiteConverter());
  TestContent content;
  content.Add<RewardableItemSettingsProfile>(
      R"({"Prerequisites": {"booster_tile-pop": [{"ClassId": "LevelUnlockedPrereq", "LevelId": "main_1_2_1"}]}})");
  const Provided<RewardableItemSettings> items;
  const PlayerBoosterProgress progress(Player());
  const BoosterUnlockRequirementsAccessor locks(progress);
  const auto isLocked = [&](const std::string& location) {
    const auto node = Node(location);
    const KQMiniLevelProfile level;
    return !GetLockedMidBoosters(locks, node.get(), &level).empty();
  };
  EXPECT_TRUE(isLocked("main_1_1"));
  // On the map, the node's own position decides: the second level is open although nothing has
  // been won yet.
  EXPECT_FALSE(isLocked("main_1_2"));
  // In shops, the highest level won on the map decides whether boosters are locked.
  EXPECT_TRUE(isLocked("main_2_shop_1"));
  Win("main_1_1");
  Win("main_1_2");
  EXPECT_FALSE(isLocked("main_2_shop_1"));
}
