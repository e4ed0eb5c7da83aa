#include "TestContent.h"
#include "app/start/JsonConverterLoader.h"
#include "app/start/KQLiveOpsVariableParser.h"
#include "guidance/missions/Objectives.h"
#include "guidance/story/StoryMissionProfiles.h"
#include "meta/PlayerWithMap.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardIds.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "services/social/AchievementService.h"

namespace {

/// Reads all that the game reads. Before the map, whose few classes would keep the others out.
struct AllClasses {
  AllClasses() { JsonConverterLoader::Load(KQLiveOpsVariableParser()); }
};

/// What the shipped game promises in one place has to be had in another.
class Promises : private AllClasses, public PlayerWithMap {
 protected:
  TestContent _content;
};

}  // namespace

TEST_F(Promises, AreKeptToWhoComesToTheEndOfTheRoad) {
  _content.Add<StandardRewardsMysteryBoxesProfile>().Add<CustomRewardsMysteryBoxesProfile>();
  _content.Add<RewardsMysteryBoxTriggerPointsProfile>().Add<RewardableItemSettingsProfile>();
  const Provided<KQRewardablesManager, RewardablesManager> rewards(Player());
  const auto road = Catalogue.GetManager().GetUniverse();
  std::vector<std::string> shops;
  for (const auto& world : road->Worlds) {
    for (const auto& node : world->GetAllNodes()) {
      const std::string location = NodeLocation(node.get()).Export();
      const int levels = static_cast<int>(node->GetUniqueIds().size());
      if (const auto* shop = dynamic_cast<const ShopNodeProfile*>(node.get())) {
        shops.push_back(location);
        const int stars = Progress().GetCompletedStarsFractionInfo(world).TotalPossible;
        EXPECT_LE(shop->NumberOfStarsNeededToUnlock, stars / 2) << location << " opens to very few";
      }
      for (int level = 1; level <= levels; ++level) Win(location, level);
    }
  }
  auto& shards = Player().DiamondFragmentsModule;
  EXPECT_GE(shards.GetFragments(), shards.DiamondBoxRequiredFragments()) << "the diamond box stays shut";
  EXPECT_EQ(AchievementService::FindEarned(Progress().GetHighestAchievedLevelNumber(),
                                           Progress().GetGatesCompleted()),
            AchievementService::FindOnTheRoad(*road));

  const Content<RewardsMysteryBoxTriggerPointsProfile> boxes;
  for (const auto& [location, box] : boxes->MysteryBoxIdentifierGroupsByNodeLocation) {
    EXPECT_TRUE(Node(location)) << location << " has a box, but isn't there";
  }
  for (const std::string& shop : shops) {
    EXPECT_TRUE(boxes->MysteryBoxIdentifierGroupsByNodeLocation.Contains(shop)) << shop << " has no box";
  }
  const Content<RewardableItemSettingsProfile> items;
  EXPECT_FALSE(items->Prerequisites.empty());
  for (const auto& [item, levels] : items->Prerequisites) {
    for (const auto& level : levels) EXPECT_TRUE(level->Evaluate()) << item << " stays locked";
  }
}

TEST_F(Promises, OfDeliveriesAreKeptAlsoAtTheEndOfTheRoad) {
  _content.Add<StoryMissionDataProfile>().Add<StoryMissionListProfile>();
  const Content<StoryMissionDataProfile> deliveries;
  const Content<StoryMissionListProfile> offered;
  int shards = 0;
  for (const std::string& id : offered->ActiveStoryMissionUniqueIDs) {
    const auto delivery =
        std::dynamic_pointer_cast<const ChainMission>(deliveries->GetMissionStoryFromId(id));
    ASSERT_TRUE(delivery) << id;
    for (const NarrativeMission& task : delivery->NarrativeMissions) {
      EXPECT_FALSE(std::dynamic_pointer_cast<const CollectAnyRewardObjective>(task.Mission->Objective))
          << id << " waits for rewards, and there the road has none left";
      for (const RewardGrant& reward : task.Mission->OptionalRewards->RewardList) {
        if (reward.Id == RewardIds::DiamondFragment) shards += reward.Amount;
      }
    }
  }
  EXPECT_GE(shards, DiamondFragmentInventoryModule::Normal_DiamondBoxRequiredAmount)
      << "shops give no more shards, but the backpack shows how many the next diamond box takes";
}
