/*
 * Tests the clients of live ops, support, analytics and crash reports, and the recorder of events,
 * against an OnlineStore that works in a test folder. A test plays the service by writing files
 * there, then lets frames pass with Run or RunUntil, because answers reach the clients during a
 * frame. Checks made directly after a call therefore see the state before the answer. A second
 * client or service made on the same folder stands for a restart of the game.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "TestContent.h"
#include "TestFolder.h"
#include "context/DeviceInfo.h"
#include "framework/core/Json.h"
#include "framework/core/LogControl.h"
#include "framework/core/MapValue.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "framework/resources/TextResources.h"
#include "framework/threading/BaseTaskQueueRunner.h"
#include "meta/PlayerWithMap.h"
#include "sdk/crash/CrashReporter.h"
#include "sdk/liveops/LiveOpsClient.h"
#include "sdk/support/SupportClient.h"
#include "services/adapters/CrashlyticsService.h"
#include "services/adapters/FlurryAnalyticsService.h"
#include "services/adapters/LeanplumGameService.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

class Adapters : public PlayerWithMap {
 protected:
  Adapters() {
    std::filesystem::create_directories(Folder / "live-ops/messages");
    // The store isn't available at once. Waiting here lets the tests count on an answer within a
    // single frame.
    EXPECT_TRUE(RunUntil([this] { return Online.IsAvailable(); }));
  }

  void Send(const std::string& file, const std::string& text) const {
    TextResources::WriteFile(Folder / "live-ops" / file, text);
  }
  /// The service answers within a frame.
  void Run(int frames) {
    while (frames-- > 0) {
      // Waits for the store's work before the frame, so that its answers are ready for the update
      // and the number of frames doesn't depend on the machine's speed.
      Online.WaitUntilIdle(std::chrono::seconds(5));
      _runner.Update(1 / 60.0f);
    }
  }
  bool RunUntil(const std::function<bool()>& isDone) {
    // A condition that already holds runs no frame. Otherwise the limit is 50'000 frames with
    // pauses of 100 microseconds, at least 5 seconds in all.
    for (int i = 0; i < 50'000 && !isDone(); ++i) {
      Run(1);
      usleep(100);
    }
    // Asks once more, so a success in the very last frame counts.
    return isDone();
  }

  const std::filesystem::path Folder = MakeTestFolder();

 private:
  TestContent _content;
  BaseTaskQueueRunner _runner;

 protected:
  // Declared last: it needs Folder when it is made, and is destroyed before the runner and the
  // folder's path.
  OnlineStore Online{Folder};
};

}  // namespace

TEST_F(Adapters, TheLiveOpsServiceTellsOfVariablesEachTimeAndOfMessagesOnce) {
  std::vector<std::string> messages;
  int notices = 0;
  const auto start = [&] {
    auto client = std::make_unique<LiveOpsClient>(Online, Folder);
    client->OnMessage = [&](const std::string& text) {
      messages.push_back(text);
      // Returning false refuses a message, which is then offered again. "too early" is refused at
      // size 1 and accepted at size 2, so it is in the list twice.
      return text != "too early" || messages.size() > 1;
    };
    client->VariablesChangedAndNoDownloadsPending.ListenForever([&] { ++notices; });
    client->DefineVariable("Store.Front");
    client->DefineVariable("Map.Badges");
    client->Start("player", {});
    return client;
  };
  Send("variables.json", R"({"Store.Front": "B_summer", "Unknown": "x"})");
  Send("messages/1", "too early");
  auto client = start();
  EXPECT_EQ(notices, 0);
  Run(2);
  EXPECT_EQ(notices, 1);
  EXPECT_EQ(client->Variables().Get("Store.Front"), "B_summer");
  // A variable that is defined but not sent by the service has an empty value.
  EXPECT_EQ(client->Variables().Get("Map.Badges"), "");
  EXPECT_TRUE(RunUntil([&] { return messages.size() == 2; }));
  Send("messages/2", "summer");
  EXPECT_TRUE(RunUntil([&] { return messages.size() == 3; }));
  EXPECT_THAT(messages, ElementsAre("too early", "too early", "summer"));

  // Many messages in a row must all arrive, but not in one frame.
  for (int i = 100; i < 160; ++i) Send("messages/" + std::to_string(i), std::to_string(i));
  // Names from 100 to 159 have equal lengths, so their order as text is also their order as
  // numbers, and "159" comes last.
  EXPECT_TRUE(RunUntil([&] { return messages.size() > 3; }));
  Run(60);
  // Of the 60 new messages, fewer than 17 may have joined the first 3 by now. All of them together
  // make 63.
  EXPECT_LT(messages.size(), 20u);
  EXPECT_TRUE(RunUntil([&] { return messages.size() == 63; }));
  EXPECT_EQ(messages.back(), "159");

  bool isDone = false;
  client->ForceContentUpdate([&] { isDone = true; });
  // The callback mustn't run inside the call itself, but in the next frame. The update also counts
  // as a second notice.
  EXPECT_FALSE(isDone);
  Run(1);
  EXPECT_TRUE(isDone);
  EXPECT_EQ(notices, 2);

  // After a restart without the service, the variables are kept. When the service returns, known messages
  // aren't delivered again.
  client.reset();
  // Must be set before the start, or the client could fetch the variables anew and the test
  // wouldn't show that they were kept.
  Online.AddFault({.Kind = OnlineFault::Kinds::Away});
  client = start();
  Run(70);
  // The third notice comes although the service is away, so those who wait for the variables
  // aren't left hanging.
  EXPECT_EQ(notices, 3);
  EXPECT_EQ(client->Variables().Get("Store.Front"), "B_summer");
  Online.ClearFaults();
  Send("messages/3", "new");
  EXPECT_TRUE(RunUntil([&] { return messages.size() > 63; }));
  // An old message delivered again ahead of the new one would stand here instead.
  EXPECT_EQ(messages.back(), "new");
}

TEST_F(Adapters, EachPlayerOfADeviceReceivesTheMessages) {
  std::vector<std::string> messages;
  bool isReady = true, isWaiting = false;
  const auto start = [&](const std::string& player) {
    auto client = std::make_unique<LiveOpsClient>(Online, Folder);
    client->OnMessage = [&](const std::string& text) {
      if (isReady) messages.push_back(text);
      // Shows the test that a message was offered and refused, which the list doesn't tell.
      isWaiting = !isReady;
      return isReady;
    };
    client->Start(player, {});
    return client;
  };
  Send("messages/1", "summer");
  auto client = start("guest");
  EXPECT_TRUE(RunUntil([&] { return messages.size() == 1; }));
  isReady = false;
  client->SetUserId("ann");
  EXPECT_TRUE(RunUntil([&] { return isWaiting; }));
  isReady = true;
  // The message refused for Ann is still pending at this change of player. It mustn't go to the
  // guest, who already has it, but must come back for Ann.
  client->SetUserId("guest");
  Run(100);
  EXPECT_EQ(messages.size(), 1u) << "the message that waited for Ann";
  client->SetUserId("ann");
  EXPECT_TRUE(RunUntil([&] { return messages.size() == 2; }));
  client.reset();
  // The guest received "summer" before the restart and Ann after the change of player. Only
  // "autumn" may follow, so what each of them received must outlast the client.
  client = start("ann");
  client->SetUserId("guest");
  Send("messages/2", "autumn");
  EXPECT_TRUE(RunUntil([&] { return messages.size() == 3; }));
  EXPECT_THAT(messages, ElementsAre("summer", "summer", "autumn"));
}

TEST_F(Adapters, UnreadAnswersOfTheSupportBelongToTheAccount) {
  struct Accounts : OnlineClient {
    using OnlineClient::OnlineClient;
    void LogIn(const std::string& device) {
      Ask("DeviceAuthenticationRequest", {{"deviceSecret", "secret of the device named " + device}},
          [this](const OnlineAnswer<AnyValue::Map>& answer) {
            // The session goes into the shared store, so the support client acts for the new
            // account without being told.
            Store().SetSession({TextIn(answer.Value, "userId"), TextIn(answer.Value, "session")});
          });
    }
  } accounts(Online);
  SupportClient support(Online, Folder);
  std::string unread;
  const auto onCount =
      support.UnreadMessagesCounted.Listen([&](const std::string& count) { unread = count; });
  const auto count = [&] {
    // Without this, the previous count would end the wait at once and be returned as the new one.
    unread.clear();
    support.RequestUnreadMessagesCount(true);
    EXPECT_TRUE(RunUntil([&] { return !unread.empty(); }));
    return unread;
  };
  const auto answer = [&](const std::string& file) {
    // The folder is that of the user in the current session, so a login must be complete before
    // this is called. That is why a frame runs after each LogIn.
    const std::filesystem::path conversation = Folder / "support" / Online.GetSession().User;
    std::filesystem::create_directories(conversation);
    TextResources::WriteFile(conversation / (file + "-team.txt"), "Hi!");
  };
  accounts.LogIn("ann");
  Run(1);
  answer("1"), answer("2");
  EXPECT_EQ(count(), "2");
  bool isRead = false;
  // Loading the conversation marks its answers as read, which brings the count from 2 to 0.
  support.LoadConversation([&](const auto&) { isRead = true; });
  EXPECT_TRUE(RunUntil([&] { return isRead; }));
  EXPECT_EQ(count(), "0");
  accounts.LogIn("ben");
  Run(1);
  // The file has the same name as one that Ann has read. Ben's count of 1 shows that what is read
  // is kept apart for each account.
  answer("1");
  EXPECT_EQ(count(), "1");
}

TEST_F(Adapters, ContentWaitsForTheServiceAndForDelayedUpdates) {
  LeanplumGameService service(std::make_shared<LiveOpsClient>(Online, Folder));
  bool wasCalledBack = false;
  service.ForceLeanplumUpdate(true, [&] { wasCalledBack = true; });
  // Before the start there is nothing to wait for: the callback runs within the call, and the
  // service stays unready.
  EXPECT_TRUE(wasCalledBack);
  EXPECT_FALSE(service.IsReady());
  service.AsyncInitialize(nullptr);
  EXPECT_TRUE(service.HasStarted());
  EXPECT_FALSE(service.IsReady());
  Run(1);
  EXPECT_TRUE(service.IsReady());
  // The service must be ready by the time it calls back, so that the callback can use the new
  // content. Until then, a forced update makes a ready service unready again.
  service.ForceLeanplumUpdate(true, [&] { EXPECT_TRUE(service.IsReady()); });
  EXPECT_FALSE(service.IsReady());
  Run(1);
  EXPECT_TRUE(service.IsReady());
}

TEST_F(Adapters, TheLiveOpsServiceReceivesPurchasesOnlyAfterItsStart) {
  LeanplumGameService service(std::make_shared<LiveOpsClient>(Online, Folder));
  const auto buy = [&](const char* product) { service.SendGooglePurchase(product, {{1, "USD"}}, "", ""); };
  // A purchase before the start is dropped, not kept for later: it is missing from the record even
  // after the start.
  buy("early");
  service.AsyncInitialize(nullptr);
  buy("late");
  const std::string sent = TextResources::ReadFile(Folder / "live-ops.jsonl").value();
  EXPECT_THAT(sent, AllOf(Not(HasSubstr("early")), HasSubstr("late")));
}

TEST_F(Adapters, LoggedAttributesContainNoPersonalData) {
  struct AllLines : LogTarget {
    std::string Text;
    void Write(LogLevel, const std::string&, std::string_view text) override { Text += text; }
  };
  const auto log = std::make_shared<AllLines>();
  // The log's level and targets are shared by the whole process, so both are put back below for
  // the tests that follow. Debug lets the detailed lines through that this test is about.
  const LogLevel level = LogControl::MinimumLevel();
  LogControl::AddTarget(log);
  LogControl::SetMinimumLevel(LogLevel::Debug);
  LeanplumGameService service(std::make_shared<LiveOpsClient>(Online, Folder));
  service.AsyncInitialize(nullptr);
  service.SendAttributes({{"Facebook Email", "private 1"},
                          {"Android Advertising ID", "private 2"},
                          {"IDFV", "private 3"},
                          {"Balance Coins", "public"}});
  LogControl::SetMinimumLevel(level);
  LogControl::RemoveTarget(log);
  EXPECT_THAT(log->Text, Not(HasSubstr("private")));
  // The harmless attribute is logged in developer builds only. Comparing both sides makes the test
  // hold in either kind of build.
  EXPECT_EQ(log->Text.find("public") != std::string::npos, DeviceInfo::IsDeveloperBuild);
}

TEST_F(Adapters, AnalyticsEventsWaitForTheSessionAndKeepTenParameters) {
  class Agent : public AnalyticsAgent {
   public:
    using AnalyticsAgent::AnalyticsAgent;
    bool IsActive = false, Fails = false;
    std::vector<std::string> Events;
    Parameters Last;
    bool IsSessionActive() const override { return IsActive; }
    FlurryEventStatus LogEvent(const std::string& event, const Parameters& parameters) override {
      // Failed events aren't added, so Events lists just those that the agent accepted, in their
      // order.
      if (Fails) return FlurryEventStatus::Failed;
      Events.push_back(event);
      Last = parameters;
      return FlurryEventStatus::Recorded;
    }
  };
  const auto agent = std::make_shared<Agent>(Folder / "analytics.jsonl");
  FlurryAnalyticsService service(agent);
  AnalyticsAgent::Parameters twelve;
  for (int i = 1; i <= 12; ++i) twelve.Set("p" + std::to_string(i), "");
  // Two different reasons to wait: here the session isn't active, and in the next call the service
  // hasn't been started. Both report Failed, yet the events are kept.
  EXPECT_EQ(service.LogEvent("first", twelve), FlurryEventStatus::Failed);
  agent->IsActive = true;
  EXPECT_EQ(service.LogEvent("nobody is known yet"), FlurryEventStatus::Failed);
  service.AsyncInitialize(nullptr);
  agent->Fails = true;
  Run(1);
  // The frame's attempt fails too, and mustn't lose the waiting events.
  EXPECT_TRUE(agent->Events.empty());
  // After the first success, the waiting events are sent.
  agent->Fails = false;
  EXPECT_EQ(service.LogEvent("third"), FlurryEventStatus::Recorded);
  // The event that succeeded comes first, then the waiting ones in the order in which they were
  // logged.
  EXPECT_THAT(agent->Events, ElementsAre("third", "first", "nobody is known yet"));

  FlurryAnalyticsService again(agent);
  // Last holds only the latest event's parameters, so a new service sends a single event with all
  // twelve. The first ten are kept in order, and "p11" and "p12" are dropped.
  again.LogEvent("x", twelve);
  again.AsyncInitialize(nullptr);
  Run(1);
  EXPECT_EQ(agent->Last.Keys().front(), "p1");
  EXPECT_EQ(agent->Last.Keys().back(), "p10");
}

TEST_F(Adapters, ACrashIsReportedAtTheNextStart) {
  // EXPECT_DEATH runs this in a child process. The reporter is therefore made inside it, and only
  // what it leaves in the folder reaches the test.
  const auto crash = [this] {
    CrashReporter reporter(Folder);
    Logger("Board").Error("the last words");
    std::raise(SIGSEGV);
  };
  EXPECT_DEATH(crash(), "");
  CrashReporter reporter(Folder);
  const auto report = reporter.TakeLastCrash();
  ASSERT_TRUE(report);
  EXPECT_THAT(*report, HasSubstr("signal 11"));
  EXPECT_THAT(*report, HasSubstr("ACrashIsReportedAtTheNextStart")) << "names functions";
  EXPECT_THAT(*report, HasSubstr("Board|the last words"));
  // Taking the report also removes it, so a crash is reported once.
  EXPECT_FALSE(reporter.TakeLastCrash());
}

TEST_F(Adapters, ReportsContainNoPersonalDataOrSecrets) {
  const CrashlyticsService service(std::make_shared<CrashReporter>(Folder));
  // An id found in one place is removed elsewhere in the text as well, as with "abcd" behind the
  // JSON. A value that is cut off is still hidden, while an empty one stays as it is.
  const struct {
    std::string Text, Reported;
  } cases[] = {
      {"player=me1 failed, player=you2", "player=[REDACTED] failed, player=[REDACTED]"},
      {R"({"requestId":"abcd","x":1} abcd)", R"({"requestId":"[REDACTED]","x":1} [REDACTED])"},
      {R"({"requestId":"cut off)", R"({"requestId":"[REDACTED])"},
      {"GET file?sig=secret&more", "GET file?sig=[REDACTED]"},
      {"https://a/b?sig=", "https://a/b?sig="},
      {"username (Anna) and username (Ben)", "username ([REDACTED]) and username ([REDACTED])"},
      {"playerData.gameSparksId=1234 GameSparksService.UserId=5678",
       "playerData.gameSparksId=[REDACTED] GameSparksService.UserId=[REDACTED]"},
      {"nothing to hide", "nothing to hide"},
  };
  for (const auto& one : cases) EXPECT_EQ(service.RemoveUniqueIds(one.Text), one.Reported);

  // Everything up to the last line of the logger goes, even the "Target" above it, so the trace
  // begins with the code that logged. A trace without such lines stays whole.
  EXPECT_EQ(
      CrashlyticsService::RemoveLoggingLines("Target\nLogger::Write\nLogger::Error\nBoard::Drop\nmain\n"),
      "Board::Drop\nmain\n");
  EXPECT_EQ(CrashlyticsService::RemoveLoggingLines("Board::Drop\n"), "Board::Drop\n");
}

TEST_F(Adapters, RecordsMakeRoomAndEndWithTheConsent) {
  Recorder recorder(Folder / "some.jsonl", 200);
  // Ten records don't fit into 200 bytes. Older ones move to the ".old" file, and the newest is in
  // the current one.
  for (int i = 0; i < 10; ++i) recorder.Write("event", {{"number", i}});
  const std::string now = TextResources::ReadFile(Folder / "some.jsonl").value();
  EXPECT_LE(now.size(), 200u);
  EXPECT_THAT(now, HasSubstr(R"("number":9)"));
  EXPECT_THAT(TextResources::ReadFile(Folder / "some.jsonl.old").value(), HasSubstr(R"("number")"));
  // This switch is shared by all recorders, so it is turned back directly after the write that
  // must leave no trace.
  Recorder::IsSilenced = true;
  recorder.Write("event", {});
  Recorder::IsSilenced = false;
  EXPECT_EQ(TextResources::ReadFile(Folder / "some.jsonl").value(), now);

  // Another player takes over the device.
  Recorder::DeleteAll();
  EXPECT_FALSE(std::filesystem::exists(Folder / "some.jsonl.old"));
  // The same recorder goes on after the deletion and begins an empty file, so nothing of the
  // previous player's records returns.
  recorder.Write("event", {{"number", 10}});
  const std::string next = TextResources::ReadFile(Folder / "some.jsonl").value();
  EXPECT_THAT(next, testing::AllOf(HasSubstr(R"("number":10)"), testing::Not(HasSubstr(R"("number":9)"))));
}
