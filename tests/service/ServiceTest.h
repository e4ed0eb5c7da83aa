/*
 * Runs a Service inside the test process, on a new test database and a test folder, and wraps the
 * requests of a game in short helpers. The helpers all go through Ask, which blocks until the
 * answer is there and returns it as a parsed map. A Player carries the secret, session and token
 * from one helper to the next: Join fills it, Send and Patch use it. The clock stands still at Now
 * until a test changes it. Start may be called again in a test: the new service works on the same
 * database and folder.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <future>

#include "TestDatabase.h"
#include "TestFolder.h"
#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "service/Service.h"
#include "service/requests/AllRequests.h"

/// A server and the ordinary requests of players' games.
class ServiceTest : public testing::Test {
 protected:
  using DataMap = AnyValue::Map;
  // Each default-made player gets a new Secret, so LogIn({}) is a login from a new device, while
  // copies stay on the same one. An empty Token makes AskForAccount log in as the device.
  struct Player {
    std::string Secret = MakeGuid(), User, Session, Person, Token, Circle;
  };

  explicit ServiceTest(double limitFactor = 1) : _limitFactor(limitFactor) {
    // The lambda reads the static Now at each call, so a test moves the server's clock just by
    // assigning to it.
    TimeUtils::Source = [] { return Now; };
    // Must come before Start, whose service opens its connections through _database.
    _database.emplace(_folder);
    Start(true);
  }

  /// Ends the running service first.
  void Start(bool isForDevelopers) {
    constexpr int connections = 4;
    _service.emplace(
        AllRequests(_folder, true, isForDevelopers), [this] { return _database->Open(); }, connections,
        _limitFactor);
  }
  /// A refusal is returned as {"error": reason}.
  DataMap Ask(const std::string& name, const DataMap& said, const std::string& session = "",
              const std::string& address = "10.0.0.1") {
    std::promise<std::string> answer;
    // The callback refers to the local promise, which is valid because Ask doesn't return before
    // the answer has arrived. The callback's number is dropped, so tests see only the body.
    Service::Call call{
        name, session, session, address, WriteJson(AnyValue(said)), [&](int, std::string body) {
          answer.set_value(std::move(body));
        }};
    // A call over the limits never reaches Handle. Its refusal goes through the same promise, so
    // callers read both kinds of answer alike.
    if (const auto refusal = _service->CheckLimits(call, call.Body.size())) {
      answer.set_value(refusal->Body);
    } else {
      _service->Handle(std::move(call));
    }
    // The body must be a JSON object. The named value keeps the parsed map alive while it is
    // copied into the result.
    const AnyValue read = ParseJson(answer.get_future().get());
    return *read.As<DataMap>();
  }
  std::string ErrorOf(const std::string& name, const DataMap& said, const std::string& session = "") {
    return TextIn(Ask(name, said, session), "error");
  }
  /// Logs in as the connected person, or as the device.
  DataMap AskForAccount(const Player& player) {
    return player.Token.empty() ? Ask("DeviceAuthenticationRequest", {{"deviceSecret", player.Secret}})
                                : Ask("SocialConnectRequest", {{"accessToken", player.Token}});
  }
  // Works on a copy: the caller's player is unchanged, and only the returned one has the new User
  // and Session.
  Player LogIn(Player player) {
    const DataMap answer = AskForAccount(player);
    player.User = TextIn(answer, "userId");
    player.Session = TextIn(answer, "session");
    return player;
  }
  // Logs in again to read the password, and needs an answer with "scriptData".
  std::string PasswordOf(const Player& player) {
    return TextIn(*FindIn<DataMap>(AskForAccount(player), "scriptData"), "password");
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
    // Connecting needs both earlier steps: the session of the device and the token of the person.
    // EXPECT is used because ASSERT can't stand in a function that returns a value.
    EXPECT_EQ(ErrorOf("SocialConnectRequest", {{"accessToken", player.Token}}, player.Session), "");
    player.Circle = TextIn(Ask("SocialGet", {{"token", player.Token}, {"path", "me"}}), "circle");
    const DataMap document{{"SchemaVersion", 7},
                           {"Revision", 1},
                           {"QuillbayId", "player " + name},
                           {"gameSparksId", player.User},
                           {"CoinBalance", 70},
                           {"RunShares", DataMap{{"run of player " + name, DataMap()}}},
                           {"LastTransactions", DataMap{{"device of " + name, "transaction"}}},
                           {"UniverseProgresses", DataMap{{"main", DataMap{{"Stars", 3}}}}}};
    EXPECT_EQ(
        ErrorOf("UpdatePlayerEvent", Wrapped("playerData", WriteJson(AnyValue(document))), player.Session),
        "");
    return player;
  }
  /// type: "Lives" for a gift, "AskForLives" for a wish. Returns the reason of a refusal.
  std::string SendToAll(const Player& from, const AnyValue::List& to, const std::string& type) {
    // The counter gives each request its own id, "request 1", then "request 2". The message joins
    // the sender and the time, so a reader of the inbox can tell both.
    return ErrorOf("SocialRequest", {{"token", from.Token},
                                     {"id", "request " + std::to_string(++_requests)},
                                     {"to", to},
                                     {"message", from.Person + " " + std::to_string(Now)},
                                     {"data", R"({"type":")" + type + "\"}"}});
  }
  std::string Send(const Player& from, const Player& to, const std::string& type) {
    return SendToAll(from, {to.Person}, type);
  }
  /// Returns the messages of the requests, and deletes them.
  std::vector<std::string> ReadInbox(const Player& player) {
    std::vector<std::string> messages;
    const DataMap inbox = Ask("SocialGet", {{"token", player.Token}, {"path", "me/apprequests"}});
    // Walks a local copy of the inbox, so the deletions on the server don't disturb the loop.
    for (const AnyValue& one : *FindIn<AnyValue::List>(inbox, "data")) {
      messages.push_back(TextIn(*one.As<DataMap>(), "message"));
      Ask("SocialDelete", {{"token", player.Token}, {"id", TextIn(*one.As<DataMap>(), "id")}});
    }
    return messages;
  }
  static DataMap Wrapped(const std::string& key, const std::string& text) {
    return {{key, DataMap{{"object", text}}}};
  }
  std::string DocumentOf(const std::string& session) {
    const DataMap account = Ask("AccountDetailsRequest", {}, session);
    const auto* script = FindIn<DataMap>(account, "scriptData");
    return script ? TextIn(*script, "playerData") : TextIn(account, "error");
  }
  /// Replaces the player's document by force. Returns the reason of a refusal.
  std::string Replace(const Player& player, const std::string& account, const std::string& id) {
    // The account and id are free to differ from the player's own, so a test can send a document
    // that belongs to somebody else.
    const DataMap document{{"Revision", 1},
                           {"gameSparksId", account},
                           {"QuillbayId", id},
                           {"RunShares", DataMap{{"run of " + id, DataMap()}}},
                           {"UniverseProgresses", DataMap()}};
    DataMap said = Wrapped("playerData", WriteJson(AnyValue(document)));
    said.Set("force", "True");
    return ErrorOf("UpdatePlayerEvent", said, player.Session);
  }
  // The change is one or more JSON operations without the list's brackets. With revision 2 the
  // patch is [{"op":"replace","path":"/Revision","value":2},change], so an empty change would
  // leave invalid JSON.
  DataMap Patch(const Player& player, const std::string& change, int revision,
                const std::string& address = "10.0.0.1") {
    DataMap said = Wrapped("patch", R"([{"op":"replace","path":"/Revision","value":)" +
                                        std::to_string(revision) + "}," + change + "]");
    said.Set("revision", revision);
    return Ask("PatchPlayerEvent", said, player.Session, address);
  }

  static inline int64_t Now = 1'800'000'000'000;
  const std::string _folder = MakeTestFolder();
  std::optional<TestDatabase> _database;
  // Declared after _database and so destroyed before it, because the service's connections come
  // from there.
  std::optional<Service> _service;

 private:
  const double _limitFactor;
  int _requests = 0;
};
