/*
 * Sends a player's typical requests, mostly with random changes, and checks that no answer reports
 * a fault or contains a text that only Vera knows. The test seeds the generator and stores the
 * secret with two of Vera's requests. Then new friends of hers, one after the other, send batches
 * until the time is over or a check fails. A batch picks requests, changes their JSON text and
 * waits for the answers, and the requests that end a player's access come last. Finally Vera's
 * document and her log-in must be as before.
 */
#include <random>

#include "ServiceTest.h"
#include "service/ServiceProtocol.h"

/// Sends requests of players with random changes. GAME_RANDOM_SECONDS makes it run longer, with other
/// requests each time.
class RandomRequestsTest : public ServiceTest {
 protected:
  using List = AnyValue::List;
  // Keeps the data as values, not as text, so that each sending can write and change it anew.
  struct Request {
    std::string Name;
    DataMap Said;
  };
  /// Parts of Vera's data that others must not see.
  static constexpr const char* Secret = "known only to Vera";

  // Tests that want low limits pass 0.05 here. This one sends its batches from a single address,
  // and refusals for too many attempts would keep requests from the code under test.
  RandomRequestsTest() : ServiceTest(1e6) {}

  // Returns 0 to `count` - 1. `count` must not be 0, so callers check for empty texts first.
  size_t Roll(size_t count) { return Chance() % count; }
  // The result refers into `all`, which must not be empty and must outlive the reference.
  template <class T>
  const T& Pick(const std::vector<T>& all) {
    return all[Roll(all.size())];
  }

  // Asks for a password and makes a purchase first, so that the requests carry a valid order,
  // receipt and signature. With invented ones they would fail at the first check.
  std::vector<Request> TypicalRequests(const Player& player) {
    // The document is JSON text inside the JSON request, which is why `Change` also looks into
    // strings.
    const auto document = [](const std::string& key, const std::string& text) {
      return DataMap{{key, DataMap{{"object", text}}}};
    };
    DataMap update = document("playerData", DocumentOf(player.Session));
    update.Set("force", "True");
    DataMap patch = document(
        "patch", R"([{"op":"replace","path":"/Revision","value":2},{"op":"add","path":"/List","value":[1]},)"
                 R"({"op":"remove","path":"/CoinBalance"}])");
    patch.Set("revision", 2);
    const std::string password = PasswordOf(player);
    const DataMap payment =
        Ask("BillingPurchase", {{"productId", "com.corvane.qbay.coins.499"}}, player.Session);
    const DataMap order{{"orderId", TextIn(payment, "orderId")}};
    const auto get = [&](const char* path) {
      return Request{"SocialGet", {{"token", player.Token}, {"path", path}, {"host", "https://example.com"}}};
    };
    // Some entries name Vera's ids, so even without changes they ask about another player.
    return {{"DeviceAuthenticationRequest",
             {{"deviceSecret", player.Secret}, {"dataVersion", ServiceProtocol::DataVersion}}},
            {"AuthenticationRequest", {{"userName", player.User}, {"password", password}}},
            {"IsAccountDeleted", {{"userName", player.User}, {"password", password}}},
            {"SocialConnectRequest", {{"accessToken", player.Token}, {"onlyAccount", player.User}}},
            {"AccountDetailsRequest", {}},
            {"ListGameFriendsRequest", {{"only", Vera.User}}},
            {"UpdatePlayerEvent", update},
            {"PatchPlayerEvent", patch},
            {"ClientLogEvent", {{"payload", DataMap{{"stack", "line 1"}}}}},
            {"AddToCollectionEvent",
             {{"Collection", "playerReplayLog"}, {"Data", "moves"}, {"OptionalKey", DataMap{{"level", 1}}}}},
            {"InboxUpdatedEvent", {{"inboxPlayerId", Vera.User}}},
            {"GetDlcMetaData", {}},
            {"GetDownloadable", {{"shortCode", "bundle"}}},
            {"LiveOpsVariables", {}},
            {"LiveOpsMessages", {{"known", "version"}}},
            {"GameSignIn", {}},
            {"GameProgress", {{"achievement", "gate-1"}, {"percent", 50}}},
            {"GameAchievements", {}},
            {"GameScore", {{"points", 7}}},
            {"GameLeaderboard", {}},
            {"GdprCheckConsent", {}},
            {"GdprConsent", {}},
            {"GdprPortability", {{"identifiers", DataMap{{"account", Vera.User}}}}},
            {"GdprCheckPortability", {{"claimCode", "0123456789ABCDEF"}}},
            {"TakeInstantReplay", {}},
            {"SocialLogIn",
             {{"name", "Eve"}, {"password", "secret"}, {"isNew", true}, {"picture", "iVBORw0KGgo="}}},
            {"SocialRefresh", {{"token", player.Token}}},
            get("me"),
            get("me/permissions"),
            get("me/invitable_friends"),
            get("me/apprequests"),
            {"SocialRequest",
             {{"token", player.Token},
              {"id", MakeGuid()},
              {"to", List{Vera.Person}},
              {"data", R"({"type":"Lives"})"}}},
            {"SocialDelete", {{"token", player.Token}, {"id", "request"}}},
            {"SocialJoin", {{"token", player.Token}, {"circle", "code"}}},
            {"BillingInit", {}},
            {"BillingInventory", {}},
            {"BillingPurchase", {{"productId", "com.corvane.qbay.coins.999"}, {"isPending", true}}},
            {"BillingConsume", order},
            {"GooglePlayBuyGoodsRequest",
             {{"signedData", TextIn(payment, "receipt")}, {"signature", TextIn(payment, "signature")}}},
            {"ListBoughtGoodsRequest", {}},
            {"ConsumeVirtualGoodRequest", order},
            {"ListVirtualGoodsRequest", {}},
            {"SupportAnswerCount", {}},
            {"SupportLetters", {}},
            {"SupportSend", {{"text", "Help!"}, {"about", DataMap{{"device", "desk"}}}}},
            {"Messages", {}}};
  }

  /// After these, further requests of the player are refused.
  std::vector<Request> LastRequests(const Player& player) {
    return {{"SocialLogOut", {{"token", player.Token}}}, {"GdprRtbf", {{"password", PasswordOf(player)}}}};
  }

  AnyValue MakeOddValue() {
    // The length is given because the text begins with a zero byte. The last two bytes are one
    // UTF-8 letter.
    static const std::string letters("\0'\"?%;\\\n\xc3\xa4", 10);
    // Not static, unlike `letters`, since the values contain the ids of this test's Vera.
    const std::vector<AnyValue> values = {AnyValue(),
                                          true,
                                          -1,
                                          std::numeric_limits<int64_t>::max(),
                                          std::numeric_limits<int64_t>::min(),
                                          1e300,
                                          "",
                                          letters,
                                          "../" + Vera.User,
                                          "' OR 1 = 1 --",
                                          std::string(10'000, 'x'),
                                          "{\"QuillbayId\":\"player Vera\"}",
                                          "device of Vera",
                                          Vera.User,
                                          Vera.Person,
                                          "Vera",
                                          List(100, AnyValue(List())),
                                          DataMap{{"", DataMap{{"op", "add"}}}}};
    return Pick(values);
  }
  // Replaces one value in ten, then also goes into the new value. This ends, since a value brings
  // few new ones on average: 1/10 for a change, times 1/18 for the long list, times its 100
  // members is about 0.56.
  void Change(AnyValue& value) {
    if (Roll(10) == 0) value = MakeOddValue();
    if (auto* text = std::get_if<std::string>(&value.Value);
        text && (text->starts_with('{') || text->starts_with('['))) {
      if (Roll(2) == 0) *text = ChangeText(*text);
    } else if (auto* list = std::get_if<List>(&value.Value)) {
      for (AnyValue& one : *list) Change(one);
    } else if (auto* map = std::get_if<DataMap>(&value.Value)) {
      // The copy supplies the keys, while `Find` gives the member of the real map that is to
      // change.
      for (const auto& [key, member] : DataMap(*map)) Change(*map->Find(key));
    }
  }
  /// Changes values in the JSON text, or damages it.
  std::string ChangeText(std::string text) {
    // Seven of eight texts remain valid JSON with odd values, which gets them past the parser. The
    // others are damaged as text.
    if (Roll(8) != 0) {
      try {
        AnyValue read = ParseJson(text);
        Change(read);
        return WriteJson(read);
      } catch (const JsonError&) {
        // A string can begin like JSON without being any. `Change` has only touched `read`, so the
        // text is still as it was.
        return text;
      }
    }
    // Starts at 0 to 3 and so makes one to four edits, or fewer if the text becomes empty.
    for (size_t i = Roll(4); i < 4 && !text.empty(); ++i) {
      const size_t place = Roll(text.size());
      switch (Roll(3)) {
        case 0:
          text[place] = static_cast<char>(Roll(256));
          break;
        case 1:
          text.erase(place, Roll(10));
          break;
        default:
          // Repeats up to 999 bytes of the text itself. `substr` makes a copy, so the insertion
          // can't disturb its own source.
          text.insert(place, text.substr(Roll(text.size()), Roll(1000)));
      }
    }
    return text;
  }

  /// Sends some requests at once, and checks the answers.
  void Send(const std::vector<Request>& typical, const std::string& session) {
    struct Sent {
      std::string Text;
      std::future<std::pair<int, std::string>> Answer;
    };
    std::vector<Sent> all;
    for (int i = 0; i < 8; ++i) {
      const Request& request = Pick(typical);
      const std::string body = ChangeText(WriteJson(AnyValue(request.Said)));
      // Shared, because a promise can't be copied with the callback, and because an answer may
      // still come after a failed check has left this method. A second answer to the same request
      // would throw.
      const auto answer = std::make_shared<std::promise<std::pair<int, std::string>>>();
      // With a place to start after, the service may hold the request until there is news. It is
      // sent, but its answer isn't awaited.
      const bool isWaiting = request.Name == "Messages" && body.find("after") != body.npos;
      if (!isWaiting) all.push_back({request.Name + " " + body, answer->get_future()});
      _service->Handle(
          {request.Name, session, "run", "10.0.0.1", body, [answer](int status, std::string text) {
             answer->set_value({status, std::move(text)});
           }});
    }
    for (Sent& sent : all) {
      // Leaves the method on failure, since `get` would block without end if the answer never
      // came.
      ASSERT_EQ(sent.Answer.wait_for(std::chrono::seconds(60)), std::future_status::ready) << sent.Text;
      const auto [status, text] = sent.Answer.get();
      // With PostgreSQL, requests of the same player run at the same time and can hinder each other.
      constexpr int unknownOutcome = 503;
      EXPECT_TRUE(status != unknownOutcome || getenv("GAME_TEST_DATABASE")) << sent.Text << "\n" << text;
      EXPECT_EQ(text.find("the database can't be used"), text.npos) << sent.Text;
      EXPECT_EQ(text.find("has a fault"), text.npos) << sent.Text;
      // Eve's requests don't contain the secret, so it could only come from Vera's data.
      EXPECT_EQ(text.find(Secret), text.npos) << sent.Text << "\n" << text;
    }
  }

  // The source of the random choices. Another order of calls gives other requests for the same
  // seed.
  std::mt19937 Chance;
  Player Vera;
};

TEST_F(RandomRequestsTest, CauseNoFaultsAndRevealNothing) {
  const char* const seconds = getenv("GAME_RANDOM_SECONDS");
  // Ordinary runs use the same seed, and the longer ones a new one that `SCOPED_TRACE` shows with
  // a failure.
  const unsigned seed = seconds ? std::random_device()() : 1;
  SCOPED_TRACE("seed " + std::to_string(seed));
  Chance.seed(seed);
  Vera = Join("Vera");
  // Must succeed, or the search for the secret would prove nothing.
  ASSERT_EQ(TextIn(Patch(Vera, R"({"op":"add","path":"/Secret","value":")" + std::string(Secret) + "\"}", 2),
                   "error"),
            "");
  ASSERT_EQ(ErrorOf("SupportSend", {{"text", Secret}}, Vera.Session), "");
  const std::string document = DocumentOf(Vera.Session);

  // A setting that isn't a number counts as 0 seconds, and then no requests are sent.
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds ? std::atoi(seconds) : 3);
  for (int i = 0; std::chrono::steady_clock::now() < end && !HasFailure(); ++i) {
    // A new player for each round, as the last requests shut out the previous one. She joins
    // Vera's circle, so she may see some of Vera's data, but not the secret.
    const Player eve = Join("Eve " + std::to_string(i), Vera.Circle);
    const auto typical = TypicalRequests(eve);
    for (int round = 0; round < 50 && !HasFailure(); ++round) Send(typical, eve.Session);
    // Draws eight times from two requests, so usually both are sent, in mixed order and often
    // changed.
    Send(LastRequests(eve), eve.Session);
  }
  EXPECT_EQ(DocumentOf(Vera.Session), document);
  EXPECT_EQ(TextIn(Ask("SocialLogIn", {{"name", "Vera"}, {"password", "secret Vera"}}), "userId"),
            Vera.Person);
}
