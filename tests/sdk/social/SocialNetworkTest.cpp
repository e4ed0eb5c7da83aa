/*
 * Lets several players' games use one social network in a shared folder and checks logins,
 * sessions and requests between players. Each Device has its own settings and store, so the
 * devices share only what the service keeps. Wait turns a call with a callback into one that
 * returns its result, and LogIn plays the part of the login window. The fixture starts ThreadUtil
 * before a test and ends it afterwards, because the simulated window answers through it.
 */
#include "sdk/social/SocialNetwork.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "TestFolder.h"
#include "engine/platform/Preferences.h"
#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/network/HttpClient.h"
#include "framework/threading/BaseTaskQueueRunner.h"
#include "framework/threading/ThreadUtil.h"

namespace {

using namespace std::chrono_literals;

class SocialNetworkTest : public testing::Test {
 protected:
  /// A player's game. All use one service.
  struct Device {
    // The network refers to the settings and the store, so both are declared before it and
    // destroyed after it.
    Device(const std::string& folder, const std::string& device)
        : Settings(folder + "/" + device + ".json"), Store(folder), Network(Store, Settings) {}
    Preferences Settings;
    OnlineStore Store;
    SocialNetwork Network;
  };

  SocialNetworkTest() { ThreadUtil::Init(); }
  ~SocialNetworkTest() override { ThreadUtil::Quit(); }
  SocialResult Wait(const std::function<void(SocialNetwork::Callback)>& ask) {
    std::optional<SocialResult> answer;
    ask([&](const SocialResult& result) { answer = result; });
    EXPECT_FALSE(answer) << "never inside the call";
    // Waits at most 20000 times 2 ms, about 40 seconds. Both updates are needed: the queue
    // delivers the service's answers, and ThreadUtil delivers the answer of the login window.
    for (int i = 0; i < 20000 && !answer; ++i) {
      std::this_thread::sleep_for(2ms);
      _runner.Update(0.002f);
      ThreadUtil::Update();
    }
    return answer.value_or(SocialResult{.Error = "no answer"});
  }
  SocialResult LogIn(SocialNetwork& network, const std::string& name) {
    return Wait([&](const auto& done) {
      network.RequestSocialLogin = [=](const SocialNetwork::LoginCallback& answer) {
        // Answers one update later, as a window would. The lambda copies the callback and the name
        // because it runs after this function has returned. An empty name means that the player
        // closed the window.
        ThreadUtil::WaitForCount(1, [=] {
          answer(name.empty() ? std::nullopt
                              : std::optional(SocialLogin{name, "face of " + name, Image{1, 1, {~0u}}}));
        });
      };
      network.LogInWithReadPermissions({"public_profile"}, done);
    });
  }
  AnyValue::List ListRequests(SocialNetwork& network) {
    const SocialResult result = Wait([&](const auto& done) { network.Get("/me/apprequests", done); });
    const AnyValue list = ParseJson(result.RawResult);
    // Expects a successful answer with a "data" list, so the player must be logged in.
    return *list.As<AnyValue::Map>()->Find("data")->As<AnyValue::List>();
  }
  size_t CountRequests(SocialNetwork& network) { return ListRequests(network).size(); }

  static constexpr const char* Life = R"({"type":"Lives","count":1})";

  BaseTaskQueueRunner _runner;
  // The "%20" would be decoded if the path were used as an address.
  const std::string _folder = MakeTestFolder() + "/social%20network";
};

TEST_F(SocialNetworkTest, PeopleAreKnownByNameWithAnyPicture) {
  Device anna(_folder, "a"), tablet(_folder, "b");
  EXPECT_TRUE(LogIn(anna.Network, "").IsCancelled);
  EXPECT_FALSE(anna.Network.IsLoggedIn());
  ASSERT_TRUE(LogIn(anna.Network, "Anna"));
  // Another device, another picture and a small first letter still lead to the same user.
  ASSERT_TRUE(LogIn(tablet.Network, "anna"));
  const std::string id = anna.Network.CurrentAccessToken()->UserId;
  EXPECT_EQ(tablet.Network.CurrentAccessToken()->UserId, id);
  const HttpClient http(_folder);
  EXPECT_TRUE(http.SendAndWait({.Url = anna.Network.Host() + "/" + id + "/picture"}).IsSuccess());

  // The session remains valid after the game has ended, until the network deletes it.
  SocialNetwork again(anna.Store, anna.Settings);
  again.Initialize(nullptr);
  EXPECT_TRUE(again.IsLoggedIn());
  EXPECT_TRUE(Wait([&](const auto& done) { again.RefreshCurrentAccessToken(done); }));
  SocialNetwork running(anna.Store, anna.Settings);
  // Ends the session in the service. The other two networks still believe in it until their next
  // request fails, which logs them out.
  anna.Network.LogOut();
  EXPECT_FALSE(Wait([&](const auto& done) { running.Get("/me", done); }));
  EXPECT_FALSE(running.IsLoggedIn());
  EXPECT_FALSE(Wait([&](const auto& done) { again.RefreshCurrentAccessToken(done); }));
  EXPECT_FALSE(again.IsLoggedIn());
  EXPECT_EQ(again.FaceOf(id), "face of Anna") << "to join a server with the same picture";
}

TEST_F(SocialNetworkTest, ARequestArrivesOnceHoweverOftenItIsSent) {
  Device anna(_folder, "a"), ben(_folder, "b");
  ASSERT_TRUE(LogIn(anna.Network, "Anna"));
  ASSERT_TRUE(LogIn(ben.Network, "Ben"));
  // The first value identifies the gift and is what makes repeated sending harmless.
  const SocialAppRequest gift{"gift-1", "", "", {ben.Network.CurrentAccessToken()->UserId}, Life};
  anna.Store.AddFault(
      {.Kind = OnlineFault::Kinds::AnswerLost, .Request = "SocialRequest", .Text = "", .Count = 1});
  // The service received the gift, but the sender sees a failure and therefore sends it again.
  EXPECT_FALSE(Wait([&](const auto& done) { anna.Network.SendAppRequest(gift, done); }));
  EXPECT_TRUE(Wait([&](const auto& done) { anna.Network.SendAppRequest(gift, done); }));
  EXPECT_EQ(CountRequests(ben.Network), 1u);
  EXPECT_EQ(CountRequests(anna.Network), 0u);

  const std::string id = TextIn(*ListRequests(ben.Network)[0].As<AnyValue::Map>(), "id");
  // The call succeeds although it deletes nothing: the request belongs to the one who received it.
  EXPECT_TRUE(Wait([&](const auto& done) { anna.Network.Delete("/" + id, done); }));
  EXPECT_EQ(CountRequests(ben.Network), 1u) << "only Ben may";
  EXPECT_TRUE(Wait([&](const auto& done) { ben.Network.Delete("/" + id, done); }));
  // Ben has already deleted the gift, so accepting it a third time must not bring it back.
  EXPECT_TRUE(Wait([&](const auto& done) { anna.Network.SendAppRequest(gift, done); }));
  EXPECT_EQ(CountRequests(ben.Network), 0u) << "it has been there";
}

}  // namespace
