/*
 * Sends requests through an OnlineStore to a service that runs in this process on a temporary
 * folder, and checks messages, failures, sessions and the cleaning up of files. Answers and
 * messages reach the test only while RunUntil updates the task queue; Ask builds on that to wait
 * for a single answer. LogIn must come before Save, since it sets both the session of the store
 * and the user id that Save writes into the document. Two clients on one folder act as two games
 * of the same player.
 */
#include "sdk/online/OnlineStore.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "TestFolder.h"
#include "framework/core/MapValue.h"
#include "framework/threading/BaseTaskQueueRunner.h"
#include "framework/values/Guid.h"
#include "framework/values/IgnoredErrorConfiguration.h"
#include "sdk/online/OnlineClient.h"
#include "service/EmbeddedService.h"
#include "service/OnlineDatabase.h"
#include "service/ServiceProtocol.h"
#include "service/SqliteConnection.h"

namespace {

using namespace std::chrono_literals;
using Answer = OnlineAnswer<AnyValue::Map>;

/// Sends any request. The folder has a service in this process.
struct TestClient : OnlineClient {
  // The base class is constructed before Own, so its constructor may keep the reference but can't
  // use the store yet.
  explicit TestClient(const std::string& folder, const ServiceLink::Factory& connect = nullptr)
      : OnlineClient(Own), Own(folder, connect) {}
  using OnlineClient::Ask;
  OnlineStore Own;
};

class OnlineStoreTest : public testing::Test {
 protected:
  bool RunUntil(const std::function<bool()>& isDone) {
    // Waits at most 12000 times 5 ms, about a minute. The update runs the waiting callbacks on
    // this thread, so the tests need no locks for their counters.
    for (int i = 0; i < 12000 && !isDone(); ++i) {
      std::this_thread::sleep_for(5ms);
      _runner.Update(0.005f);
    }
    return isDone();
  }
  Answer Ask(TestClient& client, const std::string& name, const AnyValue::Map& said = {}) {
    std::optional<Answer> answer;
    client.Ask(name, said, [&](Answer came) { answer = std::move(came); });
    // Nothing has updated the queue since the request, so an answer at this point would have come
    // from inside Ask.
    EXPECT_FALSE(answer) << "never inside the call";
    EXPECT_TRUE(RunUntil([&] { return answer.has_value(); }));
    // After a timeout the caller gets an empty answer, and its own checks fail instead of reading
    // a missing value.
    return answer.value_or(Answer());
  }
  /// Logs in to the account of the secret.
  Answer LogIn(TestClient& client) {
    // Each client of a test sends the same secret and so reaches the same account. Without a
    // successful answer, the user and the session stay as they were.
    Answer answer = Ask(client, "DeviceAuthenticationRequest", {{"deviceSecret", _secret}});
    if (answer) _user = TextIn(answer.Value, "userId");
    if (answer) client.Own.SetSession({_user, TextIn(answer.Value, "session")});
    return answer;
  }
  Answer Save(TestClient& client) {
    const std::string document = R"({"Revision":1,"gameSparksId":")" + _user + "\"}";
    return Ask(client, "UpdatePlayerEvent",
               {{"playerData", AnyValue::Map{{"object", document}}}, {"force", "True"}});
  }

  BaseTaskQueueRunner _runner;
  // Differs for each test, as each has its own fixture.
  const std::string _secret = MakeGuid();
  std::string _user;
  const std::string _folder = MakeTestFolder() + "/online";
};

TEST_F(OnlineStoreTest, TellsTheOtherGamesOfAPlayer) {
  TestClient first(_folder), second(_folder);
  ASSERT_TRUE(LogIn(first));
  ASSERT_TRUE(LogIn(second));
  int ours = 0, theirs = 0;
  // The parameter is a reference, so the returned lambda increases the caller's counter and not a
  // copy.
  const auto count = [](int& messages) { return [&](const std::string&) { ++messages; }; };
  const auto oursHeard = first.Own.Listen(ServiceProtocol::PlayerUpdatedMessage, count(ours));
  const auto theirsHeard = second.Own.Listen(ServiceProtocol::PlayerUpdatedMessage, count(theirs));
  // The other game may only just have begun to listen.
  EXPECT_TRUE(RunUntil([&] {
    // Saves again in each round until the other game has heard of one.
    EXPECT_TRUE(Save(first));
    return theirs > 0;
  }));
  // However many saves that took, the game that sent them isn't told of its own changes.
  EXPECT_EQ(ours, 0);
}

// While the window is in the background, its main thread rests.
TEST_F(OnlineStoreTest, CombinesMessagesForAMainThreadThatRests) {
  TestClient first(_folder), second(_folder);
  ASSERT_TRUE(LogIn(first));
  ASSERT_TRUE(LogIn(second));
  int messages = 0;
  const auto heard =
      second.Own.Listen(ServiceProtocol::PlayerUpdatedMessage, [&](const std::string&) { ++messages; });
  EXPECT_TRUE(RunUntil([&] {
    EXPECT_TRUE(Save(first));
    return messages > 0;
  }));
  // Forgets the messages that were needed to find out that the second game listens.
  messages = 0;
  for (int i = 0; i < 20; ++i) {
    // Calls the client itself, because the Ask of the fixture would update the queue and so wake
    // the main thread that has to rest here.
    first.Ask("UpdatePlayerEvent",
              {{"playerData", AnyValue::Map{{"object", R"({"gameSparksId":")" + _user + "\"}"}}},
               {"force", "True"}},
              nullptr);
    // Lets each save finish before the next, so that there are really twenty changes and not one
    // combined request.
    first.Own.WaitUntilIdle(10s);
    std::this_thread::sleep_for(5ms);
  }
  EXPECT_TRUE(RunUntil([&] { return messages > 0; }));
  // Without combining, the twenty saves would deliver twenty messages at the first update.
  EXPECT_LT(messages, 5);
}

TEST_F(OnlineStoreTest, QueuedRequestsFailTogether) {
  // A local class can't use the automatic variables of its function, so these are static. They are
  // set again below in case the test is repeated in one process.
  static std::atomic<int> asked;
  static std::atomic<bool> areAllQueued;
  asked = 0, areAllQueued = false;
  struct SilentServer : ServiceLink {
    AnyValue::Map Ask(const std::string& name, const AnyValue::Map&, const std::string&,
                      std::chrono::seconds) override {
      if (name != "Hello") ++asked;
      // Blocks until the flag is true, and returns at once if it already is. This holds the first
      // request back until all five are queued.
      areAllQueued.wait(false);
      throw OnlineFailure("Couldn't connect to server");
    }
    std::string FilesAddress() const override { return ""; }
    void Wake() override {}
  };
  TestClient game(_folder, [](const std::string&) { return std::make_unique<SilentServer>(); });
  int failed = 0;
  for (int i = 0; i < 5; ++i) {
    game.Ask("SupportLetters", {}, [&](const Answer& came) {
      failed += came.Outcome == OnlineOutcome::NoAnswer;
      EXPECT_TRUE(IgnoredErrorConfiguration::ShouldIgnoreError(came.Error)) << "it would be reported";
    });
  }
  // The value must change before the notification, since a woken waiter looks at it again and
  // would go on sleeping.
  areAllQueued = true;
  areAllQueued.notify_all();
  EXPECT_TRUE(RunUntil([&] { return failed == 5; }));
  // Five requests failed but only one reached the server: the four behind it share its failure
  // instead of each waiting for their own.
  EXPECT_EQ(asked, 1);
}

TEST_F(OnlineStoreTest, SimulatesFaults) {
  TestClient game(_folder);
  ASSERT_TRUE(LogIn(game));
  // The faults for saves have a count of 1, so each one affects a single save, in the order in
  // which they were added.
  game.Own.AddFault({OnlineFault::Kinds::AnswerLost, "UpdatePlayerEvent", "", 0, 1});
  game.Own.AddFault({OnlineFault::Kinds::Refused, "UpdatePlayerEvent", "not today", 0, 1});
  // Names another request, so it must not affect the saves.
  game.Own.AddFault({OnlineFault::Kinds::Refused, "Other", "not today"});
  game.Own.AddFault({OnlineFault::Kinds::Slow, "UpdatePlayerEvent", "", 0.1, 1});
  EXPECT_EQ(Save(game).Outcome, OnlineOutcome::NoAnswer);
  // Only the answer was lost; the service had already stored the player's data.
  EXPECT_TRUE(Ask(game, "AccountDetailsRequest").Value.Contains("scriptData")) << "it arrived nevertheless";
  EXPECT_EQ(Save(game).Error, "not today");
  const auto before = std::chrono::steady_clock::now();
  EXPECT_TRUE(Save(game));
  // The third save succeeds but takes at least the 0.1 seconds of the slow fault.
  EXPECT_GE(std::chrono::steady_clock::now() - before, 100ms);

  // Has no count and lasts until the faults are cleared. The store notices by itself that the
  // service is gone and that it is back.
  game.Own.AddFault({OnlineFault::Kinds::Away});
  EXPECT_TRUE(RunUntil([&] { return !game.Own.IsAvailable(); }));
  EXPECT_EQ(Save(game).Outcome, OnlineOutcome::NoAnswer);
  game.Own.ClearFaults();
  EXPECT_TRUE(RunUntil([&] { return game.Own.IsAvailable(); }));
  EXPECT_TRUE(Save(game));
}

TEST_F(OnlineStoreTest, EndsTheSessionAfterTheFirstRefusedRequest) {
  TestClient game(_folder);
  ASSERT_TRUE(LogIn(game));
  // The count of 1 refuses a single request, so the same request succeeds after the new login.
  game.Own.AddFault(
      {OnlineFault::Kinds::Refused, "SupportLetters", ServiceProtocol::SessionEndedError, 0, 1});
  EXPECT_FALSE(Ask(game, "SupportLetters"));
  EXPECT_EQ(game.Own.GetSession().User, "") << "the game logs in again only without a session";
  ASSERT_TRUE(LogIn(game));
  EXPECT_TRUE(Ask(game, "SupportLetters"));
  EXPECT_EQ(game.Own.GetSession().User, _user);
}

TEST_F(OnlineStoreTest, WaitsForAFolderThatCantBeUsed) {
  { std::ofstream(_folder) << "in the way"; }
  // A plain file now has the name of the folder, so the service can't start there.
  TestClient game(_folder);
  EXPECT_EQ(LogIn(game).Outcome, OnlineOutcome::NoAnswer);
  EXPECT_FALSE(game.Own.IsAvailable());
  std::filesystem::remove(_folder);
  // Nobody asks again in the meantime: the store itself has to keep trying after the file is gone.
  EXPECT_TRUE(RunUntil([&] { return game.Own.IsAvailable(); }));
  EXPECT_TRUE(LogIn(game));
}

TEST_F(OnlineStoreTest, ReplacesADamagedDatabase) {
  { EXPECT_TRUE(LogIn(*std::make_unique<TestClient>(_folder))); }
  { std::ofstream(_folder + "/damaged-1700000000000.sqlite") << "an earlier one"; }
  {
    // Damages all pages except the first, which lists the tables.
    std::fstream file(_folder + "/service.sqlite", std::ios::in | std::ios::out);
    // Skips the first page of 4096 bytes. The client that made the database is already destroyed,
    // so its service doesn't write to the file at the same time.
    file.seekp(4096);
    for (int i = 0; i < 100'000; ++i) file.put('?');
  }
  const auto count = [this](const std::string& start) {
    const std::filesystem::directory_iterator files(_folder);
    return std::count_if(begin(files), end(files), [&](const auto& file) {
      return file.path().filename().string().starts_with(start);
    });
  };
  {
    TestClient game(_folder);
    EXPECT_TRUE(LogIn(game));
    // There was an earlier damaged file and a new one has been set aside, yet only one is left.
    EXPECT_EQ(count("damaged-"), 1);
    EmbeddedService::DeleteEarlierGame(_folder, "Ann");
    EXPECT_EQ(count("damaged-"), 1) << "it may have the only copy of Ben's game";
    EmbeddedService::DeletePersonalFiles(_folder, "", "");
    EXPECT_EQ(count("damaged-"), 0);
    EXPECT_TRUE(Save(game)) << "the service that runs keeps its database";
  }
}

TEST_F(OnlineStoreTest, DeletesOnlyThePlayersOwnGame) {
  { EXPECT_TRUE(LogIn(*std::make_unique<TestClient>(_folder))); }
  std::filesystem::create_directories(_folder + "/support/letters");
  const std::string file = _folder + "/" + EmbeddedService::FileName,
                    mark = _folder + "/" + EmbeddedService::ServerMark;
  // Opens a new connection for each question, so none remains open when the file is deleted at the
  // end.
  const auto count = [&](const std::string& table) {
    return SqliteConnection(file).Run("SELECT * FROM " + table).size();
  };
  // Together with the account of the login, there are now three.
  SqliteConnection(file).Run("INSERT INTO Accounts (Id, Player) VALUES ('a', 'Ann'), ('b', 'Ben')");
  { const std::ofstream server(mark); }
  EmbeddedService::DeleteEarlierGame(_folder, "Ann");
  EXPECT_EQ(count("Accounts"), 3) << "Ann may return to the server that uses the folder";
  EmbeddedService::DeletePersonalFiles(_folder, "Ann", "");
  EXPECT_EQ(count("Accounts"), 2) << "Ann wanted her data to be deleted";
  std::filesystem::remove(mark);
  EmbeddedService::DeleteEarlierGame(_folder, "Ann");
  // The account of the login, which belongs to no named player, goes as well: of the two that were
  // left, only Ben's remains.
  EXPECT_EQ(count("Accounts"), 1) << "Ben's game waits until he joins the server, too";
  EXPECT_EQ(count("ForgottenIds"), 0) << "Ann may return to this service";
  // With Ben's account the last one goes, and so the database and the support folder disappear
  // entirely.
  EmbeddedService::DeleteEarlierGame(_folder, "Ben");
  EXPECT_FALSE(std::filesystem::exists(file) || std::filesystem::exists(_folder + "/support"));
}

}  // namespace
