/*
 * Plays the delivery missions in a running game, from the first dialogue to the claimed reward,
 * and checks the time limit, the price of more time, the analytics events and the merging of two
 * devices. The first fixture holds helpers that tap the interface and run frames until something
 * shows. The second puts the same game into a child process, where a loop reads a word, carries it
 * out and answers with one line of player state. The test with two devices starts such children
 * with separate save folders and a common server, and compares their answers as text.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "DeviceProcess.h"
#include "MapPlayer.h"
#include "TestFolder.h"
#include "TestServer.h"
#include "app/level/LevelSceneController.h"
#include "context/KQConstants.h"
#include "engine/core/Scenes.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "framework/core/Json.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "framework/resources/TextResources.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/values/TimeUtils.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "guidance/story/KQStoryMissionService.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "services/adapters/RecordsFolder.h"
#include "services/online/OnlineDevice.h"
#include "services/online/OnlineOfflineManager.h"
#include "services/social/FacebookService.h"
#include "services/social/LocalNotifications.h"
#include "ui/drawer/DeliveriesNavigatorWindow.h"
#include "ui/drawer/DrawerView.h"
#include "ui/drawer/NavigationButtonDeliveries.h"
#include "ui/drawer/OpenDeliveriesNavigatorWindowLiveOpsPromptAction.h"
#include "ui/map/MapSceneController.h"
#include "ui/popups/general/DeliveryTaskRewardPopup.h"
#include "ui/popups/rewards/MysteryBoxOpenPopup.h"

namespace {

class DeliveryTest : public MapPlayer {
 protected:
  using MapPlayer::MapPlayer;
  static PlayerData& Player() { return Services::Need<PlayerManager>().PlayerData(); }
  /// Marks all deliveries but one as seen, so that this one is offered next.
  static void KeepOnlyBreakfast() {
    auto& story = Player().StoryMissionSave;
    story.SystemIsAlreadyUnlocked = story.HasSeenFirstMissionStory = true;
    // The list is overwritten with the ids of all active deliveries before one is erased, so
    // exactly that one is left unseen, whatever the list held before.
    story.RecentlySeenMissionStoryIds = Content<StoryMissionListProfile>()->ActiveStoryMissionUniqueIDs;
    std::erase(story.RecentlySeenMissionStoryIds, "pier-breakfast");
  }
  // Returns null without a popup, for another kind of popup and while this one is still opening,
  // so callers can poll it until its button can be tapped.
  static DeliveryTaskRewardPopup* Thanks() {
    auto* popup = dynamic_cast<DeliveryTaskRewardPopup*>(KQPopupAccessor::Instance()->GetActivePopup());
    return popup && !popup->IsOpening ? popup : nullptr;
  }
  DrawerView& Drawer() const { return *Game->FindComponent<DrawerView>(); }
  bool OpenDeliveries() {
    const NavigationButton* tab = nullptr;
    const bool isThere = RunUntil([&] {
      tab = Drawer().Nav->GetButtonForOption(NavigatorViewOptionKeys::Deliveries);
      return tab && tab->IsRunning();
    });
    if (!isThere) return false;
    // A new tab reaches its position one frame later.
    Game->RunFrame();
    Tap(*tab->Btn);
    return Drawer().IsOpen();
  }
  /// Waits for the characters' dialogue and ends it with a tap.
  bool Listen() {
    const auto* talk = DeliveryNarrativeViewManager::Instance();
    if (!RunUntil([&] { return talk->IsActive() && talk->NextButton->IsRunning(); })) return false;
    // Waits until the text is complete.
    for (int i = 0; i < 30; ++i) Game->RunFrame();
    Tap(*talk->NextButton);
    return RunUntil([&] { return !talk->IsActive(); });
  }
  /// Plays a level to any result. The callback runs after the level has started.
  void PlayALevel(const std::function<void()>& onStart) {
    SelectNextLevel();
    ASSERT_TRUE(StartLevel());
    onStart();
    // The handle becomes false when the level's scene is gone, and that ends the loop whatever the
    // result was.
    const Handle<LevelSceneController> level = Scene();
    while (level) {
      ASSERT_TRUE(MakeMove());
      // First waits until the move has taken control from the player, and only then until it is
      // given back. Without the first wait the second could succeed at once, before the move has
      // had any effect.
      ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }));
      ASSERT_TRUE(RunUntil([&] {
        Popup* popup = KQPopupAccessor::Instance()->GetActivePopup();
        // Popups in the level would block the next move or the way out. On the map they are left
        // alone, because there the test itself has to deal with them.
        if (popup && !popup->IsOpening && !IsOnMap()) popup->GoBack();
        return MayPlayerMove() || IsOnMap();
      }));
    }
  }
};

/// The game on a separate device, in a child process that executes commands.
class DeliveryOnDevice : public DeliveryTest {
 protected:
  DeliveryOnDevice() : DeliveryTest(OptionsOfDevice()) {}

  // The parent process sets both variables before it starts the child, which inherits them. They
  // must exist, since getenv returns null for an unknown name. The folder differs between the
  // devices, while the server is the same.
  static EngineOptions OptionsOfDevice() {
    EngineOptions options = MakeOptions();
    options.PersistentFolder = getenv("GAME_TEST_KEPT");
    options.OnlineService = getenv("GAME_TEST_ONLINE");
    return options;
  }
  /// All devices connect as the same person.
  bool Connect() {
    auto& friends = Services::Need<FacebookService>();
    if (!RunUntil([] { return Services::Need<GameSparksService>().IsLoggedIn(); })) return false;
    if (friends.SdkIsLoggedIn()) return true;
    // Answers the login request in code, so no popup has to be filled in. The last field is true
    // at first and false once a login has been refused, so a repeated request gets a different
    // answer with the same name and password.
    friends.Network().RequestSocialLogin = [&friends](const auto& answer) {
      const bool isKnown = friends.Network().RefusedLogin() != nullptr;
      answer(SocialLogin{"Ann", "cat", {1, 1, {0}}, "password", !isKnown});
    };
    std::optional<bool> isConnected;
    friends.ConnectToFacebook("", [&](bool isDone) { isConnected = isDone; });
    return RunUntil([&] { return isConnected.has_value(); }) && *isConnected && ComeToRest();
  }
  bool Do(const std::string& word) {
    auto& store = Services::Need<OnlineStore>();
    if (word == "leave") store.AddFault({OnlineFault::Kinds::Away});
    // The second value names the request that the fault is for. The answer gets lost, not the
    // request, so the device can't tell whether its progress has arrived.
    if (word == "lose") store.AddFault({OnlineFault::Kinds::AnswerLost, "PatchPlayerEvent", "", 0, 1});
    if (word == "return") store.ClearFaults();
    if (word == "leave" || word == "lose" || word == "return") return true;
    if (word == "accept") {
      KeepOnlyBreakfast();
      return Services::Need<KQStoryMissionService>().StartFreshStoryMission();
    }
    if (word.starts_with("count ")) {
      const auto active = Services::Need<KQStoryMissionService>().GetAllActiveMissions();
      // Skips the six characters of "count ", so "count 25" advances the first active mission by
      // 25. Without an active mission the result is false and nothing is counted.
      return !active.empty() &&
             Services::Need<MissionLifecycle>().AdvanceObjective(*active[0], std::stoi(word.substr(6)));
    }
    if (word == "claim") return Claim();
    if (word == "send") {
      // Unsaved progress is lost when the process is killed.
      AccountManager& account = Services::Need<AccountManager>();
      account.SaveNow();
      // Asks for a sync on each poll until the account has a pending transaction. The 30 frames
      // after that give the request time to leave, since the parent may kill the process as soon
      // as it has the answer.
      const bool isOnItsWay = RunUntil([&] {
        Services::Need<OnlineOfflineManager>().Sync();
        return account.AccountData.PendingTransaction.has_value();
      });
      for (int i = 0; i < 30; ++i) Game->RunFrame();
      return isOnItsWay;
    }
    return word == "settle" &&
           OnlineDevice::SettleWith(Services::Need<AccountManager>(), Services::Need<GameSparksService>(),
                                    Services::Need<OnlineOfflineManager>(),
                                    [this](const auto& isDone) { return RunUntil(isDone); });
  }
  /// Claims the rewards and reads the characters' thanks.
  bool Claim() {
    auto& deliveries = Services::Need<KQStoryMissionService>();
    if (!deliveries.WillShowClaimReward()) return false;
    // Shared with the callback, which may still be called after the wait has given up and this
    // method has returned. It starts as false, because make_shared initializes the value.
    const auto isDone = std::make_shared<bool>();
    deliveries.ClaimDeliveryTaskRewards([isDone] { *isDone = true; });
    // Each poll presses whatever is on the screen, the thanks, the box or the dialogue, so their
    // order doesn't matter. The callback alone isn't enough to finish, as a dialogue may still be
    // open then.
    return RunUntil([&] {
      const auto* talk = DeliveryNarrativeViewManager::Instance();
      if (Thanks()) Thanks()->ClaimButton->Invoke();
      auto* box = dynamic_cast<MysteryBoxOpenPopup*>(KQPopupAccessor::Instance()->GetActivePopup());
      if (box && !box->IsOpening) box->Close();
      if (talk->IsActive() && talk->NextButton->IsRunning()) talk->NextButton->Invoke();
      return *isDone && !talk->IsActive();
    });
  }
  // Builds a line such as "pier-breakfast-1 25, 0 delivered, 100 coins, 3 boosters", or one that
  // begins with "nothing 0" when no task is active. The test with two devices depends on this
  // form, because it compares beginnings, endings and the part from the first comma.
  static std::string Tell() {
    const StoryMissionSaveData& story = Player().StoryMissionSave;
    const auto task = story.CurrentProgress ? story.CurrentProgress->GetActiveMissionProgress() : nullptr;
    int boosters = 0;
    for (const auto& [id, count] : Player().BoosterInventory) boosters += count;
    return fmt::format("{} {}, {} delivered, {} coins, {} boosters", task ? task->UniqueId() : "nothing",
                       task ? task->ObjectiveProgress : 0, story.StoryMissionsSuccessfullyCompleted,
                       Player().CoinBalance, boosters);
  }
};

}  // namespace

// Runs only as the child process of the test below.
TEST_F(DeliveryOnDevice, DISABLED_RunsCommands) {
  DeviceProcess::Answer(OpenMap() && Connect() ? "ready" : "not connected");
  while (true) {
    const std::string word = DeviceProcess::ReadWord(-1);
    // The condition is evaluated first, so the state told is the one after the command, even if
    // that failed. The loop has no exit of its own and goes on until the process ends.
    DeviceProcess::Answer(Do(word) ? Tell() : "can't " + word + ": " + Tell());
  }
}

TEST(DeliveryOnTwoDevices, IsCountedAndPaidOnce) {
  const std::string folder = MakeTestFolder();
  TestServer server(folder + "/online", GAME_SERVER);
  setenv("GAME_TEST_ONLINE", server.Start().c_str(), 1);
  const auto start = [&](const char* name) {
    // A child gets its environment when it starts, so changing the variable for the second device
    // doesn't move the first. Starting the same name again finds the folder of the earlier
    // process, which makes it a restart.
    setenv("GAME_TEST_KEPT", (folder + "/" + name).c_str(), 1);
    return std::make_unique<DeviceProcess>(
        std::vector<std::string>{"device", "--gtest_filter=DeliveryOnDevice.DISABLED_RunsCommands",
                                 "--gtest_also_run_disabled_tests"});
  };
  auto first = start("first");
  first->Tell("accept");
  first->Tell("count 25");
  std::string told = first->Tell("settle");
  EXPECT_TRUE(told.starts_with("pier-breakfast-1 25, 0 delivered")) << told;
  auto second = start("second");
  EXPECT_EQ(second->Tell("settle"), told);

  // Neither device's progress is enough to complete the task, but the sum of both is.
  const auto tellBoth = [&](const char* word) {
    first->Tell(word);
    second->Tell(word);
  };
  tellBoth("leave");
  // Offline the devices reach 25 + 10 = 35 and 25 + 9 = 34, both below the 40 expected later.
  // Together it is 25 + 10 + 9 = 44, and the task stops at 40.
  first->Tell("count 10");
  second->Tell("count 9");
  tellBoth("return");
  first->Tell("settle");
  // The second device sends its 9, but the answer is lost and the process is killed. The new
  // process has to settle from what was saved, and must still arrive at the full sum.
  second->Tell("lose");
  second->Tell("send");
  second->Kill();
  second = start("second");
  told = second->Tell("settle");
  EXPECT_TRUE(told.starts_with("pier-breakfast-1 40, 0 delivered")) << told;
  EXPECT_EQ(first->Tell("settle"), told);

  // Each device completes the rest of the delivery while it is offline.
  tellBoth("leave");
  // Claims the first task, fulfils the second with 3 and claims that too. The returned text starts
  // at the first comma, so it holds deliveries, coins and boosters but no task. Without a comma
  // find gives npos, which min turns into the size, and the result is empty instead of an
  // exception.
  const auto finish = [](DeviceProcess& device) {
    device.Tell("claim");
    device.Tell("count 3");
    const std::string end = device.Tell("claim");
    return end.substr(std::min(end.size(), end.find(',')));
  };
  const std::string paid = finish(*first);
  const std::string alsoPaid = finish(*second);
  EXPECT_TRUE(paid.starts_with(", 1 delivered")) << paid;
  EXPECT_TRUE(alsoPaid.starts_with(", 1 delivered")) << alsoPaid;
  tellBoth("return");
  first->Tell("settle");
  // The ending compared below includes the number of deliveries, so counting the delivery twice
  // fails as well as paying it twice.
  told = second->Tell("settle");
  // The box has random contents, and only that of one device is kept.
  EXPECT_TRUE(told.ends_with(paid) || told.ends_with(alsoPaid))
      << told << " in place of " << paid << alsoPaid;
  EXPECT_EQ(first->Tell("settle"), told);
}

TEST_F(DeliveryTest, IsAskedForEarnedInALevelAndThankedFor) {
  ASSERT_TRUE(OpenMap());
  KeepOnlyBreakfast();
  auto& deliveries = Services::Need<KQStoryMissionService>();
  ASSERT_TRUE(OpenDeliveries());
  const int64_t end = deliveries.GetCurrentStoryFinishUnixTime();
  ASSERT_TRUE(Listen());
  EXPECT_GT(deliveries.GetCurrentStoryFinishUnixTime(), end) << "its time begins when the player knows of it";
  for (int i = 0; i < 60; ++i) Game->RunFrame();
  OpenDeliveriesNavigatorWindowLiveOpsPromptAction().StartAction(
      LiveOpsEventTracker(LiveOpsEventIdentifier("Default_test_prompt")), nullptr);
  EXPECT_TRUE(Drawer().IsShowing(NavigatorViewOptionKeys::Deliveries))
      << "the action must not close the open window";
  Drawer().Close();

  // Makes the task too long for a single level, because completed tasks are rewarded as soon as the map
  // opens.
  MissionLifecycle& missions = Services::Need<MissionLifecycle>();
  const auto first = missions.GetMissionProgressForMissionUniqueID("pier-breakfast-1");
  ASSERT_TRUE(first);
  // Both the mission and its objective are copied before the change, so the 4000 holds for this
  // progress alone and not for the data the copies were made from.
  const auto longer = std::static_pointer_cast<Mission>(first->MissionData->Copy());
  const auto objective = std::static_pointer_cast<Objective>(longer->Objective->Copy());
  objective->ProgressRequired = 4000;
  longer->Objective = objective;
  first->AttachMission(longer);

  // The time limit ends during the level, whose progress still counts.
  int64_t time = 0;
  // Sets the finish time to 0, which is long past, once the level has started, and keeps the real
  // value to put it back later.
  PlayALevel([&] { time = std::exchange(deliveries.GetActiveChainMission()->FinishUnixTime, 0); });
  ASSERT_TRUE(ComeToRest());
  const auto task = missions.GetMissionProgressForMissionUniqueID("pier-breakfast-1");
  ASSERT_TRUE(task);
  EXPECT_GT(task->ObjectiveProgress, 0) << "the level's own berries";
  // The real time comes back first, so the delivery isn't out of time when its task is fulfilled.
  // As 4000 are required in all, advancing by 4000 is enough whatever the level has brought.
  deliveries.GetActiveChainMission()->FinishUnixTime = time;
  missions.AdvanceObjective("pier-breakfast-1", 4000);
  for (int i = 0; i < 90; ++i) Game->RunFrame();
  const auto* tab = Game->FindComponent<NavigationButtonDeliveries>();
  EXPECT_TRUE(tab && tab->RedNotification->IsActive()) << "its thanks wait";
  ASSERT_TRUE(OpenDeliveries());
  ASSERT_TRUE(RunUntil([&] { return Thanks(); }));
  for (int i = 0; i < 60; ++i) Game->RunFrame();
  const int coins = Player().CoinBalance;
  Tap(*Thanks()->ClaimButton);
  EXPECT_EQ(Player().CoinBalance, coins + 20);
  ASSERT_TRUE(Listen());
  EXPECT_EQ(Services::Need<KQStoryMissionService>().GetActiveChainMission()->IndexOfActiveMission(), 1);
  const auto& reminders = Services::Need<LocalNotifications>();
  EXPECT_GT(reminders.GetDeliveryEnd(), 0);
  deliveries.GetActiveChainMission()->GetActiveMissionProgress()->ForceObjectiveToComplete();
  EXPECT_EQ(reminders.GetDeliveryEnd(), 0) << "its last reward can be claimed at any time";
  // The text after << is evaluated only when the check fails, so front is never called on an empty
  // list.
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(DeliveryTest, FiguresTellHowThePlayerCameAndHowFarHeGot) {
  // Simulates a reminder that is visible on the desktop.
  std::filesystem::create_directories(Folder);
  // Must be on disk before the map opens, since the source of the launch is expected to come from
  // it. The stream is a temporary, so the file is closed at the end of this statement.
  std::ofstream(Folder / "notices.json") << R"({"Notices": [{"Id": 1, "Number": 4000000000}]})";
  ASSERT_TRUE(OpenMap());
  KeepOnlyBreakfast();
  // Measures the level and the way back together, as an upper limit for the loading time checked
  // at the end.
  const int64_t start = ApplicationLifecycle::GetElapsed();
  PlayALevel([] {});
  const double seconds = static_cast<double>(ApplicationLifecycle::GetElapsed() - start) / 1000;
  // Parameters of the last event with this name, as an analytics service received them.
  const auto told = [](const std::string& event) {
    const auto lines = TextResources::ReadFile(RecordsFolder() / "live-ops.jsonl");
    AnyValue::Map parameters;
    // Each line holds one JSON object. Empty lines are passed over, and each match replaces the
    // one before, so the last event wins. The result is empty if the event never came.
    for (const std::string& line : Split(lines.value_or(""), '\n')) {
      const AnyValue record = line.empty() ? AnyValue() : ParseJson(line);
      const auto* map = record.As<AnyValue::Map>();
      if (map && TextOf(map->Get("event")) == event) parameters = *map->Get("parameters").As<AnyValue::Map>();
    }
    return parameters;
  };
  EXPECT_EQ(TextOf(told("app_launched").Get("source")), "Notification");
  EXPECT_EQ(TextOf(told("delivery_progress_update").Get("delivery_id")), "pier-breakfast");
  const AnyValue::Map map = told("scene_loaded");
  EXPECT_EQ(TextOf(map.Get("source")), "MapSceneController");
  EXPECT_LT(*map.Get("quantity").As<double>(), seconds) << "only the way back";
}

TEST_F(DeliveryTest, MoreTimeCostsWhatTheButtonSays) {
  ASSERT_TRUE(OpenMap());
  KeepOnlyBreakfast();
  auto& deliveries = Services::Need<KQStoryMissionService>();
  deliveries.StartFreshStoryMission();
  ChainMissionProgress& breakfast = *deliveries.GetActiveChainMission();
  // The price depends on the task, so the test uses the second one.
  breakfast.ActivateNextMissionInStory();
  breakfast.MissionNarrativesHasSeenList.assign(2, true);
  breakfast.FinishUnixTime = TimeUtils::GetTimeNowInMilliseconds();
  Player().CoinBalance = 90;
  ASSERT_TRUE(OpenDeliveries());
  const auto* window = Game->FindComponent<DeliveriesNavigatorWindow>();
  ASSERT_TRUE(window && RunUntil([&] { return window->OutOfTimeContainer->IsActive(); }));
  for (int i = 0; i < 60; ++i) Game->RunFrame();
  // Compares just the end of the text, so something may stand before the price. The tap must then
  // take the same amount: 90 - 50 = 40.
  EXPECT_THAT(window->CoinCostAmountLabel->Text, testing::EndsWith("50"));
  Tap(*window->ExtendDeliveryButton);
  EXPECT_EQ(Player().CoinBalance, 40);
  EXPECT_FALSE(deliveries.IsStoryOutOfTime());
}

/// The second task of the first delivery counts earned coins. Coins from the first task's reward box must not
/// count, even if the box is claimed only after a restart.
TEST_F(DeliveryTest, ARewardDoesntCountForTheNextTask) {
  ASSERT_TRUE(OpenMap());
  Services::Need<OnlineStore>().AddFault({OnlineFault::Kinds::Away});
  Player().StoryMissionSave.SystemIsAlreadyUnlocked = true;
  auto& deliveries = Services::Need<KQStoryMissionService>();
  deliveries.StartFreshStoryMission("pier-opening");
  deliveries.GetActiveChainMission()->MissionNarrativesHasSeenList[0] = true;
  deliveries.GetActiveChainMission()->GetActiveMissionProgress()->ForceObjectiveToComplete();
  ASSERT_TRUE(deliveries.WillShowClaimReward());
  deliveries.ClaimDeliveryTaskRewards(nullptr);
  ASSERT_TRUE(Listen()) << "the thanks name the delivery before its box opens";
  const auto kept = Player().Copy();
  // The first pass goes on in the running game. The second puts back the copy, taken after the
  // claim but before the box was opened, and loads the map again, which stands for a restart.
  for (const bool wasKilled : {false, true}) {
    SCOPED_TRACE(wasKilled ? "killed" : "in one go");
    if (wasKilled) {
      Services::Need<AccountManager>().PlayerData = kept;
      Game->GetScenes().Load(KQConstants::MapSceneName);
    }
    const int coins = Player().CoinBalance;
    ASSERT_TRUE(RunUntil([&] {
      auto* box = dynamic_cast<MysteryBoxOpenPopup*>(KQPopupAccessor::Instance()->GetActivePopup());
      if (box && !box->IsOpening) box->Close();
      return Player().CoinBalance > coins;
    }));
    const auto& chain = *deliveries.GetActiveChainMission();
    ASSERT_TRUE(RunUntil([&] { return chain.IndexOfActiveMission() == 1; }));
    EXPECT_EQ(chain.GetActiveMissionProgress()->ObjectiveProgress, 0);
  }
}
