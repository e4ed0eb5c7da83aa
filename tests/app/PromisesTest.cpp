/*
 * Plays the shipped road from start to end and checks that what the game promises can be had. One
 * test wins the levels of all nodes and then looks at the boxes, shards, achievements and locked
 * items that this progress should give. Another goes node by node and examines each delivery where
 * it first unlocks, against the level texts collected so far. The last reads only the delivery
 * data, for a player who has nothing left to win.
 */
#include "TestContent.h"
#include "app/start/JsonConverterLoader.h"
#include "app/start/KQLiveOpsVariableParser.h"
#include "framework/resources/TextResources.h"
#include "guidance/missions/Objectives.h"
#include "guidance/story/StoryMissionProfiles.h"
#include "meta/PlayerWithMap.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardIds.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "services/social/AchievementService.h"

namespace {

/// Registers all class converters of the game in their usual order, before the map's fixture registers some
/// of them.
struct AllClasses {
  // Base classes are built in the order in which they are listed, so Promises must name this one
  // before PlayerWithMap.
  AllClasses() { JsonConverterLoader::Load(KQLiveOpsVariableParser()); }
};

/// Whether the task can be completed in the given levels, without friends and an internet connection.
bool CanBeDoneIn(const std::string& levels, const Objective& task) {
  // Searches for the value with its quotation marks, so that a name which is only part of a longer
  // one doesn't count.
  const auto has = [&](const std::string& value) { return levels.find('"' + value + '"') != levels.npos; };
  if (const auto* clear = dynamic_cast<const BreakElementsObjective*>(&task)) {
    // One matching set is enough. Only the part after the last underscore is compared: "a_b_c"
    // gives "c". Without an underscore, rfind returns npos, adding 1 wraps to 0, and the whole
    // name is used.
    return std::ranges::any_of(clear->ElementSets,
                               [&](const std::string& set) { return has(set.substr(set.rfind('_') + 1)); });
  }
  if (const auto* serve = dynamic_cast<const ServeCustomersObjective*>(&task)) {
    // An empty name stands for any customer, so it is enough that some level has a "Customers"
    // entry.
    return std::ranges::any_of(
        serve->Customers, [&](const std::string& name) { return has(name.empty() ? "Customers" : name); });
  }
  // Objectives of other types count as possible. Only these two need friends or a connection.
  return !dynamic_cast<const AskOrSendLivesObjective*>(&task) &&
         !dynamic_cast<const ConnectToFBObjective*>(&task);
}

/// Checks that players can attain the shipped shops, boxes, achievements, boosters and deliveries.
class Promises : private AllClasses, public PlayerWithMap {
 protected:
  TestContent _content;
};

}  // namespace

TEST_F(Promises, AreKeptAtTheEndOfTheRoad) {
  _content.Add<StandardRewardsMysteryBoxesProfile>().Add<CustomRewardsMysteryBoxesProfile>();
  _content.Add<RewardsMysteryBoxTriggerPointsProfile>().Add<RewardableItemSettingsProfile>();
  const Provided<KQRewardablesManager, RewardablesManager> rewards(Player());
  const auto road = Catalogue.GetManager().GetUniverse();
  std::vector<std::string> shops;
  std::vector<std::shared_ptr<GateNodeProfile>> gates;
  for (const auto& world : road->Worlds) {
    for (const auto& node : world->GetAllNodes()) {
      const std::string location = NodeLocation(node.get()).Export();
      const int levels = static_cast<int>(node->GetUniqueIds().size());
      if (const auto* shop = dynamic_cast<const ShopNodeProfile*>(node.get())) {
        shops.push_back(location);
        // At most half of the world's possible stars may be required. The division rounds down, so
        // 45 stars allow a limit of 22.
        const int stars = Progress().GetCompletedStarsFractionInfo(world).TotalPossible;
        EXPECT_LE(shop->NumberOfStarsNeededToUnlock, stars / 2) << location << " opens to very few";
      }
      if (auto gate = std::dynamic_pointer_cast<GateNodeProfile>(node)) gates.push_back(std::move(gate));
      // Levels are numbered from 1 within their node. The checks after the loops rely on all of
      // them being won.
      for (int level = 1; level <= levels; ++level) Win(location, level);
    }
  }
  auto& shards = Player().DiamondFragmentsModule;
  EXPECT_GE(shards.GetFragments(), shards.DiamondBoxRequiredFragments()) << "the diamond box stays shut";
  // Equality works both ways: nothing on the road stays unearned, and nothing is earned that the
  // road doesn't list.
  EXPECT_EQ(AchievementService::FindEarned(Progress().GetHighestAchievedLevelNumber(),
                                           Progress().GetGatesCompleted()),
            AchievementService::FindOnTheRoad(*road));

  const Content<RewardsMysteryBoxTriggerPointsProfile> boxes;
  auto& module = *Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>();
  for (const auto& [location, box] : boxes->MysteryBoxIdentifierGroupsByNodeLocation) {
    const auto node = Node(location);
    // Ends the test if the node is missing, because the next statement dereferences it.
    ASSERT_TRUE(node) << location << " has a box, but isn't there";
    EXPECT_NE(module.AttemptRewardMysteryBox(*node, GateProgressProfile()), "NONE")
        << location << " has a box of no known kind, or for another occasion than its own";
  }
  for (const auto& gate : gates) {
    GateProgressProfile way;
    // The loop variable is a reference to the field in way, so each step changes the progress that
    // is passed on. Both ends are included: a gate with 3 levels is tried with 0, 1, 2 and 3
    // skipped.
    for (int& skipped = way.NumberOfSkippedLevels; skipped <= static_cast<int>(gate->GetUniqueIds().size());
         ++skipped) {
      EXPECT_NE(module.AttemptRewardMysteryBox(*gate, way), "NONE")
          << NodeLocation(gate.get()).Export() << " has no box for GateSkip" << skipped;
    }
  }
  for (const std::string& shop : shops) {
    EXPECT_TRUE(boxes->MysteryBoxIdentifierGroupsByNodeLocation.Contains(shop)) << shop << " has no box";
  }
  const Content<RewardableItemSettingsProfile> items;
  // Without this check, an empty list would let the loop below pass without testing anything.
  EXPECT_FALSE(items->Prerequisites.empty());
  for (const auto& [item, levels] : items->Prerequisites) {
    for (const auto& level : levels) EXPECT_TRUE(level->Evaluate()) << item << " stays locked";
  }
}

TEST_F(Promises, OfDeliveriesAreKeptFromTheirFirstLevelOn) {
  _content.Add<StoryMissionDataProfile>().Add<StoryMissionListProfile>();
  const Content<StoryMissionDataProfile> deliveries;
  const Content<StoryMissionListProfile> offered;
  // Holds the deliveries that haven't unlocked yet. Each leaves the list at the first node where
  // it can, so its tasks are checked once, at the earliest moment.
  std::vector<std::string> waiting = offered->ActiveStoryMissionUniqueIDs;
  std::string levels;
  for (const auto& world : Catalogue.GetManager().GetUniverse()->Worlds) {
    for (const auto& node : world->Nodes) {
      for (const std::string& level : node->GetUniqueIds()) {
        // The text grows along the whole road and isn't cleared between worlds. It includes the
        // current node, whose levels the player can play next, although they are won only further
        // down.
        levels += TextResources::Load("Data/Universes/Levels/Level_" + level).value_or("");
      }
      std::erase_if(waiting, [&](const std::string& id) {
        const auto delivery =
            std::dynamic_pointer_cast<const ChainMission>(deliveries->GetMissionStoryFromId(id));
        // An unknown mission, or one of another type, also stays in the list and so fails the
        // check at the end.
        if (!delivery || !delivery->CanUnlock()) return false;
        for (const NarrativeMission& task : delivery->NarrativeMissions) {
          EXPECT_TRUE(CanBeDoneIn(levels, *task.Mission->Objective)) << task.Mission->UniqueID;
          for (const RewardGrant& reward : task.Mission->OptionalRewards->RewardList) {
            EXPECT_NE(reward.Id, RewardIds::LivesRegeneratable) << "nothing for who has all his lives";
            EXPECT_TRUE(
                std::ranges::count(KQRewardablesManager(Player()).GetAllPossibleRewardables(), reward.Id))
                << reward.Id;
          }
        }
        return true;
      });
      // Won only after the check above, so that CanUnlock sees the progress of a player who has
      // just reached this node.
      const std::string location = NodeLocation(node.get()).Export();
      for (size_t i = 1; i <= node->GetUniqueIds().size(); ++i) Win(location, static_cast<int>(i));
    }
  }
  // The message is built only if the check fails, so front() isn't called on an empty list.
  EXPECT_TRUE(waiting.empty()) << waiting.front() << " is offered to few";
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
      // Only a delivery that comes once may ask for a completed world. One that returns would meet
      // a world whose stars have been collected.
      EXPECT_TRUE(delivery->OnceOnly ||
                  !std::dynamic_pointer_cast<const CompleteWorldObjective>(task.Mission->Objective))
          << id << " asks for stars that the player already has";
      for (const RewardGrant& reward : task.Mission->OptionalRewards->RewardList) {
        // Adds up one round of all offered deliveries, which together must fill a whole diamond
        // box.
        if (reward.Id == RewardIds::DiamondFragment) shards += reward.Amount;
      }
    }
  }
  EXPECT_GE(shards, DiamondFragmentInventoryModule::Normal_DiamondBoxRequiredAmount)
      << "shops give no more shards, but the backpack shows how many the next diamond box takes";
}
