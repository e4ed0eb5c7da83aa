/*
 * Checks how a KQMissionLifecycle counts progress and how a MissionLevelObjectiveResponder carries
 * it out of a level. `Offers` acts as the provider: an added mission becomes active, and the test
 * reads its progress afterwards. For a level, trackers are built first, count during play and
 * reach the missions through ProcessGameIsComplete. Other tests advance missions by id or by
 * social events, ask objectives about the map, or merge the progress of two devices.
 */
#include <gmock/gmock.h>

#include "SentEvents.h"
#include "framework/core/Services.h"
#include "guidance/missions/MissionAnalytics.h"
#include "guidance/missions/MissionLevelObjectiveResponder.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/missions/Objectives.h"
#include "guidance/missions/Prerequisites.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/match3/stages/Customer.h"
#include "level/match3/stages/CustomerUpdatePackage.h"
#include "level/rules/RulesLevel.h"
#include "level/rules/powerups/EffectReport.h"
#include "meta/PlayerWithMap.h"

namespace {

using testing::ElementsAre;

// `fill` receives the objective as its concrete type T, before it is stored in the mission as a
// general one. A generic lambda can therefore set fields that only the subclass has.
template <class T, class Fill>
std::shared_ptr<Mission> MakeMission(const std::string& id, int required, Fill fill) {
  auto objective = std::make_shared<T>();
  objective->ProgressRequired = required;
  fill(*objective);
  auto mission = std::make_shared<Mission>();
  mission->UniqueID = id;
  mission->Objective = objective;
  return mission;
}

struct Offers : IMissionService {
  std::vector<MissionProgressPtr> Active;
  // The returned reference stays valid when more missions are added, because the vector holds
  // pointers and growing it doesn't move the progress objects.
  MissionProgress& Add(std::shared_ptr<Mission> mission) {
    Active.push_back(std::make_shared<MissionProgress>());
    Active.back()->AttachMission(std::move(mission));
    return *Active.back();
  }
  void Initialize() override {}
  std::vector<MissionProgressPtr> GetAllActiveMissions() override { return Active; }
  // Losses are grouped by this key, which is why a test below looks them up under "Story".
  std::string GetProviderCategoryKey() const override { return "Story"; }
};

class MissionsTest : public PlayerWithMap {
 protected:
  MissionsTest() { Missions.AddActiveMissionProvider(Offered); }

  // Declared before `Missions`, whose initializer uses it.
  Services Made;
  Offers Offered;
  KQMissionLifecycle& Missions = Made.Set<MissionLifecycle>(std::make_shared<KQMissionLifecycle>());
};

const auto Nothing = [](auto&) {};

}  // namespace

TEST_F(MissionsTest, ProgressStaysWithinItsBoundsAndIsDoneOnce) {
  // MissionStart is watched as well, so that the check of the keys also shows that none was sent.
  SentEvents sent({MissionAnalytics::Events::MissionCompleted, MissionAnalytics::Events::MissionStart});
  MissionProgress& progress = Offered.Add(MakeMission<BreakElementsObjective>("m", 10, Nothing));
  int told = 0;
  Missions.MissionCompleted.ListenForever([&](const MissionProgressPtr& mission) {
    ++told;
    EXPECT_EQ(mission->UniqueId(), "m");
  });
  // The result tells whether the mission was found, not whether it moved: -5 yields true although
  // the count stays at 0, while an unknown id yields false.
  EXPECT_TRUE(Missions.AdvanceObjective("m", -5));
  EXPECT_EQ(progress.ObjectiveProgress, 0);
  Missions.AdvanceObjective("m", 8);
  EXPECT_FALSE(progress.DidComplete);
  // 8 + 5 would be 13 and is cut to the goal of 10, which completes the mission. The same step
  // once more must not announce it again.
  Missions.AdvanceObjective("m", 5);
  EXPECT_EQ(progress.ObjectiveProgress, 10);
  Missions.AdvanceObjective("m", 5);
  EXPECT_EQ(told, 1);
  ASSERT_THAT(sent.Keys(), ElementsAre(MissionAnalytics::Events::MissionCompleted));
  EXPECT_EQ(*sent.All()[0].Parameters.Get("mission_type").As<std::string>(), "BreakElementsObjective");
  EXPECT_FALSE(Missions.AdvanceObjective("gone", 1));
}

TEST_F(MissionsTest, TwoDevicesAddTheirProgress) {
  MissionProgress local, cache, remote;
  // Only the local progress has a mission. The merged copy takes its goal of 10 from there.
  local.AttachMission(MakeMission<BreakElementsObjective>("m", 10, Nothing));
  const auto merge = [&](int one, int agreed, int other) {
    local.ObjectiveProgress = one;
    cache.ObjectiveProgress = agreed;
    remote.ObjectiveProgress = other;
    auto merged = local.Copy();
    merged->Merge(local, cache, remote);
    return merged->ObjectiveProgress;
  };
  // Gains on both sides are added to the agreed count: 5 + 2 + 1 = 8. In the second case 2 + 7 + 7
  // = 16 exceeds the goal and is cut to 10.
  EXPECT_EQ(merge(7, 5, 6), 8);
  EXPECT_EQ(merge(9, 2, 9), 10);
}

TEST_F(MissionsTest, LevelsCountMissionObjectives) {
  // Returns a lambda for MakeMission that makes the objective count the given set of elements.
  const auto colour = [](const char* key) { return [key](auto& wanted) { wanted.ElementSets = {key}; }; };
  MissionProgress& red =
      Offered.Add(MakeMission<BreakElementsObjective>("red", 100, colour("element_cell_tile!match_R")));
  MissionProgress& redIfWon =
      Offered.Add(MakeMission<BreakElementsObjective>("red-won", 100, [&](auto& wanted) {
        colour("element_cell_tile!match_R")(wanted);
        wanted.RequireLevelWin = true;
      }));
  MissionProgress& rockets = Offered.Add(MakeMission<FormPowerupsObjective>(
      "rockets", 100, [](auto& wanted) { wanted.ElementSetId = "element_cell_powerup_line-clear"; }));
  // Wants the same tiles as `red`, but its prerequisite names a level that isn't the one played,
  // so it has to stay at 0.
  MissionProgress& elsewhere =
      Offered.Add(MakeMission<BreakElementsObjective>("elsewhere", 100, [&](auto& wanted) {
        colour("element_cell_tile!match_R")(wanted);
        wanted.ProgressPrereqs = {std::make_shared<IsInLevelPrereq>("main_2_1_1")};
      }));
  MissionProgress& replay = Offered.Add(MakeMission<BreakElementsObjective>("replay", 100, [&](auto& wanted) {
    colour("element_cell_tile!match_R")(wanted);
    wanted.ExcludeLevelReplays = true;
  }));

  // Trackers are built for the missions active at this moment, so this has to follow the last Add.
  // The second callback picks the packages from which FindLosses can later read what the player
  // would lose.
  const auto missions = std::make_shared<MissionLevelObjectiveResponder>(
      Missions.BuildLevelObjectiveTrackers(true, false),
      [](const LevelSequence& sequence) { return sequence.Id() == KQLevelSession::SequencePostGame; },
      [](const BaseUpdatePackage& package) { return As<LimitReachedUpdate>(&package) != nullptr; });
  // The single move is used up by the swap, which brings about the LimitReachedUpdate. The
  // responder joins in `Prepare`, so it is there before the level starts.
  RulesLevel level({.Moves = 1, .Prepare = [&](LevelSession& session) { session.AddResponder(missions); }});
  level.Start();
  level.Show();
  // The swap completes a line of four.
  for (const int column : {0, 1, 3}) Repaint(*level.At(0, column).GetElement<Tile>(), "R");
  // Row 0 reads R R G R and the missing R lies in row 1 at column 2. Exchanging the two gives R R
  // R R.
  Repaint(*level.At(0, 2).GetElement<Tile>(), "G");
  Repaint(*level.At(1, 2).GetElement<Tile>(), "R");
  level.Swap({1, 2}, {0, 2});
  level.Show();

  const auto limits = level.Take<LimitReachedUpdate>();
  ASSERT_EQ(limits.size(), 1u);
  const auto losses = MissionLevelObjectiveResponder::FindLosses(*limits[0]);
  ASSERT_TRUE(losses);
  const auto& lost = losses->MissionSnapshotsByProvider.At("Story");
  ASSERT_EQ(lost.size(), 1u) << "only what needs the win is lost";
  EXPECT_EQ(lost[0].MissionUniqueId, "red-won");
  // Only a lower bound is fixed here. The checks below compare the missions with this same count,
  // however many tiles were broken.
  EXPECT_GE(lost[0].ObjectiveTrackedProgress, 3);

  EXPECT_EQ(red.ObjectiveProgress, 0) << "the level has no result yet";
  // A lost level still counts for missions that don't need the win, so `red` gets its tiles and
  // `redIfWon` gets none.
  missions->ProcessGameIsComplete(false);
  EXPECT_EQ(red.ObjectiveProgress, lost[0].ObjectiveTrackedProgress);
  EXPECT_GE(rockets.ObjectiveProgress, 1);
  for (const MissionProgress* other : {&redIfWon, &elsewhere, &replay}) {
    EXPECT_EQ(other->ObjectiveProgress, 0) << other->UniqueId();
  }
  // Processes the same trackers again, now as a win. From here on only `redIfWon` is looked at.
  missions->ProcessGameIsComplete(true);
  EXPECT_EQ(redIfWon.ObjectiveProgress, lost[0].ObjectiveTrackedProgress);
  // FindLosses goes by the present progress and not by DidComplete. The flag alone leaves the loss
  // in place, and only reaching 100 removes it from the same package.
  redIfWon.DidComplete = true;
  EXPECT_TRUE(MissionLevelObjectiveResponder::FindLosses(*limits[0])) << "an event's goal may be raised";
  redIfWon.ObjectiveProgress = 100;
  EXPECT_FALSE(MissionLevelObjectiveResponder::FindLosses(*limits[0]));
}

TEST_F(MissionsTest, AWonLevelCountsItsMovesCombosAndCustomers) {
  // The swap leaves nine of ten moves, more than the five wanted. They have to be counted before
  // the win turns them into powerups.
  MissionProgress& moves = Offered.Add(
      MakeMission<FinishLevelWithMovesObjective>("moves", 10, [](auto& wanted) { wanted.ReqMovesLeft = 5; }));
  const auto combo = [](const char* one, const char* other) {
    return [=](auto& wanted) {
      wanted.ElementSetId = one;
      wanted.ElementSetId2 = other;
    };
  };
  constexpr const char *line = "element_cell_powerup_line-clear",
                       *burst = "element_cell_powerup_double-burst-clear";
  // The same pair is wanted in both orders, and the one swap has to count for either.
  const MissionProgress* combos[] = {
      &Offered.Add(MakeMission<FormCombosObjective>("combo", 10, combo(line, burst))),
      &Offered.Add(MakeMission<FormCombosObjective>("same combo", 10, combo(burst, line)))};
  const auto customers = [](const char* name) { return [=](auto& wanted) { wanted.Customers = {name}; }; };
  // The empty name stands for any customer: Ann's leaving counts here but not for Bob.
  MissionProgress& anybody = Offered.Add(MakeMission<ServeCustomersObjective>("anybody", 10, customers("")));
  MissionProgress& bob = Offered.Add(MakeMission<ServeCustomersObjective>("Bob", 10, customers("Bob")));

  const auto missions = std::make_shared<MissionLevelObjectiveResponder>(
      Missions.BuildLevelObjectiveTrackers(false, false),
      [](const LevelSequence& sequence) { return sequence.Id() == KQLevelSession::SequencePostGame; },
      [](const BaseUpdatePackage&) { return false; });
  RulesLevel level({.Moves = 10, .Prepare = [&](LevelSession& session) { session.AddResponder(missions); }});
  level.Start();
  level.Show();
  const auto ann = std::make_shared<Customer>();
  ann->Name = "Ann";
  const auto leaving = std::make_shared<CustomerLeaveUpdatePackage>();
  leaving->Customer = ann;
  // Handed to the responder directly, so the level needs no customer of its own.
  missions->RespondToPackageContainer(leaving);
  level.Put<LineClearPowerup>(4, 4, "R");
  level.Put<DoubleBurstPowerup>(4, 5, "R");
  *level.Rules().IsWon = true;
  // The rules already say that the level is won, so this swap is enough for Show to end with
  // COMPLETE.
  level.Swap({4, 4}, {4, 5});
  ASSERT_EQ(level.Show(), "COMPLETE");
  missions->ProcessGameIsComplete(true);
  EXPECT_EQ(moves.ObjectiveProgress, 1) << "moves become powerups after the win";
  for (const MissionProgress* mission : combos)
    EXPECT_EQ(mission->ObjectiveProgress, 1) << mission->UniqueId();
  EXPECT_EQ(anybody.ObjectiveProgress, 1);
  EXPECT_EQ(bob.ObjectiveProgress, 0);
}

// The merge runs on a worker thread, but only the main thread may use the map.
TEST(MissionProgressTest, IsMergedWithoutAskingTheMap) {
  // Without the fixture no player or map is set up, and this objective would need the map to tell
  // its goal.
  MissionProgress progress;
  progress.AttachMission(MakeMission<CompleteWorldObjective>("world", 50, Nothing));
  progress.ObjectiveProgress = 3;
  // The target is also the local state. Its own 3 and nothing from the empty cache and remote have
  // to give 3 again.
  progress.Merge(progress, {}, {});
  EXPECT_EQ(progress.ObjectiveProgress, 3);
}

TEST_F(MissionsTest, TheMapAndFriendsCountToo) {
  const auto inFirstWorld = [](auto& wanted) { wanted.WorldId = 1; };
  // Copying the pointer keeps the objective alive after its temporary mission is gone.
  const auto half = MakeMission<CompleteWorldObjective>("half", 50, inFirstWorld)->Objective;
  const auto four = MakeMission<StarsInWorldObjective>("four", 4, inFirstWorld)->Objective;
  const auto all = MakeMission<StarsInWorldObjective>("all", 99, inFirstWorld)->Objective;
  // The 50 is a share and gives 15, half of the 30 stars in this world. A goal of 99 stars is cut
  // to those 30, as it could never be reached otherwise.
  EXPECT_EQ(half->GetProgressRequired(), 15);
  EXPECT_EQ(all->GetProgressRequired(), 30);
  EXPECT_FALSE(four->IsCompleted(0));
  Win("main_1_1", 1, 3);
  Win("main_1_2", 1, 1);
  // The stored progress passed in is 0, so the answer comes from the map: 3 + 1 stars reach four
  // but not 15.
  EXPECT_TRUE(four->IsCompleted(0));
  EXPECT_FALSE(half->IsCompleted(0));

  MissionProgress& sends = Offered.Add(MakeMission<AskOrSendLivesObjective>(
      "sends", 10, [](auto& wanted) { wanted.AskOrSendType = "SendLives"; }));
  MissionProgress& any = Offered.Add(MakeMission<AskOrSendLivesObjective>("any", 10, Nothing));
  // Three sent lives count for both missions. The two requests count only where no type is set,
  // which gives 3 and 3 + 2 = 5.
  Missions.UpdateSocialObjectives({SocialEventType::SendLives, 3});
  Missions.UpdateSocialObjectives({SocialEventType::AskForLives, 2});
  EXPECT_EQ(sends.ObjectiveProgress, 3);
  EXPECT_EQ(any.ObjectiveProgress, 5);
}
