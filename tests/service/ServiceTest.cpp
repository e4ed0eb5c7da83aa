#include "service/Service.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <future>

#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "server/PostgresConnection.h"
#include "service/ServiceProtocol.h"
#include "service/SqliteConnection.h"
#include "service/requests/AllRequests.h"

namespace {

using namespace std::chrono_literals;
using DataMap = AnyValue::Map;

int64_t now = 1'800'000'000'000;

/// A server and the ordinary requests of players' games. GAME_TEST_POSTGRES is the address of an empty
/// PostgreSQL database, which the tests then use, too.
class ServiceTest : public testing::TestWithParam<std::string> {
 protected:
  struct Player {
    std::string Secret = MakeGuid(), User, Session, Person, Token, Circle;
  };

  ServiceTest() {
    EXPECT_TRUE(mkdtemp(_folder.data()));
    TimeUtils::Source = [] { return now; };
    const auto open = [this]() -> std::unique_ptr<ServiceDatabase> {
      if (GetParam().empty()) return std::make_unique<SqliteConnection>(_folder + "/service.sqlite");
      return std::make_unique<PostgresConnection>(GetParam());
    };
    if (!GetParam().empty()) open()->RunScript("DROP SCHEMA public CASCADE; CREATE SCHEMA public");
    _service.emplace(AllRequests(_folder, true), open, 4);
  }
  ~ServiceTest() override {
    _service.reset();
    std::filesystem::remove_all(_folder);
  }

  /// A refusal is returned as {"error": reason}.
  DataMap Ask(const std::string& name, const DataMap& said, const std::string& session = "",
              const std::string& address = "10.0.0.1") {
    std::promise<std::string> answer;
    _service->Handle({name, session, "run", address, WriteJson(AnyValue(said)),
                      [&](int, std::string body) { answer.set_value(std::move(body)); }});
    const AnyValue read = ParseJson(answer.get_future().get());
    return *read.As<DataMap>();
  }
  std::string ErrorOf(const std::string& name, const DataMap& said, const std::string& session = "") {
    return TextIn(Ask(name, said, session), "error");
  }
  Player LogIn(Player player) {
    const DataMap answer = Ask("DeviceAuthenticationRequest", {{"deviceSecret", player.Secret}});
    player.User = TextIn(answer, "userId");
    player.Session = TextIn(answer, "session");
    return player;
  }
  DataMap Register(const std::string& name, const std::string& circle = "") {
    return Ask("SocialLogIn",
               {{"name", name}, {"password", "secret " + name}, {"isNew", true}, {"circle", circle}});
  }
  /// Creates a player with a document, who is connected as this person.
  Player Join(const std::string& name, const std::string& circle = "") {
    Player player = LogIn({});
    const DataMap person = Register(name, circle);
    player.Token = TextIn(person, "token");
    player.Person = TextIn(person, "userId");
    EXPECT_EQ(ErrorOf("SocialConnectRequest", {{"accessToken", player.Token}}, player.Session), "");
    player.Circle = TextIn(Ask("SocialGet", {{"token", player.Token}, {"path", "me"}}), "circle");
    const DataMap document{{"SchemaVersion", 7},
                           {"Revision", 1},
                           {"QuillbayId", "player " + name},
                           {"CoinBalance", 70},
                           {"LastTransactions", DataMap{{"device of " + name, "transaction"}}},
                           {"UniverseProgresses", DataMap{{"main", DataMap{{"Stars", 3}}}}}};
    EXPECT_EQ(
        ErrorOf("UpdatePlayerEvent", Wrapped("playerData", WriteJson(AnyValue(document))), player.Session),
        "");
    return player;
  }
  static DataMap Wrapped(const std::string& key, const std::string& text) {
    return {{key, DataMap{{"object", text}}}};
  }
  std::string DocumentOf(const std::string& session) {
    const DataMap account = Ask("AccountDetailsRequest", {}, session);
    const auto* script = FindIn<DataMap>(account, "scriptData");
    return script ? TextIn(*script, "playerData") : TextIn(account, "error");
  }
  DataMap Patch(const Player& player, const std::string& change, int revision) {
    DataMap said = Wrapped("patch", R"([{"op":"replace","path":"/Revision","value":)" +
                                        std::to_string(revision) + "}," + change + "]");
    said.Set("revision", revision);
    return Ask("PatchPlayerEvent", said, player.Session);
  }

  std::optional<Service> _service;

 private:
  std::string _folder = std::filesystem::temp_directory_path() / "service-test-XXXXXX";
};

std::vector<std::string> FindDatabases() {
  const char* const postgres = getenv("GAME_TEST_POSTGRES");
  return postgres ? std::vector<std::string>{"", postgres} : std::vector<std::string>{""};
}
INSTANTIATE_TEST_SUITE_P(On, ServiceTest, testing::ValuesIn(FindDatabases()),
                         [](const auto& one) { return one.param.empty() ? "Sqlite" : "Postgres"; });

TEST_P(ServiceTest, KeepsADocumentForAllDevicesOfAPlayer) {
  const Player ann = Join("Ann");
  EXPECT_EQ(TextIn(Patch(ann, R"({"op":"replace","path":"/CoinBalance","value":90})", 2), "error"), "");
  EXPECT_EQ(TextIn(Patch(ann, R"({"op":"replace","path":"/CoinBalance","value":50})", 2), "error"),
            ServiceProtocol::OutdatedError);
  const Player tablet = LogIn({});
  const DataMap person = Ask("SocialLogIn", {{"name", "ANN"}, {"password", "secret Ann"}});
  const DataMap account =
      Ask("SocialConnectRequest", {{"accessToken", TextIn(person, "token")}}, tablet.Session);
  EXPECT_EQ(TextIn(account, "userId"), ann.User);
  EXPECT_NE(DocumentOf(TextIn(account, "session")).find("\"CoinBalance\":90"), std::string::npos);
}

TEST_P(ServiceTest, FriendsSeeAProfileAndSendGiftsWithinLimits) {
  const Player ann = Join("Ann"), ben = Join("Ben", ann.Circle), stranger = Join("Eve");
  const std::string seen = WriteJson(AnyValue(Ask("ListGameFriendsRequest", {}, ben.Session)));
  EXPECT_NE(seen.find("Stars"), std::string::npos) << seen;
  for (const char* hidden : {"Eve", "CoinBalance", "device of", "player Ann"}) {
    EXPECT_EQ(seen.find(hidden), std::string::npos) << hidden;
  }

  int gifts = 0;
  const auto send = [&](const Player& from, const Player& to, const std::string& type) {
    return ErrorOf("SocialRequest", {{"token", from.Token},
                                     {"id", "request " + std::to_string(++gifts)},
                                     {"to", AnyValue::List{to.Person}},
                                     {"data", R"({"type":")" + type + "\"}"}});
  };
  EXPECT_EQ(send(ann, ben, "Lives"), "");
  EXPECT_NE(send(ann, ben, "Lives"), "") << "one life a day";
  EXPECT_EQ(send(ben, ann, "AskForLives"), "");
  EXPECT_EQ(send(ann, ben, "Lives"), "") << "one for each wish";
  EXPECT_NE(send(ann, ben, "Lives"), "");
  EXPECT_NE(send(ann, ben, "Coins"), "");
  EXPECT_NE(send(stranger, ben, "Lives"), "");
  EXPECT_NE(ErrorOf("InboxUpdatedEvent", {{"inboxPlayerId", ben.User}}, stranger.Session), "");
  now += TimeUtils::MILLISECONDS_IN_A_DAY;
  EXPECT_EQ(send(ann, ben, "Lives"), "");
}

// Each attack uses ordinary requests, and ids that friends can see.
TEST_P(ServiceTest, NobodyGetsIntoAnotherAccount) {
  const Player ann = Join("Ann");
  const std::string document = DocumentOf(ann.Session);
  const auto deviceLogIn = [&](const std::string& id) {
    return Ask("DeviceAuthenticationRequest", {{"deviceId", id}, {"deviceSecret", id}});
  };
  for (const std::string& id : {std::string("device of Ann"), "lives_device of Ann_" + ann.User + "_1",
                                ann.User, ann.Person, std::string()}) {
    EXPECT_NE(TextIn(deviceLogIn(id), "userId"), ann.User) << id;
  }
  EXPECT_EQ(TextIn(Ask("SocialLogIn", {{"name", "Ann"}, {"face", "cat"}, {"password", ""}}), "error"),
            ServiceProtocol::WrongPasswordError);
  EXPECT_EQ(TextIn(Register("ann"), "error"), ServiceProtocol::NameTakenError);
  EXPECT_NE(ErrorOf("AuthenticationRequest", {{"userName", ann.User}, {"password", ann.User}}), "");

  const std::string forged = ann.User + ann.Session.substr(ann.Session.find('.')) + "0";
  for (const std::string& session : {std::string(), ann.User, ann.User + ":", forged, "." + ann.Session}) {
    EXPECT_EQ(ErrorOf("AccountDetailsRequest", {{"userId", ann.User}}, session),
              ServiceProtocol::SessionEndedError)
        << session;
  }
  EXPECT_EQ(DocumentOf(ann.Session), document);
  now += 2 * TimeUtils::MILLISECONDS_IN_A_DAY;
  EXPECT_EQ(DocumentOf(ann.Session), ServiceProtocol::SessionEndedError);
  EXPECT_EQ(DocumentOf(LogIn(ann).Session), document);
}

TEST_P(ServiceTest, RefusesFloodsAndOversizedData) {
  const Player ann = Join("Ann");
  DataMap large = Wrapped("playerData", "{\"Text\":\"" + std::string(5 << 20, 'x') + "\"}");
  large.Set("force", "True");
  EXPECT_EQ(ErrorOf("UpdatePlayerEvent", large, ann.Session), "the document is too long");
  for (const char* change : {R"({"op":"copy","from":"/UniverseProgresses","path":"/UniverseProgresses/a"})",
                             R"({"op":"replace","path":"","value":{}})"}) {
    EXPECT_NE(TextIn(Patch(ann, change, 2), "error"), "") << change;
  }
  const auto countAccepted = [](int tries, const std::function<std::string()>& ask) {
    int accepted = 0;
    for (int i = 0; i < tries; ++i) accepted += ask() == "too many attempts" ? 0 : 1;
    return accepted;
  };
  EXPECT_LT(countAccepted(20,
                          [&] {
                            return ErrorOf("SocialLogIn", {{"name", "Ann"}, {"password", "?"}});
                          }),
            15);
  EXPECT_LT(countAccepted(50,
                          [&] {
                            return ErrorOf("DeviceAuthenticationRequest", {{"deviceSecret", MakeGuid()}});
                          }),
            40);
  int answered = 0;
  while (ErrorOf("AccountDetailsRequest", {}, ann.Session).empty() && answered < 2000) ++answered;
  EXPECT_LT(answered, 1000);
}

}  // namespace
