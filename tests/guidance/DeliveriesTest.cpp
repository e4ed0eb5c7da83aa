/*
 * Drives a StoryMissionService through a delivery's life: unlocking, starting, advancing and
 * claiming tasks, running out of time, deprecation and merging the saves of two devices. The
 * fixture owns one `Save` that the service reads and writes by reference, so tests set up a state
 * there and look for the results there too. Progress mostly enters through the MissionLifecycle,
 * with which `Make` registers the service as a provider, and rewards come out in `Granted`.
 * Changes to `List`, `Settings` or `Data` have to come before `Make`, which hands them to the
 * content.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "SentEvents.h"
#include "TestContent.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/threading/TaskQueue.h"
#include "guidance/missions/KQMissionConfiguration.h"
#include "guidance/missions/MissionLevelObjectiveResponder.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/narrative/ChatPageNarrativeExtension.h"
#include "guidance/story/DeliveryAnalytics.h"
#include "guidance/story/StoryConverters.h"
#include "guidance/story/StoryMissionService.h"
#include "meta/PlayerWithMap.h"

namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

/// Records the rewards instead of granting them.
class Deliveries : public StoryMissionService {
 public:
  using StoryMissionService::AllowedStories;
  using StoryMissionService::Stories;
  // Refers to the fixture's save, so a test can assign a whole new state to it and the same
  // service goes on from there.
  StoryMissionSaveData& Save;
  // Ids in the order of granting. Repeats are kept, so a task paid twice shows up as an extra
  // entry.
  std::vector<std::string> Granted;
  /// The last box.
  std::string BoxId;

  explicit Deliveries(StoryMissionSaveData& save) : Save(save) {}
  StoryMissionSaveData& SaveData() const override { return Save; }
  // Asks `mayGrant` once and then records either the whole list or nothing. `onDone` runs in both
  // cases and before this returns, so a test needs no waiting after a claim.
  void GivePlayerRewards(const std::vector<RewardGrant>& rewards, std::function<bool()> mayGrant,
                         Action onDone) override {
    if (mayGrant()) {
      for (const RewardGrant& reward : rewards) {
        Granted.push_back(reward.Id);
        // A reward without a box keeps the id of the box before it.
        if (!reward.BoxId.empty()) BoxId = reward.BoxId;
      }
    }
    if (onDone) onDone();
  }
  /// Completes the current task and claims its reward.
  void FinishTask() {
    const auto task = GetActiveChainMission()->GetActiveMissionProgress();
    task->ForceObjectiveToComplete();
    // On a task short of its goal the claim below would grant nothing, so this failure points to
    // the cause.
    EXPECT_TRUE(WillShowClaimReward());
    ClaimDeliveryTaskRewards(nullptr);
  }
  // Watches the saved counter instead of counting tasks: after the last task the next delivery
  // becomes the active one, and one more FinishTask would already work on that. The limit of ten
  // rounds ends the loop if the counter never moves.
  void FinishDelivery() {
    const int before = Save.StoryMissionsSuccessfullyCompleted;
    constexpr int mostTasks = 10;
    for (int i = 0; i < mostTasks && Save.StoryMissionsSuccessfullyCompleted == before; ++i) FinishTask();
  }
};

/// Counts the calls of functions that may read the state of the game.
struct WatchedObjective : CopiedByValue<WatchedObjective, Objective> {
  static constexpr const char* CLASS_ID = "WatchedObjective";
  // Static, so that questions to copies of the objective count as well. A test sets it to zero
  // right before the part it watches.
  static inline int Questions = 0;
  WatchedObjective() : CopiedByValue(CLASS_ID) { ProgressRequired = 10; }
  // The comma expression counts the call first and then yields the stored number.
  int GetProgressRequired() const override { return ++Questions, ProgressRequired; }
  int GetProgressForDisplay(int progress) const override { return ++Questions, progress; }
};

/// Deliveries for a new player.
class DeliveriesTest : public PlayerWithMap {
 protected:
  // Registers the converters before a test body can call `Make`, whose profiles contain missions
  // with objectives and prerequisites.
  DeliveriesTest() {
    ProfileParser::AddConverter(KQMissionConfiguration::ObjectiveConverter());
    ProfileParser::AddConverter(KQMissionConfiguration::PrerequisiteConverter());
    ProfileParser::AddConverter(KQMissionConfiguration::MissionConverter());
    ProfileParser::AddConverters(StoryConverters::All());
  }
  // Registering the service as a provider comes last, as it needs both the lifecycle and the
  // service. Without it AdvanceObjective would find no task of a delivery. `Made` keeps the
  // service alive behind the returned reference.
  Deliveries& Make() {
    Content.Add<StoryMissionDataProfile>(Data).Add<StoryMissionListProfile>(List);
    Content.Add<StoryMissionSystemSettingsProfile>(Settings);
    Made.Set<MissionLifecycle>(std::make_shared<KQMissionLifecycle>());
    Deliveries& service = Made.Set<StoryMissionService>(std::make_shared<Deliveries>(Save));
    Services::Need<MissionLifecycle>().AddActiveMissionProvider(service);
    return service;
  }
  /// Starts the second delivery of a player who has completed the first.
  Deliveries& MakeBreakfast() {
    Deliveries& deliveries = Make();
    // Setting the flags by hand spares the test the levels to win and the opening delivery, which
    // would otherwise come first.
    Save.SystemIsAlreadyUnlocked = Save.HasSeenFirstMissionStory = true;
    deliveries.StartFreshStoryMission("pier-breakfast");
    return deliveries;
  }

  /// Call before `Make`.
  void Deprecate(const std::string& id) {
    // Edits the shipped data as text and puts the quoted id right behind the opening bracket. No
    // comma follows it, so the shipped list of deprecated ids has to be empty for the result to be
    // valid JSON.
    std::ifstream file(GAME_SOURCE_FOLDER "/data/LiveOps/Defaults/Defaults_Deliveries-Data.json");
    Data.assign(std::istreambuf_iterator<char>(file), {});
    const std::string list = R"("DeprecatedIds": [)";
    const size_t start = Data.find(list);
    // A failing ASSERT returns from the function it stands in, so this helper has to return void,
    // and the calling test goes on.
    ASSERT_NE(start, std::string::npos);
    Data.insert(start + list.size(), '"' + id + '"');
  }

  std::string Data, Settings;
  /// A subset of the shipped deliveries, so that a new shipped delivery doesn't change the random selection.
  std::string List =
      R"({"ClassId": "StoryMissionListProfile", "FirstStoryMissionUniqueID": "pier-opening",
          "ActiveStoryMissionUniqueIDs": ["pier-breakfast", "pier-fireworks", "pier-lighthouse", "hills-picnic"]})";
  TestContent Content;
  StoryMissionSaveData Save;
  // Declared after `Save` and therefore destroyed before it, because the service in here holds a
  // reference to the save.
  Services Made;
};

}  // namespace

// The loop tries to unlock with zero to three levels won and finds no delivery each time. After
// the fourth win the try is followed by a closed claim, and the fifth win opens that claim without
// another call to TryToUnlockSystem.
TEST_F(DeliveriesTest, ComeOneAfterTheOtherOnceThePlayerHasComeFarEnough) {
  Deliveries& deliveries = Make();
  for (int level = 1; level <= 4; ++level) {
    deliveries.TryToUnlockSystem();
    EXPECT_FALSE(deliveries.GetActiveChainMission()) << "the player still learns the game";
    Win("main_1_" + std::to_string(level));
  }
  deliveries.TryToUnlockSystem();
  EXPECT_FALSE(deliveries.WillShowClaimReward());
  Win("main_1_5");
  EXPECT_TRUE(deliveries.WillShowClaimReward()) << "the next level brings the first box";
  // `List` names five deliveries, but the world of hills-picnic isn't open to this player. Four
  // finished deliveries therefore use up the round, and the list is refreshed once to begin the
  // next.
  std::vector<std::string> had;
  for (int i = 0; i < 4; ++i) {
    had.push_back(deliveries.GetActiveChainMission()->GetStoryMissionId());
    deliveries.FinishDelivery();
  }
  // The first and the last place are fixed. The two deliveries between them may come in either
  // order, so the whole is compared without order.
  EXPECT_EQ(had.front(), "pier-opening");
  EXPECT_EQ(had.back(), "pier-lighthouse") << "of several the last one waits; later worlds are closed";
  EXPECT_THAT(had,
              UnorderedElementsAre("pier-opening", "pier-breakfast", "pier-fireworks", "pier-lighthouse"));
  EXPECT_TRUE(deliveries.GetActiveChainMission()) << "they begin anew";
  EXPECT_EQ(Save.NumberOfListRefreshes, 1);
  EXPECT_EQ(deliveries.Granted.front(), "mystery_bronze");
  EXPECT_TRUE(Save.Payments.Contains(deliveries.BoxId)) << "another device would open another box";
}

// The first task needs 40. With 39 the claim pays nothing, one more makes it 40, and the next
// claim pays the coin. The claim after that already meets the second task, which has no progress,
// so no second coin follows.
TEST_F(DeliveriesTest, ATaskThatIsDoneIsPaidOnceAndOnlyThePlayedOneMovesOn) {
  Deliveries& deliveries = MakeBreakfast();
  MissionLifecycle& missions = Services::Need<MissionLifecycle>();
  // Only the current task of a delivery is offered to the lifecycle. The second task is refused
  // here and accepted at the end, once the first has been claimed.
  EXPECT_FALSE(missions.AdvanceObjective("pier-breakfast-2", 1));
  EXPECT_TRUE(missions.AdvanceObjective("pier-breakfast-1", 39));
  deliveries.ClaimDeliveryTaskRewards(nullptr);
  EXPECT_TRUE(deliveries.Granted.empty());
  EXPECT_TRUE(missions.AdvanceObjective("pier-breakfast-1", 1));
  deliveries.ClaimDeliveryTaskRewards(nullptr);
  deliveries.ClaimDeliveryTaskRewards(nullptr);
  EXPECT_THAT(deliveries.Granted, ElementsAre("coin"));
  EXPECT_TRUE(missions.AdvanceObjective("pier-breakfast-2", 1));
}

TEST_F(DeliveriesTest, EndWhenTheirTimeIsOver) {
  Deliveries& deliveries = MakeBreakfast();
  // The end itself no longer belongs to the delivery: at 7,199,999 after the start it still runs,
  // at 7,200,000 it is over.
  Now += 7'200'000 - 1;
  EXPECT_FALSE(deliveries.IsStoryOutOfTime());
  EXPECT_TRUE(deliveries.IsCurrentStoryWithinEndingTime(3600));
  ++Now;
  EXPECT_TRUE(deliveries.IsStoryOutOfTime());
  // An expired delivery isn't offered to new levels any more, though GetActiveChainMission still
  // returns it until the player has chosen.
  EXPECT_TRUE(deliveries.GetAllActiveMissions().empty());

  auto choice = deliveries.GetOutOfTimeDisplayData();
  ASSERT_TRUE(choice);
  EXPECT_EQ(choice->CoinCost, 40);
  // Time passes while the choice is open. The extension counts from the moment of choosing, so the
  // new end is the later `Now` plus 10,800,000 and not the old end plus that amount.
  Now += 5000;
  const SentEvents sent({DeliveryAnalytics::Events::DeliveryTimerExtended});
  choice->ContinueChoice();
  ASSERT_EQ(sent.All().size(), 1u);
  // The event reports the added time in units a thousand times smaller than those of the save, so
  // 10,800,000 becomes 10,800,000,000.
  EXPECT_EQ(*sent.All()[0].Parameters.Get("delivery_added-duration").As<double>(), 10'800'000'000.0);
  EXPECT_EQ(deliveries.GetCurrentStoryFinishUnixTime(), Now + 10'800'000);
  Now += 10'800'000;
  // Giving up counts the delivery as ended but not completed, and the next one takes its place
  // with time of its own.
  deliveries.GetOutOfTimeDisplayData()->EndChoice(nullptr);
  EXPECT_EQ(Save.StoryMissionsEndedButNotCompleted, 1);
  EXPECT_EQ(deliveries.GetActiveChainMission()->GetStoryMissionId(), "pier-fireworks");
  EXPECT_FALSE(deliveries.IsStoryOutOfTime());
}

TEST_F(DeliveriesTest, ALevelThatBeganInTimeCountsThoughTheTimeRanOutMeanwhile) {
  Deliveries& deliveries = MakeBreakfast();
  MissionLifecycle& missions = Services::Need<MissionLifecycle>();
  // No level is played here, so the responder gets no callbacks and the test reports the results
  // by hand. The trackers are collected while the delivery still runs, and that is what makes them
  // count later.
  MissionLevelObjectiveResponder level(missions.BuildLevelObjectiveTrackers(false, false), nullptr, nullptr);
  ASSERT_EQ(level.Trackers.size(), 1u);
  Now += 7'200'000;
  // A level that begins now gets no tracker, while the one collected earlier stays usable.
  EXPECT_TRUE(missions.BuildLevelObjectiveTrackers(false, false).empty());
  level.Trackers[0]->TrackedProgress = 33;
  level.ProcessGameIsComplete(true);
  EXPECT_EQ(deliveries.GetActiveChainMission()->GetActiveMissionProgress()->ObjectiveProgress, 33);
  EXPECT_TRUE(deliveries.IsStoryOutOfTime());

  // Processing adds the tracked progress to what is stored: 33 + 7 = 40, which completes the task.
  // A completed task lifts the time limit, so its reward can still be claimed.
  level.Trackers[0]->TrackedProgress = 7;
  level.ProcessGameIsComplete(true);
  EXPECT_FALSE(deliveries.IsStoryOutOfTime()) << "nobody has to buy time for what is done";
  deliveries.ClaimDeliveryTaskRewards(nullptr);
  EXPECT_THAT(deliveries.Granted, ElementsAre("coin"));
}

TEST_F(DeliveriesTest, AnalyticsReportProgressOnlyAfterALevelThatAdvancedTheTask) {
  MakeBreakfast();
  MissionLifecycle& missions = Services::Need<MissionLifecycle>();
  const SentEvents sent({"mission_progress-update", "delivery_progress-update"});
  // Levels 1 to 4 advance nothing and send nothing. Level 5 adds 10 and brings two events. Level 6
  // must add none, so the progress of level 5 isn't reported again.
  for (int level = 1; level <= 6; ++level) {
    if (level == 5) missions.AdvanceObjective("pier-breakfast-1", 10);
    missions.AfterLevel();
    const size_t expected = level < 5 ? 0 : 2;
    EXPECT_EQ(sent.All().size(), expected) << "after level " << level;
  }
}

TEST_F(DeliveriesTest, AnalyticsGetADifferentAttemptIdForEachPlayer) {
  const Deliveries& deliveries = MakeBreakfast();
  const auto attempt = [&] {
    return TextOf(deliveries.MakeAnalyticsParametersForStoryMission(*Save.CurrentProgress)
                      .Get(DeliveryAnalytics::Parameters::DeliveryAttemptId));
  };
  const std::string first = attempt();
  EXPECT_EQ(first.size(), 8u);
  // Only the player of the account changes between the two calls, while the attempt in the save
  // stays as it is.
  Account.Player = Player().NewPlayer("offline");
  EXPECT_NE(attempt(), first);
}

// The system is unlocked, so a delivery could start, but the getters may only read. Both must
// leave CurrentProgress null.
TEST_F(DeliveriesTest, AQuestionStartsNone) {
  Deliveries& deliveries = Make();
  Save.SystemIsAlreadyUnlocked = true;
  EXPECT_TRUE(deliveries.GetAllActiveMissions().empty());
  EXPECT_FALSE(deliveries.GetActiveChainMission());
  EXPECT_FALSE(Save.CurrentProgress);
}

TEST_F(DeliveriesTest, WithNothingToOfferTheDocumentRests) {
  List = R"({"ClassId": "StoryMissionListProfile"})";
  Settings = R"({"ClassId": "StoryMissionSystemSettingsProfile"})";
  Deliveries& deliveries = Make();
  deliveries.TryToUnlockSystem();
  // A failed start must not touch the save. If each try refreshed the list, the counter would
  // stand at 600 here and the document would change in every frame.
  for (int frame = 0; frame < 600; ++frame) EXPECT_FALSE(deliveries.StartFreshStoryMission());
  EXPECT_EQ(Save.NumberOfListRefreshes, 0);
}

TEST_F(DeliveriesTest, ADeprecatedDeliveryEndsAfterAnEarnedReward) {
  Deprecate("pier-breakfast");
  Deliveries& deliveries = MakeBreakfast();
  // The delivery is deprecated but its task is already done, so a reward is owed when Initialize
  // runs.
  deliveries.GetActiveChainMission()->GetActiveMissionProgress()->ForceObjectiveToComplete();
  deliveries.Initialize();
  // Runs what waits in the TaskQueue, since no main loop does so in a test.
  const auto runFrame = [] {
    for (const auto& task : TaskQueue::GetTasksToExecute()) task();
  };
  // This frame must leave the delivery in place, or the claim below would find no coin to pay.
  // With the reward claimed, the next frame may replace the delivery.
  runFrame();
  deliveries.ClaimDeliveryTaskRewards(nullptr);
  EXPECT_THAT(deliveries.Granted, ElementsAre("coin"));
  runFrame();
  EXPECT_NE(deliveries.GetActiveChainMission()->GetStoryMissionId(), "pier-breakfast");
}

TEST_F(DeliveriesTest, ADeprecatedFirstDeliveryIsNotStarted) {
  Deprecate("pier-opening");
  Deliveries& deliveries = Make();
  Save.SystemIsAlreadyUnlocked = true;
  // HasSeenFirstMissionStory isn't set, so pier-opening would be next. The start has to pass over
  // it and still succeed with another delivery.
  EXPECT_TRUE(deliveries.StartFreshStoryMission());
  EXPECT_NE(deliveries.GetActiveChainMission()->GetStoryMissionId(), "pier-opening");
}

TEST_F(DeliveriesTest, AreKeptOverARestartAndMergedBetweenTwoDevices) {
  Deliveries& deliveries = MakeBreakfast();
  Services::Need<MissionLifecycle>().AdvanceObjective("pier-breakfast-1", 10);
  const auto kept = JsonHelper::DeserializeObject<StoryMissionSaveData>(JsonHelper::SerializeObject(Save));
  ASSERT_TRUE(kept && kept->CurrentProgress);
  EXPECT_TRUE(kept->IsEqual(&Save));
  // The mission itself has to survive the round trip and not just its count, as the goal and the
  // objective's class are read from it.
  const auto& task = *kept->CurrentProgress->GetActiveMissionProgress();
  EXPECT_EQ(task.GetRequiredProgress(), 40);
  EXPECT_EQ(task.GetObjectiveTypeName(), "BreakElementsObjective");

  // Two devices continue from the same state.
  const auto other = kept->Copy(), merged = kept->Copy();
  other->CurrentProgress->GetActiveMissionProgress()->ObjectiveProgress = 15;
  Services::Need<MissionLifecycle>().AdvanceObjective("pier-breakfast-1", 7);
  // The arguments are this device, the last agreed state and the other device. Both gains are
  // added to the agreed 10: this device has 17 and so gained 7, the other has 15 and gained 5,
  // which makes 22.
  merged->Merge(Save, *kept, *other);
  EXPECT_EQ(merged->CurrentProgress->GetActiveMissionProgress()->ObjectiveProgress, 22);

  // The first device completes the delivery, which also ends the attempt on the second.
  deliveries.FinishDelivery();
  // The roles are swapped: the device still at pier-breakfast is now the local one, and `Save`,
  // which has moved on to pier-fireworks, is the remote one. The finished delivery must not come
  // back with its 15.
  merged->Merge(*other, *kept, Save);
  EXPECT_EQ(merged->CurrentProgress->GetStoryMissionId(), "pier-fireworks");

  // Both devices start the same delivery independently.
  const auto before = Save.Copy();
  const auto begin = [&](int berries) {
    // Going back to the common state makes the second start independent of the first.
    Save = *before;
    deliveries.StartFreshStoryMission("pier-breakfast");
    Services::Need<MissionLifecycle>().AdvanceObjective("pier-breakfast-1", berries);
    return Save.Copy();
  };
  const auto here = begin(3), there = begin(4);
  // The agreed state knows neither start, so there is no earlier progress to subtract: 3 + 4 = 7.
  merged->Merge(*here, *before, *there);
  EXPECT_EQ(merged->CurrentProgress->GetActiveMissionProgress()->ObjectiveProgress, 7);
}

// Merges run on a worker thread while the player and the map change, so they may use only stored counts.
TEST_F(DeliveriesTest, AreMergedByStoredCountsAlone) {
  Deliveries& deliveries = MakeBreakfast();
  const auto before = Save.Copy();
  const auto play = [&](const char* story, int progress) {
    Save = *before;
    deliveries.StartFreshStoryMission(story);
    const auto task = deliveries.GetActiveChainMission()->GetActiveMissionProgress();
    // Replaces the mission with a changed copy instead of changing it in place, so that anything
    // else that points to it keeps its own objective.
    const auto mission = task->MissionData->Copy();
    mission->Objective = std::make_shared<WatchedObjective>();
    task->MissionData = mission;
    task->ObjectiveProgress = progress;
    return Save.Copy();
  };
  const auto here = play("pier-fireworks", 3), there = play("pier-lighthouse", 7), merged = there->Copy();
  // Starting and copying may have asked already, so the count begins anew right before the merge.
  WatchedObjective::Questions = 0;
  merged->Merge(*here, *before, *there);
  EXPECT_EQ(WatchedObjective::Questions, 0);
  // Both tasks have a goal of 10, and the delivery with 7 is kept over the one with 3.
  EXPECT_EQ(merged->CurrentProgress->GetStoryMissionId(), "pier-lighthouse");
}

TEST_F(DeliveriesTest, PayATaskOnceThoughAMergeDroppedTheDelivery) {
  Deliveries& deliveries = MakeBreakfast();
  const auto before = Save.Copy();
  deliveries.FinishTask();
  // Holds pier-breakfast with its first task paid. The merge below drops this progress, but the
  // record in `Payments` has to survive.
  const auto here = Save.Copy();
  // The other device has progressed further with a different delivery.
  Save = *before;
  deliveries.StartFreshStoryMission("pier-fireworks");
  deliveries.FinishTask();
  deliveries.GetActiveChainMission()->GetActiveMissionProgress()->ForceObjectiveToComplete();
  const auto there = Save.Copy();
  Save.Merge(*here, *before, *there);
  EXPECT_EQ(deliveries.GetActiveChainMission()->GetStoryMissionId(), "pier-fireworks");
  deliveries.FinishDelivery();
  // The dropped delivery returns, but at its second task, since the merged payments show that the
  // first one was paid.
  EXPECT_EQ(deliveries.GetActiveChainMission()->GetActiveMissionProgress()->UniqueId(), "pier-breakfast-2");
  const std::string attempt = Save.CurrentProgress->GeneratedAttemptId;
  deliveries.FinishDelivery();
  // `Payments` holds an id once while `Granted` keeps repeats, so a second payment of the same
  // task would make `Granted` longer.
  const size_t tasks = Save.Payments.size();
  EXPECT_EQ(deliveries.Granted.size(), tasks) << "a task was paid twice";

  // The merge has dropped the delivery after its last task was paid.
  auto payments = Save.Payments;
  for (const std::string& id : payments.Keys()) {
    // The ids of payments begin with the id of their attempt, so only those of pier-breakfast
    // stay.
    if (!id.starts_with(attempt)) payments.Remove(id);
  }
  Save = *before;
  Save.Payments = payments;
  Save.CurrentProgress = nullptr;
  // With pier-fireworks marked as seen, the next start chooses pier-breakfast.
  Save.RecentlySeenMissionStoryIds = {"pier-fireworks"};
  deliveries.StartFreshStoryMission();
  EXPECT_EQ(Save.CurrentProgress->GetStoryMissionId(), "pier-breakfast");
  // All tasks of the chosen delivery are already paid, so there is nothing to claim and nothing to
  // play. The service has to move on to another delivery by itself.
  EXPECT_FALSE(deliveries.WillShowClaimReward());
  ASSERT_TRUE(deliveries.GetActiveChainMission()) << "no delivery would ever start again";
  EXPECT_NE(deliveries.GetActiveChainMission()->GetStoryMissionId(), "pier-breakfast");
}

TEST_F(DeliveriesTest, BeginWithTheFirstTaskWhenForced) {
  Deliveries& deliveries = MakeBreakfast();
  deliveries.FinishTask();
  // An explicit id starts from the beginning, although the first task has just been paid.
  deliveries.StartFreshStoryMission("pier-breakfast");
  EXPECT_EQ(deliveries.GetActiveChainMission()->IndexOfActiveMission(), 0);
}

TEST_F(DeliveriesTest, ThatAreShippedAreWholeInEveryLanguage) {
  // Drops the subset from the fixture, so the shipped list is checked.
  List.clear();
  const Deliveries& deliveries = Make();
  std::vector<OrderedMap<std::string, std::string>> languages;
  for (const char* language : {"English", "German"}) {
    std::ifstream file(
        fmt::format("{}/data/Localizations/{}/{}.json", GAME_SOURCE_FOLDER, language, language));
    const std::string text(std::istreambuf_iterator<char>(file), {});
    languages.push_back(*ReadProfile<OrderedMap<std::string, std::string>>(text, {}));
  }
  const auto expectText = [&](const LocalizedText& text) {
    // DefaultTitle serves as the key into the language files, so a text has to exist in both of
    // them.
    for (const auto& language : languages) {
      EXPECT_TRUE(language.Contains(text.DefaultTitle)) << text.DefaultTitle;
    }
  };
  auto listed = deliveries.AllowedStories().ActiveStoryMissionUniqueIDs;
  ASSERT_FALSE(listed.empty());
  // The first delivery is named in a field of its own, so it joins the others before the
  // comparison. That comparison works both ways: a listed delivery without data fails just like
  // data that isn't listed.
  listed.push_back(deliveries.AllowedStories().FirstStoryMissionUniqueID);
  EXPECT_THAT(deliveries.Stories().StoryMissionsByUniqueID.Keys(), testing::UnorderedElementsAreArray(listed))
      << "what Defaults_Deliveries-List.json doesn't name is never offered";
  for (const std::string& id : listed) {
    const auto delivery =
        std::dynamic_pointer_cast<const ChainMission>(deliveries.Stories().GetMissionStoryFromId(id));
    ASSERT_TRUE(delivery && delivery->IsValid()) << id;
    expectText(delivery->DisplayTitle);
    for (const NarrativeMission& task : delivery->NarrativeMissions) {
      ASSERT_TRUE(task.Mission && task.Mission->Objective) << id;
      expectText(task.Mission->DisplayText);
      if (dynamic_cast<const LevelObjective*>(task.Mission->Objective.get()))
        expectText({task.Mission->Objective->GetDescriptionKey(), true});
      expectText(task.Thanks);
      // Ends the test before `Steps[0]` is read from a missing or empty intro.
      ASSERT_TRUE(task.NarrativeIntro && task.NarrativeIntro->Steps.size() == 1);
      const auto page = task.NarrativeIntro->Steps[0]->GetExtensionType<ChatPageNarrativeExtension>();
      ASSERT_TRUE(page) << task.Mission->UniqueID;
      EXPECT_THAT(page->ChatDataInOrder.size(), testing::AllOf(testing::Ge(1u), testing::Le(3u)));
      for (const ChatViewData& chat : page->ChatDataInOrder) expectText(chat.Text);
    }
  }
}
