/*
 * Drives the live event manager with a clock moved by hand, event files held in memory and
 * messages delivered as raw text, then checks what runs, what is shown and what is paid. Deliver
 * puts a message in the queue, and Flush takes it from there to start its event and show its
 * prompt. Wait moves the clock and polls once, which ends events that are over and pays mission
 * rewards that were earned but not taken. Calling AsyncInitialize again on the same object stands
 * for a restart of the game. The last two tests check a merge of event records and the reading of
 * message dates directly.
 */
#include <gmock/gmock.h>

#include "NoFriends.h"
#include "SentEvents.h"
#include "TestContent.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/values/TimeUtils.h"
#include "guidance/missions/KQMissionConfiguration.h"
#include "guidance/missions/MissionLifecycle.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/KQLiveOpsConfig.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/events/LiveOpsMissionService.h"
#include "liveops/events/MessageDate.h"
#include "liveops/events/MissionLiveOps.h"
#include "liveops/events/SagaMapBadgesManager.h"
#include "meta/account/AccountData.h"
#include "meta/account/PlayerDeltaMerge.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardableItemSettings.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Times are in milliseconds. An hour is far longer than the five-minute timers used below, so a
// single Wait(Hour) takes such an event past its end.
constexpr int64_t Second = 1000, Hour = 3600 * Second;

/// Event manager whose files and records are controlled by the test.
class TestEvents : public LiveOpsManager {
 public:
  // Event files by event id. An id that isn't in here reads as a file that hasn't been downloaded.
  OrderedMap<std::string, std::string> Files;
  LiveOpsTrackingData Player;
  LiveOpsQueueData Messages;
  /// The prompts that have been shown.
  std::vector<std::string> Shown;
  std::shared_ptr<LiveOpsPrompt> LastPrompt;

  // Only queues the message. Its event doesn't start and nothing is shown until Flush.
  void Deliver(const std::string& text) { Queue(*LiveOpsInputData::MakeFromRawMessage(text)); }
  // Lists the queued messages only. Those that wait for content are in DelayedInputMessages, and
  // prizes still to be announced are in UnannouncedPrizes.
  std::vector<std::string> Waiting() const {
    std::vector<std::string> keys;
    for (const auto& message : Messages.QueuedInputMessages) keys.push_back(message.MessageKey);
    return keys;
  }
  bool IsInLevel = false;
  bool HasContent = true;
  // Looks at the player's record alone, so an event whose file is missing still counts as running.
  bool IsRunning(const std::string& event) const { return Player.ActiveEvents.Contains(event); }

 protected:
  // The manager changes its records through these const methods, hence the cast. It is well
  // defined as long as no TestEvents object is itself declared const.
  LiveOpsTrackingData& ActiveData() const override { return const_cast<LiveOpsTrackingData&>(Player); }
  LiveOpsQueueData& QueuedData() const override { return const_cast<LiveOpsQueueData&>(Messages); }
  // Nothing needs to be written, since Messages outlives a simulated restart of the same object.
  void KeepQueue() override {}
  bool IsLevelRunning() const override { return IsInLevel; }
  bool DidReadEvent(const LiveOpsEventProfile&) const override { return HasContent; }
  std::optional<std::string> ReadEvent(const std::string& id) override {
    const std::string* text = Files.Find(id);
    return text ? std::optional(*text) : std::nullopt;
  }
  // Counts as shown at once, but the prompt is neither closed nor claimed. A test has to do that
  // itself through DidClose, DidClaimRewards or a button's action, and until then the prompt is
  // like one left open on the screen.
  bool ShowMessagePopup(const LiveOpsEventTracker& tracker,
                        const std::shared_ptr<LiveOpsPrompt>& prompt) override {
    Shown.push_back(tracker.Id.Key);
    LastPrompt = prompt;
    return true;
  }
};

/// An event with two rewards, of 1 and 2 coins.
const std::string Hunt = R"({"AllowSilencing": true, "PromptsById": {
      "progress": {"DefaultPrompt": {"ClassId": "MissionProgressLiveOpsPrompt"}},
      "reward": {"DefaultPrompt": {"ClassId": "RewardLiveOpsPrompt"}}},
    "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 1, "DurationMinutes": 5}},
      {"DefaultExtension": {"ClassId": "MissionLiveOpsExtension",
        "EventMission": {"UniqueID": "EVENT-hunt-1", "Objective": {"ClassId": "BreakElementsObjective", "ProgressRequired": 20}},
        "Tiers": [{"ProgressRequired": 10, "RewardMessagePromptId": "reward",
            "Reward": {"ClassId": "RewardLiveOpsExtension", "Rewards": [{"Id": "coin", "Amount": 1}]}},
          {"ProgressRequired": 20, "RewardMessagePromptId": "reward",
            "Reward": {"ClassId": "RewardLiveOpsExtension", "Rewards": [{"Id": "coin", "Amount": 2}]}}]}}]})";

// A social service whose login state a test can switch while an event is running.
struct Friends : NoFriends {
  bool IsConnected = false;
  bool IsLoggedIntoFacebook() const override { return IsConnected; }
};

/// Counts the rewards instead of granting them.
struct Purse : RewardablesModule {
  int Coins = 0;
  std::vector<std::string> GetAllPossibleRewardables() const override { return {"coin"}; }
  bool DoesSupportRewardable(const std::string& id) const override { return id == "coin"; }
  // Finishes before it returns, so Coins can be compared right after the call that grants a
  // reward.
  bool Reward(const RewardGrant& reward, const std::string&, std::function<void()> onDone) override {
    Coins += reward.Amount;
    onDone();
    return true;
  }
};

// Gives each test a new manager, new services and the same starting time. The order of the members
// matters: Events is created inside Made, so Made has to be declared before it.
class EventsTest : public testing::Test {
 protected:
  EventsTest() {
    // The converters turn a ClassId in the JSON into a class, so they must be registered before
    // the first event file is read.
    ProfileParser::AddConverters(KQLiveOpsConfig().Converters());
    ProfileParser::AddConverters(
        {KQMissionConfiguration::ObjectiveConverter(), KQMissionConfiguration::PrerequisiteConverter()});
    // Now is static and keeps its value from the test before, so it has to be set again here.
    Now = 1'700'000'000'000;
    // The source is a plain function pointer, so the lambda can't capture anything, and Now has to
    // be static for it to be read. The old source is kept because the destructor must put it back,
    // or later tests would run on this clock.
    _source = TimeUtils::Source.exchange(+[] { return Now; });
    Made.Set(std::make_shared<LiveOpsMissionService>(Events));
  }
  ~EventsTest() override { TimeUtils::Source = _source; }
  // However long the jump, the manager is polled only once, at the new time. Tests that need an
  // event to pass through two polls therefore call this twice.
  void Wait(int64_t milliseconds) {
    Now += milliseconds;
    Events.UpdateAllEvents();
  }
  /// An event with a text prompt "promo" and this timer.
  static std::string EventWith(const std::string& timer, const std::string& more = "") {
    // The timer is pasted into the extension's object as bare JSON members. The second argument
    // follows a finished array element, so unless it is empty it must begin with a comma.
    return R"({"PromptsById": {"promo": {"DefaultPrompt": {"ClassId": "SimpleLiveOpsPrompt"}}},
      "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", )" +
           timer + "}}" + more + "]}";
  }

  static inline int64_t Now = 0;
  SentEvents Sent{{"message_received", "messages_view", "messages_failed"}};
  TestContent Content;
  Services Made;
  TestEvents& Events = Made.Set<LiveOpsManager>(std::make_shared<TestEvents>());

 private:
  int64_t (*_source)();
};

}  // namespace

// Follows one event through its life: started with an end date, shown again, ended by a message,
// and then refused because the end time in its file has long passed.
TEST_F(EventsTest, AMessageStartsItsEventWhichEndsWhenTheMessageSays) {
  Events.Files.Set("summer", EventWith(R"("Type": 3, "EndTime": 1)"));
  // The blanks around the semicolon and the newline at the end must not disturb the reading. The
  // second message has the same key but no date. The two become one waiting message, and the date
  // of the first stays.
  Events.Deliver("B_summer_promo ; 01-02-2031 10:30 Z\n");
  Events.Deliver("B_summer_promo");
  // A flush for another moment of the game must leave this message in the queue. Only the flush
  // with the empty name shows it.
  Events.Flush("level-replay");
  EXPECT_THAT(Events.Waiting(), ElementsAre("B_summer_promo"));
  Events.Flush("");
  EXPECT_THAT(Events.Shown, ElementsAre("B_summer_promo"));
  const auto record = Events.Player.ActiveEvents.Get("summer");
  ASSERT_TRUE(record);
  EXPECT_EQ(record->Key, "B_summer");
  EXPECT_EQ(record->OverrideEndTime, 1925116200000);
  // The file's own end time of 1 has passed long ago, so the event can only be running because the
  // message's date overrides it.
  Wait(Hour);
  EXPECT_TRUE(Events.IsRunning("summer"));

  Events.Deliver("B_summer_promo");
  Events.Flush("");
  EXPECT_EQ(Events.Shown.size(), 2);
  EXPECT_EQ(Events.Player.SeenKeys.size(), 2);
  // IGNORE removes the override, so the file's end time applies again and the next poll ends the
  // event. Nothing is shown for this message, as the count of 2 at the end confirms.
  Events.Deliver("B_summer_promo;IGNORE");
  Events.Flush("");
  EXPECT_EQ(record->OverrideEndTime, 0);
  Wait(Second);
  EXPECT_FALSE(Events.IsRunning("summer"));
  // The record is a shared pointer, so its id can still be read after the event has left the
  // active ones.
  EXPECT_THAT(Events.Player.InvalidatedUniqueIds, ElementsAre(record->UniqueId));

  // Without a date of its own this message can't bring the event back. It has to be reported as
  // failed, with its text, instead of being shown.
  Events.Deliver("B_summer_promo");
  Events.Flush("");
  EXPECT_EQ(Sent.All().back().EventKey, "messages_failed");
  EXPECT_EQ(*Sent.All().back().Parameters.Get("error-code").As<std::string>(), "Failed to Start");
  EXPECT_EQ(*Sent.All().back().Parameters.Get("data").As<std::string>(), "B_summer_promo");
  EXPECT_EQ(Events.Shown.size(), 2);
}

TEST_F(EventsTest, ANewEndReplacesThatOfAWaitingMessage) {
  Events.Files.Set("summer", EventWith(R"("Type": 3)"));
  const std::string message = "Default_summer_promo";
  // The player is in a level.
  Events.Deliver(message + "; 01-02-2031 10:30 Z");
  Events.Deliver(message + "; 01-02-2030 10:30 Z");
  EXPECT_THAT(Events.Waiting(), ElementsAre(message));
  Events.Flush("");
  ASSERT_TRUE(Events.IsRunning("summer"));
  EXPECT_EQ(Events.Player.ActiveEvents.At("summer")->OverrideEndTime, 1893580200000);

  // The date is in the past for a clock that starts in 2023, so this message ends the running
  // event instead of extending it.
  Events.Deliver(message + "; 01-02-2020 10:30 Z");
  Events.Flush("");
  EXPECT_EQ(Events.Shown.size(), 1u) << "a message that ends its event has nothing to show";
  Wait(Second);
  EXPECT_FALSE(Events.IsRunning("summer"));
}

TEST_F(EventsTest, AnEndedEventStartsAgainUnlessPlayersMaySeeItOnce) {
  for (const bool isForOnce : {false, true}) {
    const std::string id = isForOnce ? "once" : "often", message = "Default_" + id + "_promo";
    // The braces at the end are the only ones in the text, as fmt would read others as
    // placeholders. A bool is written as true or false, which is valid JSON.
    Events.Files.Set(id, EventWith(fmt::format(R"("Type": 1, "DurationMinutes": 5,
        "OnlyAllowPremiumTimerToBeSeenOnce": {})",
                                               isForOnce)));
    Events.Deliver(message);
    Events.Flush("");
    ASSERT_TRUE(Events.IsRunning(id));
    Wait(Hour);
    ASSERT_FALSE(Events.IsRunning(id));
    // The event has ended in both passes, and the same message arrives again. Only the event that
    // players may see once must refuse to start.
    Events.Deliver(message);
    Events.Flush("");
    EXPECT_EQ(Events.IsRunning(id), !isForOnce);
  }
}

TEST_F(EventsTest, MessagesWaitForMissingContent) {
  // There is no file for this event yet, so the flush moves the message to the delayed ones
  // instead of dropping it.
  Events.Deliver("Default_late_promo");
  Events.Flush("");
  Events.IsContentUpToDate = [] { return false; };
  Events.ApplyDownloadedContent(false, nullptr);
  Events.Flush("");
  EXPECT_EQ(Events.Messages.DelayedInputMessages.size(), 1) << "the download has failed";
  Events.IsContentUpToDate = nullptr;
  // Having the file isn't enough. The message stays delayed until ApplyDownloadedContent reports a
  // change, so that events don't start from content that isn't installed yet.
  Events.Files.Set("late", EventWith(R"("Type": 0)"));
  Events.Flush("");
  EXPECT_THAT(Events.Shown, IsEmpty());
  Events.ApplyDownloadedContent(true, nullptr);
  Events.Flush("");
  EXPECT_THAT(Events.Shown, ElementsAre("Default_late_promo"));

  // The game ended after the installation, but before the next flush. The next run installs nothing new.
  TestEvents next;
  next.Files = Events.Files;
  next.Messages.DelayedInputMessages = {{"Default_late_promo", ""}};
  next.AsyncInitialize(nullptr);
  // Nothing has changed in this run, but the delayed message was restored from the run before. The
  // first report after a start must release it anyway, or it would wait until some later download.
  next.ApplyDownloadedContent(false, nullptr);
  next.Flush("");
  EXPECT_THAT(next.Shown, ElementsAre("Default_late_promo"));

  // Simulates the same player on a newly installed device.
  Events.ResetCache();
  Events.Files.Clear();
  TestEvents fresh;
  // Only the player's record moves to the new device, while its Files are empty. The event is
  // known to be active, but what it consists of isn't.
  fresh.Player = Events.Player;
  // The clock is moved directly because Wait would poll Events and not this second manager.
  Now += Second;
  fresh.UpdateAllEvents();
  EXPECT_TRUE(fresh.IsRunning("late"));
  fresh.ApplyDownloadedContent(true, nullptr);
  Now += Second;
  fresh.UpdateAllEvents();
  EXPECT_TRUE(fresh.IsRunning("late"));
  for (const bool isComplete : {false, true}) {
    // While false, the file may be in a bundle that only the player's other device can use.
    fresh.IsContentComplete = [isComplete] { return isComplete; };
    // Reporting new content isn't proof that an event was withdrawn. The record may be dropped
    // only when the content is also complete and the file is still missing.
    fresh.ApplyDownloadedContent(true, nullptr);
    fresh.Flush("");
    Now += Second;
    fresh.UpdateAllEvents();
    EXPECT_EQ(fresh.IsRunning("late"), !isComplete);
  }
}

TEST_F(EventsTest, AGiftIsGrantedOnceWheneverTheGameEnds) {
  Events.Files.Set("gift", R"({"PromptsById": {"take": {"DefaultPrompt": {"ClassId": "RewardLiveOpsPrompt"}}},
    "Extensions": [{"DefaultExtension": {"ClassId": "RewardLiveOpsExtension",
      "Rewards": [{"Id": "coin", "Amount": 5}]}},
      {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 1, "DurationMinutes": 5}}]})");
  Provided<RewardablesManager> rewards;
  const auto purse = std::make_shared<Purse>();
  rewards.AddModule(purse);
  const LiveOpsEventIdentifier id("A_gift_take");
  // The key has three parts: a prefix, the event and the prompt. This one starts "gift" and asks
  // for its prompt "take".
  Events.Deliver("A_gift_take");
  Events.Flush("");
  // The gift is paid when the message is flushed, not when the player confirms it. What remains
  // open is only telling him about it, which is why the restart below shows the prompt again while
  // the coins stay at 5.
  EXPECT_EQ(purse->Coins, 5);
  EXPECT_EQ(Events.Shown.size(), 1u);
  // The game was killed while the prompt was open, and the event has ended meanwhile.
  Events.AsyncInitialize(nullptr);
  Wait(Hour);
  EXPECT_FALSE(Events.IsRunning("gift"));
  EXPECT_TRUE(Events.HasPendingMessages());
  Events.Flush("");
  EXPECT_EQ(Events.Shown.size(), 2u) << "the player hasn't been told yet";
  Events.DidClaimRewards(id);
  EXPECT_FALSE(Events.HasPendingMessages());
  EXPECT_EQ(purse->Coins, 5);

  // The next run of the event gives the next gift, whose message is shown once.
  for (int i = 0; i < 2; ++i) {
    // The first pass starts a new run of the event, which pays 5 more coins and shows its prompt.
    // The second pass meets that same run, so the coins stay at 10 and the prompts at 3.
    Events.Deliver("A_gift_take");
    Events.Flush("");
    Events.DidClaimRewards(id);
    EXPECT_FALSE(Events.ShowActiveEventMessage(id));
    EXPECT_EQ(purse->Coins, 10);
    EXPECT_EQ(Events.Shown.size(), 3u);
  }

  // The gift after that arrives before the previous event has ended on this device.
  Events.IsInLevel = true;
  // The event's five minutes pass during a level, where the poll doesn't end it. The next message
  // therefore arrives while the old run is still recorded as active.
  Wait(Hour);
  Events.Deliver("A_gift_take");
  Events.IsInLevel = false;
  // The first poll after a level still leaves the event alone, and the second ends it. The waiting
  // message must not be used up by the old run: the flush starts a new one, and its gift brings
  // the coins from 10 to 15.
  Wait(Second);
  Wait(Second);
  EXPECT_FALSE(Events.IsRunning("gift"));
  Events.Flush("");
  EXPECT_TRUE(Events.IsRunning("gift"));
  EXPECT_EQ(purse->Coins, 15);
}

TEST_F(EventsTest, AMessageWithoutACloseButtonGivesItsReward) {
  Events.Files.Set("update",
                   R"({"PromptsById": {"now": {"DefaultPrompt": {"ClassId": "NonCloseableLiveOpsPrompt",
      "Title": {"Text": {"DefaultTitle": "Update"}}, "Buttons": [{"Action": {"ClassId": "RewardLiveOpsPromptAction"}}]}}},
    "Extensions": [{"DefaultExtension": {"ClassId": "RewardLiveOpsExtension", "Rewards": [{"Id": "coin", "Amount": 5}]}}]})");
  Provided<RewardablesManager> rewards;
  const auto purse = std::make_shared<Purse>();
  rewards.AddModule(purse);
  Events.Deliver("A_update_now");
  Events.Flush("");
  EXPECT_THAT(Events.Shown, ElementsAre("A_update_now"));
  const LiveOpsEventTracker event = Events.GetTracker(LiveOpsEventIdentifier("A_update_now"));
  const auto prompt =
      std::dynamic_pointer_cast<NonCloseableLiveOpsPrompt>(event.Profile->GetMessagePrompt(event.Id));
  ASSERT_TRUE(prompt);
  // The game was killed before the player has tapped the button.
  Events.AsyncInitialize(nullptr);
  EXPECT_THAT(Events.Waiting(), ElementsAre("A_update_now"));
  Events.Flush("");
  // The message has been flushed once before the restart and once after it, but the 5 coins are
  // paid a single time. After that, another restart must not bring the message back.
  prompt->Buttons[0].Action->StartAction(event, nullptr);
  EXPECT_EQ(purse->Coins, 5);
  Events.AsyncInitialize(nullptr);
  EXPECT_FALSE(Events.HasPendingMessages());

  Events.Deliver("A_update_now");
  Events.Flush("");
  // Closing the message settles it as well, even though its button wasn't used this time.
  Events.DidClose(event.Id);
  Events.AsyncInitialize(nullptr);
  EXPECT_FALSE(Events.HasPendingMessages());
}

TEST_F(EventsTest, AMessageStaysUntilAllItsButtonsAreSpent) {
  const std::string reward = R"({"Action": {"ClassId": "RewardLiveOpsPromptAction"}})";
  Provided<RewardablesManager> rewards;
  rewards.AddModule(std::make_shared<Purse>());
  // Both events offer a reward button and a second one. Once the reward is taken, the empty action
  // leaves nothing to do and the message is spent, whereas opening the store remains useful and
  // keeps its message available.
  for (const auto& [name, other, isShownAgain] :
       {std::tuple("gift", R"({"Action": {"ClassId": "EmptyLiveOpsPromptAction"}})", false),
        {"shop", R"({"Action": {"ClassId": "OpenStoreLiveOpsPromptAction"}})", true}}) {
    Events.Files.Set(name, R"({"PromptsById": {"now": {"DefaultPrompt": {"ClassId": "SimpleLiveOpsPrompt",
        "Buttons": [)" + reward +
                               ", " + other + R"(]}}}, "Extensions": [
        {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 1, "DurationMinutes": 5}},
        {"DefaultExtension": {"ClassId": "RewardLiveOpsExtension", "Rewards": [{"Id": "coin", "Amount": 5}]}}]})");
    const LiveOpsEventIdentifier id("A_" + std::string(name) + "_now");
    Events.Deliver(id.Key);
    Events.Flush("");
    const LiveOpsEventTracker event = Events.GetTracker(id);
    ASSERT_TRUE(event.Data) << name;
    const auto prompt = std::dynamic_pointer_cast<SimpleLiveOpsPrompt>(event.Profile->GetMessagePrompt(id));
    prompt->Buttons[0].Action->StartAction(event, nullptr);
    EXPECT_EQ(Events.ShowActiveEventMessage(id), isShownAgain) << name;
  }

  // The game was killed while a message was open. It is shown again, but not once the event is over.
  Events.Deliver("B_shop_now");
  Events.Flush("");
  // Taken as a baseline because the loop has already shown several prompts. The first restart must
  // add exactly one, and the restart after the event's end must add none.
  const size_t shown = Events.Shown.size();
  Events.AsyncInitialize(nullptr);
  Events.Flush("");
  EXPECT_EQ(Events.Shown.size(), shown + 1);
  Wait(Hour);
  Events.AsyncInitialize(nullptr);
  Events.Flush("");
  EXPECT_EQ(Events.Shown.size(), shown + 1);
  EXPECT_FALSE(Events.IsRunning("shop"));
}

TEST_F(EventsTest, ATakenRewardIsNotOfferedAgain) {
  Events.Files.Set("gift", R"({"PromptsById": {
      "now": {"DefaultPrompt": {"ClassId": "EmptyLiveOpsPrompt", "Action": {"ClassId": "RewardLiveOpsPromptAction"}}},
      "film": {"DefaultPrompt": {"ClassId": "SimpleLiveOpsPrompt", "Buttons": [
        {"Action": {"ClassId": "V4VCLiveOpsPromptAction", "KeepOpenOnClick": true}}]}}}, "Extensions": [
    {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 1, "DurationMinutes": 5}},
    {"DefaultExtension": {"ClassId": "RewardLiveOpsExtension", "Rewards": [{"Id": "coin", "Amount": 5}]}}]})");
  Provided<RewardablesManager> rewards;
  rewards.AddModule(std::make_shared<Purse>());
  const LiveOpsEventIdentifier id("A_gift_now");
  // The prompt "now" has no buttons and carries the reward as its own action, so the flush alone
  // uses the reward up.
  Events.Deliver(id.Key);
  Events.Flush("");
  EXPECT_FALSE(Events.ShowActiveEventMessage(id)) << "its badge would have no effect";

  // The second prompt belongs to the same run of the event and would pay the same reward.
  // KeepOpenOnClick would normally leave it open, but as the reward is gone the action reports
  // that it is done.
  const LiveOpsEventTracker event = Events.GetTracker(LiveOpsEventIdentifier("A_gift_film"));
  const auto prompt =
      std::dynamic_pointer_cast<SimpleLiveOpsPrompt>(event.Profile->GetMessagePrompt(event.Id));
  bool closes = false;
  prompt->Buttons[0].Action->StartAction(event, [&](bool isDone) { closes = isDone; });
  EXPECT_TRUE(closes) << "the player would watch the video for nothing";
}

TEST_F(EventsTest, EachTierOfAMissionIsAnnouncedUntilItIsTaken) {
  Events.Files.Set("hunt", Hunt);
  Provided<LiveOpsMissionService> service(Events);
  Provided<MissionLifecycle> missions;
  missions.AddActiveMissionProvider(service);
  Events.Deliver("hunt");
  Events.Flush("");
  // One step short of the first tier, which needs 10, so nothing may be announced yet. The 11
  // steps added below make 20 and reach both tiers at once.
  ASSERT_TRUE(missions.AdvanceObjective("EVENT-hunt-1", 9))
      << Events.IsRunning("hunt") << service.GetAllActiveMissions().size() << Sent.All().back().EventKey;
  Wait(Second);
  EXPECT_FALSE(Events.HasPendingMessages());
  missions.AdvanceObjective("EVENT-hunt-1", 11);

  const LiveOpsEventIdentifier id("hunt");
  // Although both tiers are reached together, they are offered one after the other. GetRewards
  // only looks at the current tier, while GrantRewards marks it as taken and so makes the next one
  // due, which is announced again after the polls.
  for (const int coins : {1, 2}) {
    Wait(Second);
    Wait(Second);
    EXPECT_THAT(Events.Waiting(), ElementsAre("Default_hunt_progress"));
    Events.Flush("");
    const LiveOpsEventTracker now = Events.GetTracker(id);
    const auto rewards = now.Profile->GetExtension<IRewardableMessageExtension>(id);
    EXPECT_EQ(rewards->GetRewards(now)[0].Amount, coins);
    EXPECT_EQ(rewards->GrantRewards(now)[0].Amount, coins);
  }
  Wait(Second);
  EXPECT_FALSE(Events.HasPendingMessages());
  const LiveOpsEventTracker now = Events.GetTracker(id);
  EXPECT_TRUE(LiveOpsManager::IsSilenced(now));
  // The record now holds three flags for two tiers. The surplus flag is false but has no tier to
  // pay, so it must not count as an open reward.
  dynamic_cast<MissionLiveOpsData&>(*now.Data).HasRewardedInProgressTierOrder.push_back(false);
  EXPECT_TRUE(LiveOpsManager::IsSilenced(now)) << "a content update has removed a tier";
}

class HuntRewards : public EventsTest {
 protected:
  // Connects the mission service to the lifecycle, so that AdvanceObjective reaches the event's
  // mission, and the purse to the rewards, so that payments can be counted. The base class has
  // created Events before the members here use it.
  HuntRewards() {
    Missions.AddActiveMissionProvider(_service);
    _rewards.AddModule(Wallet);
  }
  /// Starts the event and earns the rewards of its first step.
  void StartHunt(const std::string& file) {
    // The message names no prompt, so it starts the event without showing anything. The 10 steps
    // reach the first tier, worth 1 coin. The second tier needs 20 steps.
    Events.Files.Set("hunt", file);
    Events.Deliver("hunt");
    Events.Flush("");
    Missions.AdvanceObjective("EVENT-hunt-1", 10);
  }
  /// Returns the data as the next run loads it.
  template <class T>
  static auto Stored(T& data) {
    // Going through text drops whatever isn't serialized, and the result shares no objects with
    // the running manager.
    return JsonHelper::DeserializeObject<T>(JsonHelper::SerializeObject(data));
  }
  Provided<MissionLifecycle> Missions;
  const std::shared_ptr<Purse> Wallet = std::make_shared<Purse>();

 private:
  Provided<LiveOpsMissionService> _service{Events};
  Provided<RewardablesManager> _rewards;
};

TEST_F(HuntRewards, EarnedRewardsAreGrantedOnceWhicheverClockEndsTheEvent) {
  StartHunt(Hunt);
  Wait(Second);
  // The state that both devices have in common before they part: 10 steps done, and the first coin
  // earned but not yet paid.
  const auto before = Events.Player.Copy();
  // A level that began before the end of the event still counts; the event ends after it.
  Events.IsInLevel = true;
  Wait(Hour);
  Events.IsInLevel = false;
  Wait(Second);
  // One poll has passed since the level, and the event still takes progress. It ends only at the
  // next poll, with 11 steps, so one coin is paid.
  EXPECT_TRUE(Missions.AdvanceObjective("EVENT-hunt-1", 1)) << "recorded a little after the level's end";
  EXPECT_EQ(Wallet->Coins, 0);
  Wait(Second);
  EXPECT_FALSE(Events.IsRunning("hunt"));
  EXPECT_EQ(Wallet->Coins, 1) << "the second step isn't reached";
  const auto told = [&] { return std::ranges::count(Events.Shown, "Default_hunt_reward"); };
  EXPECT_EQ(told(), 0) << "the player may be busy";
  Events.Flush("");
  EXPECT_EQ(told(), 1);
  EXPECT_FALSE(Events.IsRunning("hunt")) << "started again by its own message about the progress";
  EXPECT_TRUE(Events.HasPendingMessages()) << "the game may end before he has read it";
  Events.DidClaimRewards(LiveOpsEventIdentifier("Default_hunt_reward"));
  EXPECT_FALSE(Events.HasPendingMessages());

  // The other device has earned more rewards in the meantime. Then either device syncs.
  const auto ended = Events.Player.Copy();
  // A copy of the copy, because the progress added next must not change the common base that the
  // merges need.
  Events.Player = *before->Copy();
  Missions.AdvanceObjective("EVENT-hunt-1", 10);
  const auto ahead = Events.Player.Copy();
  // Puts the clock back inside the event's five minutes. If the event is over after the merge,
  // that comes from the device that ended it and not from the time.
  Now -= Hour;
  // The same two records are merged in both directions. The device that ended the event has paid
  // the first coin, and the other has reached 20 steps, so exactly the second tier's 2 coins are
  // still due.
  for (const auto& [local, server] : {std::pair(ahead, ended), {ended, ahead}}) {
    SCOPED_TRACE(local == ended);
    Wallet->Coins = 0;
    Events.Player.Merge(*local, *before, *server);
    const auto merged = Events.Player.Copy();
    Wait(Second);
    EXPECT_FALSE(Events.IsRunning("hunt"));
    EXPECT_EQ(Wallet->Coins, 2);
    // A second sync without news must not revive the event.
    Events.Player.Merge(*Events.Player.Copy(), *merged, *merged);
    EXPECT_FALSE(Events.IsRunning("hunt"));
  }
}

TEST_F(HuntRewards, AnObjectiveThatCountsNothingEarnsAllRewardsAtOnce) {
  Provided<Friends, ISocialService> social;
  std::string file = Hunt;
  const std::string counted = R"("BreakElementsObjective", "ProgressRequired": 20)";
  // The count of 20 is removed along with the old objective, so the mission is either done or not
  // done. If Hunt changes and the text isn't found, replace throws instead of testing the wrong
  // file.
  Events.Files.Set("hunt", file.replace(file.find(counted), counted.size(), R"("ConnectToFBObjective")"));
  Events.Deliver("hunt");
  Events.Flush("");
  Wait(Second);
  EXPECT_THAT(Events.Waiting(), IsEmpty());
  social.IsConnected = true;
  Wait(Second);
  EXPECT_THAT(Events.Waiting(), ElementsAre("Default_hunt_progress"));
  // A tier that was reached stays earned even though the condition no longer holds. When the event
  // ends, both tiers are paid: 1 + 2 coins.
  social.IsConnected = false;
  Wait(Hour);
  EXPECT_EQ(Wallet->Coins, 1 + 2) << "the player logged out before taking them";
}

TEST_F(HuntRewards, EarnedRewardsAreShownEvenIfTheirPromptHasAnotherClass) {
  const std::string prompt = "RewardLiveOpsPrompt";
  std::string file = Hunt;
  // Replaces the first occurrence, which is the class of the prompt "reward". Both tiers name that
  // prompt for their message.
  StartHunt(file.replace(file.find(prompt), prompt.size(), "SimpleLiveOpsPrompt"));
  Wait(Hour);
  Events.Flush("");
  EXPECT_EQ(Wallet->Coins, 1);
  // The rewards need a prompt that can present them, so one of the right class has to stand in for
  // the one in the file.
  EXPECT_TRUE(std::dynamic_pointer_cast<RewardLiveOpsPrompt>(Events.LastPrompt));
}

TEST_F(HuntRewards, AnExtendedEventKeepsTheProgressOfPlayersWhoWereAway) {
  const std::string timer = R"("Type": 1, "DurationMinutes": 5)";
  std::string file = Hunt;
  Events.Files.Set("hunt", file.replace(file.find(timer), timer.size(), R"("Type": 3)"));
  Events.Deliver("hunt; 01-02-2030 10:30 Z");
  Events.Flush("");
  Missions.AdvanceObjective("EVENT-hunt-1", 9);
  const int64_t lastPoll = Now;
  // Messages are known only up to the last poll, long before the event's end. An extension may
  // have been sent since then, so the event must not end yet although its date has passed by a
  // day.
  Events.MessagesCompleteUntil = [&] { return lastPoll; };
  Now = *ReadMessageDate("01-03-2030 10:30 Z");
  Wait(Second);
  EXPECT_TRUE(Events.IsRunning("hunt")) << "the message with the new end hasn't arrived yet";
  Events.MessagesCompleteUntil = nullptr;
  Events.Deliver("hunt; 01-05-2030 10:30 Z");
  // The new end is still in the queue while the record holds the old one. A poll at this point
  // must take the waiting message into account, or it would end the event just before its
  // extension.
  Wait(Second);
  Events.Flush("");
  ASSERT_TRUE(Events.IsRunning("hunt"));
  const auto event = std::dynamic_pointer_cast<MissionLiveOpsData>(Events.Player.ActiveEvents.At("hunt"));
  // The 9 steps show that the same run went on. An event that had ended and started again would
  // count from 0.
  EXPECT_EQ(event->EventMissionProgress->ObjectiveProgress, 9);
}

TEST_F(HuntRewards, AnEventWithoutItsContentWaitsButEndsInTime) {
  const std::string timer = R"("Type": 1, "DurationMinutes": 5)";
  std::string file = Hunt;
  StartHunt(file.replace(file.find(timer), timer.size(), R"("Type": 3)"));
  const auto extendTo = [&](const std::string& end) {
    Events.Deliver("hunt; " + end);
    Events.Flush("");
  };
  extendTo("01-02-2030 10:30 Z");
  // The player updates the game, whose new version lacks the event's content.
  Events.ResetCache();
  Events.HasContent = false;
  // The new end must be recorded although the event can't be read. On January 3 the event is past
  // its first end but still runs, and on January 5 it ends and pays its first tier. Meanwhile it
  // isn't listed among the active events, as there is nothing to show of it.
  extendTo("01-04-2030 10:30 Z");
  Now = *ReadMessageDate("01-03-2030 10:30 Z");
  Wait(Second);
  EXPECT_TRUE(Events.IsRunning("hunt"));
  EXPECT_THAT(Events.GetActiveEvents(), IsEmpty());
  Now = *ReadMessageDate("01-05-2030 10:30 Z");
  Wait(Second);
  EXPECT_FALSE(Events.IsRunning("hunt"));
  EXPECT_EQ(Wallet->Coins, 1);
}

TEST_F(HuntRewards, AWithdrawnEventGrantsEarnedRewards) {
  bool isUpToDate = false, isComplete = false;
  Events.IsContentUpToDate = [&] { return isUpToDate; };
  Events.IsContentComplete = [&] { return isComplete; };
  // The order of a real download: the content is applied, waiting messages are flushed, and the
  // next poll decides which events are over.
  const auto download = [&](bool didChange) {
    Events.ApplyDownloadedContent(didChange, nullptr);
    Events.Flush("");
    Wait(Second);
  };
  std::string file = Hunt;
  file.insert(file.find(R"("DurationMinutes")"), R"("OnlyAllowPremiumTimerToBeSeenOnce": true, )");
  enum Ends { InTheSameRun, AfterARestart, OnAnotherDevice };
  for (const Ends end : {InTheSameRun, AfterARestart, OnAnotherDevice}) {
    SCOPED_TRACE(end);
    // Each pass needs an empty record. The event may be seen only once, so the traces of the pass
    // before would keep it from starting.
    Events.Player = {};
    Events.Messages = {};
    Events.Shown.clear();
    Wallet->Coins = 0;
    isUpToDate = isComplete = false;
    StartHunt(file);
    Wait(Second);
    // With the 10 steps from StartHunt this makes 20, so both tiers are earned and 3 coins are due
    // when the event ends.
    Missions.AdvanceObjective("EVENT-hunt-1", 10);
    Events.Files.Clear();
    if (end == InTheSameRun) {
      download(true);
    } else {
      Events.ResetCache();
      // The record reaches both a restarted game and another device, but the message queue stays
      // on the device it belongs to. The other device therefore starts with an empty one.
      Events.Player = *Stored(Events.Player);
      Events.Messages = end == AfterARestart ? *Stored(Events.Messages) : LiveOpsQueueData();
      download(false);
    }
    EXPECT_TRUE(Events.IsRunning("hunt")) << "another bundle is missing, which may contain the event";
    isUpToDate = true;
    download(false);
    // A device that has had the event's content itself can conclude that the event was withdrawn
    // once its content is up to date. Another device can't tell that apart from content it is
    // unable to use, and waits until the content is complete.
    EXPECT_EQ(Events.IsRunning("hunt"), end == OnAnotherDevice) << "it may lack a bundle for later versions";
    isComplete = true;
    download(false);
    EXPECT_FALSE(Events.IsRunning("hunt"));
    EXPECT_EQ(Wallet->Coins, 1 + 2);
    EXPECT_EQ(Events.Messages.UnannouncedPrizes.size(), 1u);
    EXPECT_THAT(Events.Shown, Contains("Default_hunt_reward")) << "announced without the event's file";

    Events.Files.Set("hunt", file);
    download(true);
    Events.Deliver("hunt");
    Events.Flush("");
    EXPECT_FALSE(Events.IsRunning("hunt")) << "its bundle is back, but players may see it once";
  }
}

TEST_F(EventsTest, AnEventOfANewerVersionWaitsForAnUpdate) {
  // This class isn't known here, so the file can be read as JSON but not used as an event. The
  // record below has an unknown class as well.
  const std::string part = R"(, {"DefaultExtension": {"ClassId": "TreasureLiveOpsExtension"}})";
  Events.Files.Set("treasure", EventWith(R"("Type": 0)", part));
  const auto read = JsonHelper::DeserializeObject<LiveOpsTrackingData>(
      R"({"ActiveEvents": {"treasure": {"ClassId": "TreasureLiveOpsData", "UniqueId": "0a", "Keys": 3,)"
      R"( "Key": "Default_treasure"}}})");
  // Started by a newer version on another device.
  Events.Player = *read;
  Events.Deliver("Default_treasure_promo");
  for (int i = 0; i < 3; ++i) {
    // Only the second of the three rounds reports changed content, so the waiting message has to
    // survive rounds with and without a change.
    Events.ApplyDownloadedContent(i == 1, nullptr);
    Events.Flush("");
    Wait(Second);
  }
  EXPECT_THAT(Events.Shown, IsEmpty());
  // The field "Keys" belongs to the unknown class. It must be written back unchanged, because the
  // device with the newer version still needs it.
  EXPECT_THAT(JsonHelper::SerializeObject(Events.Player), testing::HasSubstr(R"("Keys":3)"));
  EXPECT_THAT(Events.Player.InvalidatedUniqueIds, IsEmpty()) << "the other device would lose the event";

  // The game is updated, and restores the waiting message.
  Events.Files.Set("treasure", EventWith(R"("Type": 0)"));
  Events.ResetCache();
  Events.AsyncInitialize(nullptr);
  Events.Flush("");
  EXPECT_THAT(Events.Shown, ElementsAre("Default_treasure_promo"));
}

TEST_F(HuntRewards, AnEventThatBecomesInvalidGrantsEarnedRewards) {
  Provided<Friends, ISocialService> social;
  std::string file = Hunt;
  // The only purpose of this prompt is to connect, which makes the whole event pointless for a
  // player who is already connected. It is inserted in front of "progress", hence the comma at its
  // end.
  file.insert(file.find(R"("progress")"), R"("connect": {"DefaultPrompt": {"ClassId": "SimpleLiveOpsPrompt",
      "Buttons": [{"Action": {"ClassId": "FacebookConnectLiveOpsPromptAction"}}]}}, )");
  StartHunt(file);
  // The player connects in the settings.
  social.IsConnected = true;
  // Only a second has passed, so the timer isn't what ends the event. The first tier was reached
  // and must still be paid.
  Wait(Second);
  EXPECT_FALSE(Events.IsRunning("hunt"));
  EXPECT_EQ(Wallet->Coins, 1);
  Events.Flush("");
  EXPECT_THAT(Events.Shown, ElementsAre("Default_hunt_reward"));
}

TEST_F(EventsTest, AnEventStartedOnAnotherDeviceReplacesSettings) {
  Content.Add<SagaMapBadgesProfile>();
  Events.AsyncInitialize(nullptr);
  const auto event = ProfileParser::ImportProfile<LiveOpsEventProfile>(EventWith(R"("Type": 0)"));
  event->Variables["Map.Badges"].Default = std::make_shared<SagaMapBadgesProfile>();
  // The event is placed in the cache and its record directly in the player's data. No message is
  // delivered, so the poll alone has to notice the new event and put its variables into effect.
  Events.Cache(LiveOpsEventIdentifier("party"), event);
  const auto synced = std::make_shared<LiveOpsEventData>();
  synced->Key = "Default_party";
  synced->UniqueId = "run";
  Events.Player.ActiveEvents.Set("party", synced);
  Wait(Second);
  EXPECT_TRUE(Services::Need<LiveOpsVariableService>().Defaults().Cache().Contains("Map.Badges"));
}

TEST_F(EventsTest, ABoxAndAnHourThatTwoDevicesGotOfflineAreKeptOnce) {
  struct : IPlayerAccount {
    std::shared_ptr<PlayerData> Player = std::make_shared<PlayerData>();
    PlaythroughData Plays;
    const std::shared_ptr<PlayerData>& GetPlayerData() const override { return Player; }
    void SetPlayerData(std::shared_ptr<PlayerData> player) override { Player = std::move(player); }
    bool IsTempPlayer() const override { return false; }
    void NewPlayer() override {}
    PlaythroughData& GetPlaythroughData() override { return Plays; }
  } account;
  Content.Add<StandardRewardsMysteryBoxesProfile>(R"({"ClassId": "StandardRewardsMysteryBoxesProfile",
    "MysteryBoxes": {"mystery_gold": {"BoxType": "mystery_gold", "Identifier": "mystery_gold", "ItemSlots":
      [{"coin": {"Options": [{"Id": "coin", "Value": 20, "Weight": 1}]}}]}}})");
  Content.Add<CustomRewardsMysteryBoxesProfile>().Add<RewardsMysteryBoxTriggerPointsProfile>();
  Made.Set(std::make_shared<RewardableItemSettings>());
  PlayerManager player(account);
  Provided<RewardablesManager> rewards;
  const auto boxes = std::make_shared<MysteryBoxModule>(player);
  // Nothing is opened in the test, and the boxes are looked up in UnclaimedBoxes instead.
  boxes->ShowBox = [](const auto&, const auto&) {};
  rewards.AddModule(boxes);

  Provided<LiveOpsMissionService> service(Events);
  Provided<KQMissionLifecycle, MissionLifecycle> missions;
  missions.AddActiveMissionProvider(service);

  Events.Files.Set("gift", EventWith(R"("Type": 0)"));
  std::string file = Hunt;
  // The 23 characters are the class name and its closing quote. The opening quote and the required
  // count of 20 after it stay in place.
  Events.Files.Set("hunt", file.replace(file.find("BreakElementsObjective\""), 23,
                                        R"(CollectAnyRewardObjective", "Rewards": ["mystery_gold"])"));
  const auto before = account.Player->Copy();
  // Plays one device offline: it starts from the common state, gets both events and takes the
  // gift's two prizes. The payment is recorded under the id of the event's run.
  const auto take = [&] {
    account.Player = before->Copy();
    Events.Player = {};
    Events.Deliver("hunt");
    Events.Deliver("Default_gift_promo");
    Events.Flush("");
    const std::string run = Events.Player.ActiveEvents.At("gift")->UniqueId;
    const LiveOpsEventIdentifier message("Default_gift_promo");
    Events.GivePrizes(message,
                      Events.RecordPayment(run + " reward",
                                           {{"time-limited!lives_unrestricted!60", 1}, {"mystery_gold", 1}}));
    // The box from the gift also counts for the hunt, whose objective is to collect such a box.
    EXPECT_EQ(service.GetAllActiveMissions().at(0)->ObjectiveProgress, 1) << "the box";
    // TestEvents keeps its own record, so it has to be put into the player before the copy is
    // merged.
    account.Player->LiveOpsData = Events.Player;
    return account.Player->Copy();
  };
  const auto here = take(), there = take();
  // Both devices are compared with the state they started from. The merged player must end up with
  // two unclaimed entries.
  EXPECT_EQ(PlayerDeltaMerge(*here, *before, *there).Merge()->UnclaimedBoxes.size(), 2u);

  // A box that only the event has, earned on another device. This one gets the record after the event's end.
  const auto earned = there->LiveOpsData.ActiveEvents.At("hunt");
  const auto event = Events.GetLiveOpsEventForId(earned->GetIdentifier());
  // A reference into the event that the manager uses, so the changes apply to the later payment.
  // The recorded progress of 1 now reaches the first tier, which pays a "mystery_party".
  MissionEventTier& tier = event->GetExtension<MissionLiveOpsExtension>(earned->GetIdentifier())->Tiers[0];
  tier.ProgressRequired = 1;
  tier.Reward->Rewards = {{"mystery_party", 1}};
  const auto own = std::make_shared<CustomRewardsMysteryBoxesProfile>();
  own->MysteryBoxes["mystery_party"].BoxType = "mystery_gold";
  own->MysteryBoxes["mystery_party"].ItemSlots.resize(1);
  own->MysteryBoxes["mystery_party"].ItemSlots[0]["coin"].Options.emplace_back().Id = "coin";
  // This box is defined only in the event's own variable. It can be granted only if that variable
  // is in effect at the moment of payment.
  event->Variables["MysteryBoxes.Custom"].Default = own;
  account.Player = before->Copy();
  Events.Player = {};
  Events.Player.ActiveEvents.Set("hunt", earned);
  Events.AsyncInitialize(nullptr);
  // The first poll after the start already finds the event over. It must still apply the event's
  // variables before paying, and the box then appears under its BoxType, "mystery_gold".
  Wait(Hour);
  ASSERT_EQ(account.Player->UnclaimedBoxes.size(), 1u);
  EXPECT_EQ(account.Player->UnclaimedBoxes[0]->Type, "mystery_gold");
}

TEST(MissionLiveOpsDataTest, AMergeKeepsProgressAndClaimsOfBothDevices) {
  const auto make = [](int progress, std::vector<bool> taken) {
    const auto event = std::make_shared<MissionLiveOpsData>();
    event->EventMissionProgress->ObjectiveProgress = progress;
    event->HasRewardedInProgressTierOrder = std::move(taken);
    LiveOpsTrackingData player;
    player.ActiveEvents.Set("hunt", event);
    return player;
  };
  LiveOpsTrackingData merged;
  const LiveOpsTrackingData local = make(12, {true, false});
  // Gives the tiers to the local record only, as if the other device had never read the event's
  // file.
  dynamic_cast<MissionLiveOpsData&>(*local.ActiveEvents.At("hunt")).Tiers.resize(2);
  // The arguments are the local record, the common base and the server's record. From a base of
  // 10, the devices added 2 and 5 steps, which makes 17. Each has taken a different tier, and both
  // claims must remain, or a reward would be paid twice.
  merged.Merge(local, make(10, {false, false}), make(15, {false, true}));
  const auto event = std::dynamic_pointer_cast<MissionLiveOpsData>(merged.ActiveEvents.Get("hunt"));
  ASSERT_TRUE(event);
  EXPECT_EQ(event->EventMissionProgress->ObjectiveProgress, 17);
  EXPECT_THAT(event->HasRewardedInProgressTierOrder, ElementsAre(true, true));
  EXPECT_EQ(event->Tiers.size(), 2u) << "only one device had the event's file";
}

TEST(MessageDateTest, IsReadAsUniversalTimeOrNotAtAll) {
  // The month comes first: this is January 2, 2031. A missing zone is read as UTC, and 12:30 at
  // +02:00 is the same moment as 10:30 UTC.
  EXPECT_EQ(ReadMessageDate("01-02-2031 10:30 Z"), 1925116200000);
  EXPECT_EQ(ReadMessageDate("01-02-2031 10:30"), 1925116200000);
  EXPECT_EQ(ReadMessageDate("01-02-2031 12:30 +02:00"), 1925116200000);
  // Rejected are a month 13, a February 30, parts without leading zeros, an hour 24, a zone given
  // by name and text that is no date. The result must be empty and not zero, since callers use the
  // value as an end time.
  for (const char* text : {"", "13-02-2031 10:30 Z", "02-30-2031 10:30 Z", "1-2-2031 10:30 Z",
                           "01-02-2031 24:00 Z", "01-02-2031 10:30 CET", "tomorrow"}) {
    EXPECT_FALSE(ReadMessageDate(text)) << text;
  }
}
