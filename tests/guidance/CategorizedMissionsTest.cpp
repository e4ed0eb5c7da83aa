/*
 * Plays the missions of two categories, easy and hard, through unlocking, skipping, claiming and
 * merging. A test wins three levels, asks the service to unlock and then works on the slot of a
 * category. The service keeps its progress in the save data it was given, so the merge test can
 * copy that save before and after a claim.
 */
#include <gmock/gmock.h>

#include "TestContent.h"
#include "framework/core/Services.h"
#include "guidance/missions/CategorizedMissionService.h"
#include "guidance/missions/KQMissionConfiguration.h"
#include "guidance/missions/MissionLifecycle.h"
#include "meta/PlayerWithMap.h"

namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

/// The shipped missions for a new player.
class CategorizedMissionsTest : public PlayerWithMap {
 protected:
  CategorizedMissionsTest() {
    ProfileParser::AddConverter(KQMissionConfiguration::ObjectiveConverter());
    ProfileParser::AddConverter(KQMissionConfiguration::PrerequisiteConverter());
    ProfileParser::AddConverter(KQMissionConfiguration::MissionConverter());
    Content.Add<MissionDataProfile>().Add<AvailableMissionsProfile>().Add<MissionSystemSettingsProfile>();
    Made.Set<MissionLifecycle>(std::make_shared<KQMissionLifecycle>());
    Missions.emplace(Save, std::vector<std::string>{"easy", "hard"});
  }
  std::string Offered(const std::string& category) {
    // The slot must exist; only its mission may be missing, which gives an empty text.
    const auto& mission = Missions->ProgressSlotForCategory(category)->CurrentMission;
    return mission ? mission->UniqueId() : "";
  }
  void Finish(const std::string& category) {
    Missions->ProgressSlotForCategory(category)->CurrentMission->ForceObjectiveToComplete();
    EXPECT_TRUE(Missions->AttemptToClaimMission(category));
  }

  TestContent Content;
  Services Made;
  MissionSaveData Save;
  // Optional, so that it can be built after the converters, profiles and lifecycle are in place.
  // It is declared after Save and therefore destroyed before it.
  std::optional<CategorizedMissionService> Missions;
};

}  // namespace

TEST_F(CategorizedMissionsTest, ComeOneAfterTheOtherAndOnceOnlyOnesNeverAgain) {
  Missions->TryToUnlockSystem();
  EXPECT_FALSE(Missions->IsSystemAvailable()) << "the player hasn't come far enough";
  for (const char* level : {"main_1_1", "main_1_2", "main_1_3"}) Win(level);
  Missions->TryToUnlockSystem();
  ASSERT_EQ(Missions->GetAllActiveMissions().size(), 2u);

  // A skipped mission is replaced immediately, a claimed one after its waiting time.
  const std::string first = Offered("easy");
  Missions->SkipMission("easy");
  // Which of the two comes first isn't fixed, so the pair is compared without order.
  EXPECT_THAT((std::vector{first, Offered("easy")}), UnorderedElementsAre("sprinkle", "welcome"));
  Missions->SkipMission("easy");
  EXPECT_EQ(Offered("easy"), "sprinkle") << "the other one comes only once";
  // Both missions have been offered by now, so the second skip starts the list again, this time
  // without the one that comes only once.
  EXPECT_EQ(Missions->ProgressSlotForCategory("easy")->NumberOfListRefreshes, 1);
  Finish("easy");
  EXPECT_EQ(Offered("easy"), "");
  // The waiting time is one hour in milliseconds.
  EXPECT_EQ(Missions->ProgressSlotForCategory("easy")->TimeLeft(), 3'600'000);
  // Skipped missions count as well: two skips and one claim make 3.
  EXPECT_EQ(Missions->NumberOfClaimedMissions(), 3);
}

TEST_F(CategorizedMissionsTest, AreMergedBetweenTwoDevices) {
  for (const char* level : {"main_1_1", "main_1_2", "main_1_3"}) Win(level);
  Missions->TryToUnlockSystem();
  // Taken before the claim, this copy still has both missions active.
  const auto agreed = Save.Copy();
  Finish("easy");
  const auto merged = agreed->Copy();
  // Only this device has moved on from the agreed state. Its ended mission must win over the two
  // unchanged states, or the claimed mission would come back.
  merged->Merge(Save, *agreed, *agreed);
  EXPECT_FALSE(merged->ProgressesByCategory.At("easy")->CurrentMission) << "ended on this device";
  EXPECT_TRUE(merged->ProgressesByCategory.At("hard")->CurrentMission);
}
