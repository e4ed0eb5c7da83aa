/*
 * Lets two people exchange gifts through one social network store and checks that a life is given,
 * counted and sent once when requests fail, answers get lost or saving is impossible. Ann's side
 * is a whole OnlineDevice with an inbox, while Ben is a second SocialNetwork on the same store.
 * Tests plant a fault with Fail, run a step with Ask or Sync, which wait for the callback, and
 * then compare the inbox, the saved file and the network. Further tests cover permissions, the
 * change of account, the parsing of requests and the achievements.
 */
#include <gmock/gmock.h>

#include "NoFriends.h"
#include "TestFolder.h"
#include "engine/platform/Preferences.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/TimeUtils.h"
#include "meta/account/PlayerDataStore.h"
#include "services/online/OnlineDevice.h"
#include "services/social/AchievementService.h"
#include "services/social/FacebookService.h"
#include "services/social/GooglePlayService.h"
#include "services/social/InboxService.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

int64_t (*const RealClock)() = TimeUtils::Source;
// The clock is a plain function pointer, whose lambda can't capture anything, so the offset has to
// be a global. It is not set back between tests; time just goes on.
std::atomic<int64_t> timePassed = 0;

/// Ann with her inbox, and Ben, who only uses the network.
class InboxTest : public testing::Test {
 protected:
  InboxTest() {
    // Replaced before the device starts, so that its services see the shifted time from the
    // beginning.
    TimeUtils::Source = +[] { return RealClock() + timePassed; };
    Device.Provide<ISocialService>(Friends);
    Device.Start();
    EXPECT_TRUE(Device.Connect());
    Device.Await([this](auto done) { Network.Initialize(done); });
    Ben.RequestSocialLogin = [](const auto& answer) { answer(SocialLogin{"Ben", "bear", {1, 1, {0}}}); };
    Ask([this](auto done) { Ben.LogInWithReadPermissions({}, done); });
  }
  ~InboxTest() override { TimeUtils::Source = RealClock; }
  /// Friends accept one life a day.
  static void WaitADay() { timePassed += TimeUtils::MILLISECONDS_IN_A_DAY; }

  // Turns a request with a callback into a call that returns the answer. The answer is stored
  // before done is called, because done ends the waiting.
  SocialResult Ask(const std::function<void(SocialNetwork::Callback)>& start) {
    SocialResult result;
    Device.Await([&](auto done) {
      start([&result, done](const SocialResult& answer) {
        result = answer;
        done();
      });
    });
    return result;
  }
  // The fault hits one request and is then used up, so a repeated attempt gets through.
  void Fail(OnlineFault::Kinds kind, const char* request) {
    Device.Store.AddFault({kind, request, "", 0, 1});
  }
  void Sync() {
    Device.Await([this](auto done) { Inbox.Sync(done); });
  }

  /// The state that a killed game would load at its next start.
  std::shared_ptr<PlayerData> ReadKept() const {
    // Opens the file a second time instead of asking the device, so the result shows what was
    // written and not what is in memory.
    KQDataStore file(Folder / "ann");
    return PlayerDataStore(file).LoadPlayer();
  }

  const std::filesystem::path Folder = MakeTestFolder();
  NoFriends Friends;
  OnlineDevice Device{Folder / "ann", Folder / "online"};
  LocalizationManager Texts{"English", std::make_shared<SingleFileJsonLanguageLoader>("Localizations/")};
  SocialNetwork Network{Device.Store, Engine::Current().GetPreferences()};
  FacebookService Facebook{Network, Device.Player, Device.Authentication};
  InboxService Inbox{Facebook, Device.Player, Device.Account};
  Preferences BensDevice{Folder / "ben.json"};
  // Shares the store with Ann's network but has preferences of its own, which keeps the two logins
  // apart.
  SocialNetwork Ben{Device.Store, BensDevice};
};

}  // namespace

TEST_F(InboxTest, AGiftIsTakenOnceWhateverTheNetworkForgets) {
  const std::string gift = AppRequestHelper::MakeData(AppRequest::SendLives(1));
  EXPECT_EQ(gift, R"({"type":"Lives","count":1})");
  ASSERT_TRUE(Ask([&](auto done) { Ben.SendAppRequest({"gift", "", "", {Facebook.UserId()}, gift}, done); }));

  // The gift is fetched, but its removal from the network fails, so the next sync will find it
  // there again.
  Fail(OnlineFault::Kinds::Away, "SocialDelete");
  Sync();
  ASSERT_EQ(Inbox.GetMessages().size(), 1u);
  EXPECT_EQ(Inbox.GetMessages()[0].from, "Ben");
  EXPECT_EQ(ReadKept()->Inbox.size(), 1u) << "or it is gone with the network's";
  // The player accepts the gift before the network is notified.
  Inbox.DeleteLivesMessageBatch({*Inbox.GetMessages()[0].id});
  // A reference, so the checks below see the list change. The accepted gift is remembered here
  // until the network has deleted it, which keeps the second sync from showing it again.
  const auto& read = Device.Account.AccountData.ReadRequests;
  EXPECT_EQ(read.size(), 1u);
  Sync();
  EXPECT_THAT(Inbox.GetMessages(), IsEmpty());
  EXPECT_TRUE(Device.RunUntil([&] { return read.empty(); }));
  const SocialHistoryData& history = Device.Account.PlayerData->History.Social;
  // The gift was fetched twice, but it counts as received once.
  EXPECT_EQ(history.LifetimeReceivedLives, 1);
  EXPECT_EQ(history.LifetimeAcceptedLives, 1);
}

// The device fetches the gift again, as after another device has accepted it.
TEST_F(InboxTest, AnAcceptedGiftGivesNoSecondLife) {
  const std::string gift = AppRequestHelper::MakeData(AppRequest::SendLives(1));
  ASSERT_TRUE(Ask([&](auto done) { Ben.SendAppRequest({"gift", "", "", {Facebook.UserId()}, gift}, done); }));
  Fail(OnlineFault::Kinds::Away, "SocialDelete");
  Sync();
  ASSERT_EQ(Inbox.GetMessages().size(), 1u);
  const std::string id = *Inbox.GetMessages()[0].id;
  LivesModule& lives = Device.Player.LivesModule;
  lives.LoseLives(3, "lose");
  // The second call with the same request id also reports success but adds nothing: three lives
  // lost and one gained leave the maximum minus 2.
  for (int tries = 0; tries < 2; ++tries) EXPECT_TRUE(lives.AddLives(1, true, "inbox", id));
  EXPECT_EQ(lives.GetLives(), LivesModule::GenerationMax - 2);
  Inbox.DeleteMessages({id});
  // Without this list the device no longer knows the request as read, as if another device had
  // accepted it. The gift must be recognised all the same.
  Device.Account.AccountData.ReadRequests.clear();
  Sync();
  EXPECT_THAT(Inbox.GetMessages(), IsEmpty());
}

TEST_F(InboxTest, AFullInboxLeavesGiftsAtTheNetworkUntilThereIsRoom) {
  std::vector<FacebookGiftData>& inbox = Device.Account.PlayerData->Inbox;
  // Starts at 1 and so leaves room for exactly one more message.
  for (size_t i = 1; i < InboxService::MaxMessages; ++i) {
    inbox.emplace_back().id = "old" + std::to_string(i);
  }
  const std::string gift = AppRequestHelper::MakeData(AppRequest::SendLives(1));
  for (const char* id : {"one", "two", "three"}) {
    ASSERT_TRUE(Ask([&](auto done) { Ben.SendAppRequest({id, "", "", {Facebook.UserId()}, gift}, done); }));
    // Without the day between them, the second and third gift would be turned down.
    WaitADay();
  }
  Sync();
  EXPECT_EQ(inbox.size(), InboxService::MaxMessages);
  EXPECT_EQ(Inbox.DeleteMessages({"old1", "old2", "old3"}), 3);
  // One of the three gifts filled the inbox. Removing three old messages leaves the maximum minus
  // 3, and the two waiting gifts bring it to the maximum minus 1, without another Sync from the
  // test.
  EXPECT_TRUE(Device.RunUntil([&] { return inbox.size() == InboxService::MaxMessages - 1; }));
  EXPECT_EQ(inbox.back().from, "Ben");
}

// Saving fails, as on a full or read-only disk.
TEST_F(InboxTest, AGiftStaysAtTheNetworkUntilTheDeviceHasKeptIt) {
  const std::string gift = AppRequestHelper::MakeData(AppRequest::SendLives(1));
  ASSERT_TRUE(Ask([&](auto done) { Ben.SendAppRequest({"gift", "", "", {Facebook.UserId()}, gift}, done); }));
  const auto countAtNetwork = [&] {
    // A deletion may still be under way, and counting before it is done would give the wrong
    // number.
    Device.Store.WaitUntilIdle(std::chrono::seconds(10));
    const SocialResult said = Ask([&](auto done) { Network.Get("/me/apprequests", done); });
    return AppRequestHelper::ReadRequests(said.RawResult).size();
  };
  const std::string inTheWay = KQDataStore::GetTempPath(Folder / "ann");
  // A directory at the path of the temporary file makes the saving fail. The gift then shows in
  // the inbox but must stay at the network, as the device would lose it at a restart.
  std::filesystem::create_directory(inTheWay);
  Sync();
  EXPECT_EQ(Inbox.GetMessages().size(), 1u);
  EXPECT_EQ(countAtNetwork(), 1u);
  std::filesystem::remove(inTheWay);
  Sync();
  EXPECT_EQ(Inbox.GetMessages().size(), 1u);
  EXPECT_EQ(countAtNetwork(), 0u);
}

TEST_F(InboxTest, ALifeIsSentOnceThoughItsAnswerIsLost) {
  // The second friend has no user id, and must not keep the life from reaching Ben.
  const ISocialService::Friends friends{{"Ben", Ben.CurrentAccessToken()->UserId, "", ""},
                                        {"Nobody", "", "", ""}};
  const auto send = [&] {
    bool isSent = false;
    Device.Await([&](auto done) {
      Inbox.SendLives(1, friends, [&isSent, done](bool isDone) {
        isSent = isDone;
        done();
      });
    });
    return isSent;
  };
  // The network takes the request and just its answer is lost. The first attempt thus reports a
  // failure, and the second must succeed without creating another gift.
  Fail(OnlineFault::Kinds::AnswerLost, "SocialRequest");
  EXPECT_FALSE(send());
  EXPECT_TRUE(send());
  const auto count = [&] {
    return AppRequestHelper::ReadRequests(Ask([&](auto done) { Ben.Get("/me/apprequests", done); }).RawResult)
        .size();
  };
  EXPECT_EQ(count(), 1u);
  // Nothing failed this time: Ben has had his life for today, so a further one is refused.
  EXPECT_FALSE(send());
  WaitADay();
  EXPECT_TRUE(send());
  EXPECT_EQ(count(), 2u) << "another one";
  EXPECT_EQ(ReadKept()->History.Social.LifetimeSentLives, 2) << "or the next one passes for the last";

  // A different player uses the device.
  WaitADay();
  // The first life of the new player must count as a new gift, not as a repeat of one sent by the
  // player before.
  Device.Account.SwitchPlayer(Device.Account.MakeNewPlayer("another"), nullptr);
  EXPECT_TRUE(send());
  EXPECT_EQ(count(), 3u);
}

TEST_F(InboxTest, TheNetworkTellsWhatThePlayerAllowed) {
  // The fixture logged Ben in without permissions, so he logs in again with two.
  Ask([this](auto done) { Ben.LogInWithReadPermissions({"email", "user_friends"}, done); });
  FacebookService bens{Ben, Device.Player, Device.Authentication};
  std::vector<std::string> granted;
  Device.Await([&](auto done) {
    bens.GetPermissions([&granted, done](const auto& all) {
      granted = all;
      done();
    });
  });
  EXPECT_THAT(granted, ElementsAre("email", "user_friends"));
}

TEST_F(InboxTest, TheGameServicesFollowThePlayerToAnotherAccount) {
  GameServices platform(Device.Store);
  GooglePlayService signIn(platform, Engine::Current().GetPreferences());
  // The step makes connecting to an account sign in to the game services again, which is what
  // changes the local user below.
  Device.Initializer.Steps.Add("GooglePlayService::AuthenticateAgain", [&] { signIn.AuthenticateAgain(); });
  Device.Await([&](auto done) { signIn.Authenticate([done](bool) { done(); }); });
  const std::string first = platform.LocalUser().Id;
  EXPECT_NE(first, "");
  // Puts the second account straight into the database, so that ConnectAs finds it. The temporary
  // connection is gone at the end of the statement.
  SqliteConnection(Device.Store.Folder() + "/" + EmbeddedService::FileName)
      .Run(
          "INSERT INTO Accounts (Id, Document, Revision) VALUES ('other', '{\"QuillbayId\": \"other\"}', 1)");
  Device.Disconnect();
  Device.Person = "Ben";
  ASSERT_TRUE(Device.ConnectAs("other"));
  ASSERT_EQ(Device.BackEndService.UserId(), "other");
  // The new sign-in finishes some time after the connection, so the test has to wait for the other
  // id.
  EXPECT_TRUE(Device.RunUntil([&] { return platform.LocalUser().Id != first; }, 3000));
}

TEST(AppRequests, SkipRequestsWithoutGift) {
  // Requests 2, 3 and 5 are dropped, for text that is no JSON, for missing data and for an unknown
  // type. Request 4 stays although it names no sender and no count.
  const auto gifts = AppRequestHelper::ReadRequests(R"({"data": [
      {"id": "1", "from": {"name": "Ben", "id": "b"}, "data": "{\"type\":\"AskForLives\",\"count\":1}"},
      {"id": "2", "data": "no gift"}, {"id": "3"}, {"id": "5", "data": "{\"type\":\"OfNextVersion\"}"}, {"id": "4", "data": "{\"type\":\"Lives\"}"}]})");
  ASSERT_EQ(gifts.size(), 2u);
  EXPECT_EQ(gifts[0].type, GiftType::AskForLives);
  EXPECT_EQ(gifts[0].fromId, "b");
  EXPECT_EQ(gifts[1].id, "4");
  EXPECT_FALSE(gifts[1].from);
  EXPECT_THAT(AppRequestHelper::ReadRequests("<html>"), IsEmpty());
}

TEST(Achievements, AreEarnedByLevelsAndGates) {
  EXPECT_THAT(AchievementService::FindEarned(9, 0), IsEmpty());
  EXPECT_THAT(AchievementService::FindEarned(10, 2), ElementsAre("level-10", "gate-1", "gate-2"));
  // Five in all, though level 10 and one for each of the five gates would already make six: not
  // every gate has its own.
  EXPECT_EQ(AchievementService::FindEarned(25, 5).size(), 5u);
}
