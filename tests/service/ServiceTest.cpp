/*
 * Tests the service through its requests, from log-in and documents to gifts, payments, limits and
 * deletion. Players join, send requests in their sessions, and the tests compare the error text,
 * which is empty if a request was accepted. `Now` is the service's time, which tests move by hand
 * to reach another day or to end a session. Some tests also open the database beside the service,
 * for steps that the support team takes or for a state that no request causes, and a few set up a
 * service or limits of their own.
 */
#include "ServiceTest.h"

#include <gmock/gmock.h>

#include <latch>

#include "framework/network/Base64.h"
#include "service/Secrets.h"
#include "service/ServiceProtocol.h"
#include "service/requests/SocialRequests.h"

TEST_F(ServiceTest, KeepsADocumentForAllDevicesOfAPlayer) {
  const Player ann = Join("Ann");
  // The first patch of a new document has the number 2, and each accepted patch uses up its
  // number. The second patch repeats 2, like a device that hasn't heard of the first, so it is
  // refused and 90 stays.
  EXPECT_EQ(TextIn(Patch(ann, R"({"op":"replace","path":"/CoinBalance","value":90})", 2), "error"), "");
  EXPECT_EQ(TextIn(Patch(ann, R"({"op":"replace","path":"/CoinBalance","value":50})", 2), "error"),
            ServiceProtocol::OutdatedError);
  // Without a known player, `LogIn` gives the device a new account.
  const Player tablet = LogIn({});
  // Also shows that capital letters don't matter in a name.
  const DataMap person = Ask("SocialLogIn", {{"name", "ANN"}, {"password", "secret Ann"}});
  const DataMap account =
      Ask("SocialConnectRequest", {{"accessToken", TextIn(person, "token")}}, tablet.Session);
  EXPECT_EQ(TextIn(account, "userId"), ann.User);
  // Uses the session from the answer, which belongs to Ann's account.
  EXPECT_NE(DocumentOf(TextIn(account, "session")).find("\"CoinBalance\":90"), std::string::npos);
}

TEST_F(ServiceTest, AcceptsOnlyOneOfSeveralChangesThatComeAtTheSameTime) {
  const Player ann = Join("Ann");
  for (int revision = 2; revision < 12; ++revision) {
    std::vector<std::future<DataMap>> answers;
    for (int device = 0; device < 8; ++device) {
      // `device` is copied, since the loop changes it while the thread runs. The rest can be
      // references, because the answers are awaited in the same round. Different addresses keep
      // limits and queues for one address from separating the patches.
      answers.push_back(std::async(std::launch::async, [&, device] {
        return Patch(ann, R"({"op":"replace","path":"/CoinBalance","value":1})", revision,
                     "10.0.0." + std::to_string(device));
      }));
    }
    // An accepted patch has an empty answer, and the seven others have an error. If none or two
    // were accepted, the next round's number wouldn't fit either.
    EXPECT_EQ(std::ranges::count_if(answers, [](auto& answer) { return answer.get().empty(); }), 1);
  }
}

TEST_F(ServiceTest, FriendsSeeAProfileAndSendGiftsWithinLimits) {
  const Player ann = Join("Ann"), ben = Join("Ben", ann.Circle), stranger = Join("Eve");
  Patch(ann, R"({"op":"replace","path":"/UniverseProgresses/main/Stars","value":9})", 2);
  const std::string seen = WriteJson(AnyValue(Ask("ListGameFriendsRequest", {}, ben.Session)));
  // The profile is JSON text inside the JSON answer, hence the backslash before the quotation
  // mark.
  EXPECT_NE(seen.find(R"(Stars\":9)"), std::string::npos) << seen;
  for (const char* hidden : {"Eve", "CoinBalance", "device of", "player Ann"}) {
    EXPECT_EQ(seen.find(hidden), std::string::npos) << hidden;
  }

  const auto inboxOf = [&](const Player& player) {
    return WriteJson(AnyValue(Ask("SocialGet", {{"token", player.Token}, {"path", "me/apprequests"}})));
  };
  // A friend may get one life a day and one more for each wish. The first gift is the daily one
  // and the second is refused. Ben's wish allows the third and is used up by it, so the fourth is
  // refused.
  EXPECT_EQ(Send(ann, ben, "Lives"), "");
  EXPECT_NE(Send(ann, ben, "Lives"), "") << "one life a day";
  EXPECT_EQ(Send(ben, ann, "AskForLives"), "");
  EXPECT_EQ(Send(ann, ben, "Lives"), "") << "one for each wish";
  EXPECT_NE(Send(ann, ben, "Lives"), "");
  EXPECT_NE(Send(ann, ben, "Coins"), "");
  // The result doesn't matter here, only that nothing from Eve reaches Ben.
  Send(stranger, ben, "Lives");
  EXPECT_EQ(inboxOf(ben).find("Eve"), std::string::npos);
  EXPECT_NE(ErrorOf("InboxUpdatedEvent", {{"inboxPlayerId", ben.User}}, stranger.Session), "");
  Now += TimeUtils::MILLISECONDS_IN_A_DAY;
  EXPECT_EQ(Send(ann, ben, "Lives"), "");

  EXPECT_NE(ErrorOf("SocialJoin", {{"token", stranger.Token}, {"circle", "invented"}}), "");
  EXPECT_EQ(ErrorOf("SocialJoin", {{"token", stranger.Token}, {"circle", ann.Circle}}), "");
  // One receiver who may get the gift is enough for the request to succeed. Ben has had his for
  // this day, but Eve, now in the circle, has not.
  EXPECT_EQ(SendToAll(ann, {ben.Person, stranger.Person}, "Lives"), "") << "only Ben has got one today";
  EXPECT_NE(inboxOf(stranger).find("Ann"), std::string::npos);
  // Names Ann 500 times, so neither a long list nor repeated receivers may cause a refusal.
  EXPECT_EQ(SendToAll(ben, AnyValue::List(500, ann.Person), "AskForLives"), "") << "a large circle";
}

TEST_F(ServiceTest, AnInboxKeepsTheLatestRequestsOfEachFriend) {
  const Player ann = Join("Ann"), ben = Join("Ben", ann.Circle), eve = Join("Eve", ann.Circle);
  // Ben is sent 6 requests a day, 600 in total, far more than the 90 that may remain. Most come
  // from Eve, yet they must not push out Ann's latest gift.
  for (int day = 0; day < 100; ++day) {
    Now += TimeUtils::MILLISECONDS_IN_A_DAY;
    EXPECT_EQ(Send(ann, ben, "Lives"), "");
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Send(eve, ben, "AskForLives"), "");
    for (int i = 0; i < 3; ++i) EXPECT_EQ(Send(ben, eve, "Lives"), "") << "answers a wish";
  }
  const std::vector<std::string> kept = ReadInbox(ben);
  EXPECT_LE(kept.size(), 90u);
  // An entry is the sender and the time, so this looks for the gift of the last day.
  EXPECT_THAT(kept, testing::Contains(ann.Person + " " + std::to_string(Now)));
  Now += TimeUtils::MILLISECONDS_IN_A_DAY;
  EXPECT_EQ(Send(ann, ben, "Lives"), "");
  // `ReadInbox` also removes what it returns, so only the new gift is left.
  EXPECT_EQ(ReadInbox(ben).size(), 1u);
}

// Games get a limited number of requests at once.
TEST_F(ServiceTest, ManyRequestsDoNotHideThoseOfOthers) {
  const Player ann = Join("Ann"), ben = Join("Ben", ann.Circle);
  // 7 players with 30 wishes each make 210 requests, and Ann's gift is number 211. The first read
  // returns `MaxRequests` of them and the second the remaining 11.
  for (int number = 0; number < 7; ++number) {
    const Player eve = Join("Eve " + std::to_string(number), ann.Circle);
    for (int i = 0; i < 30; ++i) EXPECT_EQ(Send(eve, ben, "AskForLives"), "");
  }
  // Makes Ann's gift the newest. If the oldest requests came first, it would be missing from the
  // first read.
  Now += 1;
  EXPECT_EQ(Send(ann, ben, "Lives"), "");
  const std::vector<std::string> first = ReadInbox(ben);
  EXPECT_EQ(first.size(), static_cast<size_t>(SocialRequests::MaxRequests));
  EXPECT_THAT(first, testing::Contains(testing::StartsWith(ann.Person)));
  EXPECT_EQ(ReadInbox(ben).size(), 11u);
}

TEST_F(ServiceTest, AGiftFromATimeWhenTheClockWasAheadDoesNotPreventOthers) {
  const Player ann = Join("Ann"), ben = Join("Ben", ann.Circle);
  // The first gift gets a time one year ahead. Back in the present it must not count as today's,
  // or Ann could send nothing for a year. The limit still holds for the gift after that.
  Now += 365 * TimeUtils::MILLISECONDS_IN_A_DAY;
  EXPECT_EQ(Send(ann, ben, "Lives"), "");
  Now -= 365 * TimeUtils::MILLISECONDS_IN_A_DAY;
  EXPECT_EQ(Send(ann, ben, "Lives"), "");
  EXPECT_NE(Send(ann, ben, "Lives"), "");
}

TEST_F(ServiceTest, DevicesThatSendAtOnceSendOneGiftADay) {
  const Player ann = Join("Ann"), ben = Join("Ben", ann.Circle);
  for (int day = 0; day < 10; ++day) {
    Now += TimeUtils::MILLISECONDS_IN_A_DAY;
    std::vector<std::future<DataMap>> answers;
    for (int device = 0; device < 4; ++device) {
      // Each device uses another id, so a repeated id can't be what stops the other three. Only
      // the daily limit can.
      const DataMap gift{{"token", ann.Token},
                         {"id", fmt::format("gift {} of {}", day, device)},
                         {"to", AnyValue::List{ben.Person}},
                         {"data", R"({"type":"Lives"})"}};
      answers.push_back(std::async(std::launch::async, [this, gift, device] {
        return Ask("SocialRequest", gift, "", fmt::format("10.0.1.{}", device));
      }));
    }
    // Which device wins is open, so the answers aren't read. They must be complete, though, before
    // the inbox is counted.
    for (auto& answer : answers) answer.wait();
    EXPECT_EQ(ReadInbox(ben).size(), 1u) << day;
  }
}

TEST_F(ServiceTest, TellsAFriendWhoWaitsThatThereIsAGift) {
  const Player ann = Join("Ann"), ben = Join("Ben", ann.Circle);
  // The first answer tells the present place in the messages. A request with `after` gets what has
  // come since then, or waits for it.
  const DataMap place{{"after", TextIn(Ask("Messages", {}, ben.Session), "place")}};
  usleep(300'000);  // Until the service waits for new messages.
  for (int i = 0; i < 3; ++i)
    EXPECT_EQ(ErrorOf("InboxUpdatedEvent", {{"inboxPlayerId", ben.User}}, ann.Session), "");
  const std::string told = WriteJson(AnyValue(Ask("Messages", place, ben.Session)));
  const size_t first = told.find(ServiceProtocol::InboxUpdatedMessage);
  EXPECT_NE(first, std::string::npos) << told;
  // The first and the last occurrence are the same, so three notices have become one message.
  EXPECT_EQ(first, told.rfind(ServiceProtocol::InboxUpdatedMessage)) << "a flood makes the answer long";
}

TEST_F(ServiceTest, TellsFriendsWhoHasJoinedThem) {
  const Player ann = Join("Ann");
  const DataMap place{{"after", TextIn(Ask("Messages", {}, ann.Session), "place")}};
  usleep(300'000);
  const Player ben = Join("Ben", ann.Circle);
  const std::string told = WriteJson(AnyValue(Ask("Messages", place, ann.Session)));
  EXPECT_NE(told.find(ServiceProtocol::FriendUpdatedMessage), std::string::npos) << told;
  EXPECT_NE(told.find(ben.User), std::string::npos) << told;
  // With an empty `only` the answer has all friends, otherwise at most the one with that account.
  // Eve has an account but isn't in the circle, so her id gives 0.
  const auto countFriends = [&](const std::string& only) {
    return FindIn<AnyValue::List>(Ask("ListGameFriendsRequest", {{"only", only}}, ann.Session), "friends")
        ->size();
  };
  Join("Cleo", ann.Circle);
  EXPECT_EQ(countFriends(""), 2u);
  EXPECT_EQ(countFriends(ben.User), 1u);
  EXPECT_EQ(countFriends(Join("Eve").User), 0u);
}

TEST_F(ServiceTest, ARestartTellsGamesThatMessagesMayBeMissing) {
  const Player ann = Join("Ann");
  const DataMap place{{"after", TextIn(Ask("Messages", {}, ann.Session), "place")}};
  // The place comes from before the restart, and the service can't tell what happened in between.
  // It therefore reports both the player and the inbox as changed, so that the game loads them
  // again.
  Start(true);
  const std::string missed = WriteJson(AnyValue(Ask("Messages", place, ann.Session)));
  for (const char* message : {ServiceProtocol::PlayerUpdatedMessage, ServiceProtocol::InboxUpdatedMessage}) {
    EXPECT_NE(missed.find(message), std::string::npos) << missed;
  }
}

TEST_F(ServiceTest, ARestoredBackupGetsItsAccountsBack) {
  const Player ann = LogIn({});
  // Collected while the account still exists, like the data that a game has stored on its device.
  const DataMap credentials{
      {"userName", ann.User}, {"password", PasswordOf(ann)}, {"deviceSecret", ann.Secret}};
  {
    // Deleting the rows gives the state of a backup that is older than the account. The block
    // closes this connection before the service is asked again.
    const auto data = _database->Open();
    data->Begin();
    data->Run("DELETE FROM Accounts");
    data->Run("DELETE FROM AccountDevices");
    data->Commit();
  }
  EXPECT_EQ(TextIn(Ask("AuthenticationRequest", credentials), "userId"), ann.User);
  EXPECT_EQ(LogIn(ann).User, ann.User) << "the device belongs to the account again";
}

// Players show their id to the support team, and perhaps to others.
TEST_F(ServiceTest, DeletionSparesOtherPlayersWithTheSameId) {
  const Player ann = Join("Ann"), eve = Join("Eve");
  // `Replace` uploads a whole document with the given account and player id. Eve claims Ann's
  // player id and then deletes her account, which must not make the service refuse "player Ann" as
  // deleted.
  EXPECT_EQ(Replace(eve, eve.User, "player Ann"), "");
  EXPECT_EQ(ErrorOf("GdprRtbf", {{"password", PasswordOf(eve)}}, eve.Session), "");
  EXPECT_EQ(Replace(ann, ann.User, "player Ann"), "");
  EXPECT_EQ(ErrorOf("GdprRtbf", {{"password", PasswordOf(ann)}}, ann.Session), "");
  const Player tablet = LogIn({});
  // After Ann's own deletion the id is refused, even from a new device. More text follows the
  // error, so only its start is compared.
  EXPECT_TRUE(Replace(tablet, tablet.User, "player Ann").starts_with(ServiceProtocol::ForgottenError));
}

// Two devices of a player came from another server. Each first gets an account of its own.
TEST_F(ServiceTest, ConnectedDevicesLeaveNoCopyThatADeletionSpares) {
  // Stores a document with Ann's player id and one run. Ann and the tablet have the same run,
  // which marks them as copies of one player, while the stranger has another.
  const auto store = [this](const Player& player, const std::string& run) {
    const DataMap document{{"gameSparksId", player.User},
                           {"QuillbayId", "player Ann"},
                           {"RunShares", DataMap{{run, DataMap()}}}};
    DataMap said = Wrapped("playerData", WriteJson(AnyValue(document)));
    said.Set("force", "True");
    EXPECT_EQ(ErrorOf("UpdatePlayerEvent", said, player.Session), "");
  };
  const Player ann = Join("Ann"), tablet = LogIn({}), stranger = LogIn({});
  store(ann, "0c8fa46f-b481");
  store(tablet, "0c8fa46f-b481");
  store(stranger, "d78f4efb-5ee7");
  // Both devices connect to Ann's account, so the connection alone doesn't explain why the
  // deletion treats them differently.
  for (const Player& device : {tablet, stranger}) {
    const DataMap account = Ask("SocialConnectRequest", {{"accessToken", ann.Token}}, device.Session);
    EXPECT_EQ(TextIn(account, "userId"), ann.User);
  }
  EXPECT_EQ(ErrorOf("GdprRtbf", {{"password", PasswordOf(ann)}}, ann.Session), "");
  // The tablet's first session still names its former account, which has been deleted along with
  // Ann's.
  EXPECT_EQ(DocumentOf(tablet.Session), ServiceProtocol::NoAccountError);
  EXPECT_NE(DocumentOf(stranger.Session), ServiceProtocol::NoAccountError)
      << "only the player's id is the same";
}

// Games that find another account's id in their document stop syncing.
TEST_F(ServiceTest, DocumentsKeepTheirAccountAndPlayer) {
  const Player ann = Join("Ann"), eve = Join("Eve");
  const std::string document = DocumentOf(ann.Session);
  // The elements of such a list need a common type, so the plain literals become strings like the
  // first one.
  for (const std::string& change :
       {R"({"op":"replace","path":"/gameSparksId","value":")" + eve.User + "\"}",
        std::string(R"({"op":"remove","path":"/gameSparksId"})"),
        std::string(R"({"op":"replace","path":"/QuillbayId","value":"player Eve"})"),
        std::string(R"({"op":"remove","path":"/QuillbayId"})")}) {
    // A refused patch doesn't use up its number, so each attempt can say 2 again.
    EXPECT_NE(TextIn(Patch(ann, change, 2), "error"), "") << change;
  }
  EXPECT_NE(Replace(ann, eve.User, "player Ann"), "");
  EXPECT_EQ(DocumentOf(ann.Session), document);
  // A forced upload may change the player, but not the account, as the refusal above shows.
  EXPECT_EQ(Replace(ann, ann.User, "new player"), "") << "the developers' menu starts again";
  EXPECT_EQ(TextIn(Patch(ann, R"({"op":"add","path":"/UniverseProgresses/new","value":{}})", 2), "error"),
            "");
}

TEST_F(ServiceTest, OnlyServersForDevelopersAcceptForcedUpdates) {
  const Player ann = Join("Ann");
  const std::string document = DocumentOf(ann.Session);
  // Starts the service without the developers' rights. Ann's session outlives the restart, as
  // reading her document shows, so the refusal isn't due to an ended session.
  Start(false);
  EXPECT_NE(Replace(ann, ann.User, "player Ann"), "");
  EXPECT_EQ(DocumentOf(ann.Session), document);
  EXPECT_NE(Join("Ben").User, "") << "new documents need no force";
}

// Friends know the ids of earlier gifts, and can guess the next one.
TEST_F(ServiceTest, NobodyCanUseUpTheIdOfAFriendsGift) {
  const Player ann = Join("Ann"), ben = Join("Ben", ann.Circle), eve = Join("Eve", ann.Circle);
  // Both use the same id for their gift, and Eve is first. If ids were shared by all senders,
  // Ann's gift would be taken for a repetition and get lost.
  for (const Player& from : {eve, ann}) {
    const DataMap gift{{"token", from.Token},
                       {"id", "lives_2"},
                       {"to", AnyValue::List{ben.Person}},
                       {"data", R"({"type":"Lives"})"}};
    EXPECT_EQ(ErrorOf("SocialRequest", gift), "");
  }
  // Eve puts together the full id of Ann's gift from the gift's id, the receiver and the sender.
  // The answer isn't checked, as it only matters that the gift is still there.
  Ask("SocialDelete", {{"token", eve.Token}, {"id", "lives_2_" + ben.Person + "_" + ann.Person}});
  const std::string received =
      WriteJson(AnyValue(Ask("SocialGet", {{"token", ben.Token}, {"path", "me/apprequests"}})));
  EXPECT_NE(received.find(ann.Person), std::string::npos) << received;
}

// The answer to the first request was lost, so the game sends it again.
TEST_F(ServiceTest, RegistersAPersonOnce) {
  const DataMap first = Register("Ann"), again = Register("Ann");
  // The repetition must succeed with the same person, or the player would be told that the name is
  // taken.
  EXPECT_EQ(TextIn(again, "userId"), TextIn(first, "userId")) << TextIn(again, "error");
}

TEST_F(ServiceTest, ASchoolClassCanJoinACircleAtOnce) {
  const Player ann = Join("Ann");
  // 35 players join from one address within a moment, so limits on new accounts and on joining
  // must leave room for this.
  for (int i = 0; i < 35; ++i)
    EXPECT_EQ(Join("Pupil " + std::to_string(i), ann.Circle).Circle, ann.Circle) << i;
}

TEST_F(ServiceTest, AStrangerCanBeRemovedFromACircle) {
  const Player ann = Join("Ann"), ben = Join("Ben", ann.Circle), eve = Join("Eve", ann.Circle);
  const std::unique_ptr<ServiceDatabase> data = _database->Open();
  data->Begin();
  // Called directly on the database, in a transaction that the caller begins and commits.
  SocialRequests::RemoveFriend(*data, "Eve");
  data->Commit();
  const auto countFriends = [this](const Player& player) {
    return FindIn<AnyValue::List>(Ask("ListGameFriendsRequest", {}, player.Session), "friends")->size();
  };
  // Ann keeps Ben, and Eve has lost both. The code of the circle that she knows doesn't let her in
  // again.
  EXPECT_EQ(countFriends(ann), 1u);
  EXPECT_EQ(countFriends(eve), 0u);
  EXPECT_EQ(ErrorOf("SocialJoin", {{"token", eve.Token}, {"circle", ann.Circle}}),
            ServiceProtocol::UnknownCircleError);
}

TEST_F(ServiceTest, RefusesNamesAndPicturesThatAnnoyFriends) {
  // These contain a zero-width space, a soft hyphen, a filler letter, spaces at the ends or in a
  // row, and a line break. Friends could hardly tell such a name from "Ann".
  for (const char* name : {"Ann\u200b", "An\u00adn", "Ann\u3164", " Ann", "Ann ", "Ann  B", "Ann\n"}) {
    EXPECT_EQ(TextIn(Register(name), "error"), "invalid name") << name;
  }
  // Builds the start of a PNG file: 16 bytes up to the name of the header chunk, the width 512 in
  // four bytes, and half of the height. `size` supplies the other two bytes. The lengths are given
  // because the texts contain zero bytes.
  const auto addWithPicture = [this](const std::string& name, const std::string& size) {
    const std::string start =
        std::string("\x89PNG\r\n\x1a\n\0\0\0\rIHDR", 16) + std::string("\0\0\2\0\0\0", 6);
    const std::string picture = start + size;
    return ErrorOf("SocialLogIn", {{"name", name},
                                   {"password", "secret"},
                                   {"isNew", true},
                                   {"picture", ToBase64(Bytes(picture.begin(), picture.end()))}});
  };
  // A height of 512 is accepted, and so are accents and a typographic apostrophe in a name.
  EXPECT_EQ(addWithPicture("Zoë D’Arcy", std::string("\2\0", 2)), "");
  // The bytes 2 and 1 make a height of 513, one more than allowed.
  EXPECT_EQ(addWithPicture("Eve", "\2\1"), "the picture is too large");
}

// Each attack uses ordinary requests, and ids that friends can see.
TEST_F(ServiceTest, NobodyGetsIntoAnotherAccount) {
  const Player ann = Join("Ann");
  const std::string document = DocumentOf(ann.Session);
  // Uses the id as the secret too, as somebody would who knows only the id.
  const auto deviceLogIn = [&](const std::string& id) {
    return Ask("DeviceAuthenticationRequest", {{"deviceId", id}, {"deviceSecret", id}});
  };
  for (const std::string& id : {std::string("device of Ann"), "lives_device of Ann_" + ann.User + "_1",
                                ann.User, ann.Person, std::string()}) {
    // A new account is a valid answer here, as long as it isn't Ann's.
    EXPECT_NE(TextIn(deviceLogIn(id), "userId"), ann.User) << id;
  }
  EXPECT_EQ(TextIn(Ask("SocialLogIn", {{"name", "Ann"}, {"password", ""}}), "error"),
            ServiceProtocol::WrongPasswordError);
  EXPECT_EQ(TextIn(Register("ann"), "error"), ServiceProtocol::NameTakenError);
  // Other names would evade the limit of attempts.
  EXPECT_NE(ErrorOf("SocialLogIn", {{"name", std::string("Ann\0x", 5)}, {"password", "secret Ann"}}), "");
  EXPECT_NE(ErrorOf("AuthenticationRequest", {{"userName", ann.User}, {"password", ann.User}}), "");
  const size_t signature = ann.Session.rfind('.');
  // Splits the session at its last dot and gives the parts as user name and password. A signature
  // made for a session must not pass for a password.
  EXPECT_NE(ErrorOf("AuthenticationRequest", {{"userName", "session " + ann.Session.substr(0, signature)},
                                              {"password", ann.Session.substr(signature + 1)}}),
            "");
  // The game reconnects at its start, and must not change to another player's account.
  EXPECT_NE(ErrorOf("SocialConnectRequest", {{"accessToken", ann.Token}, {"onlyAccount", "of Ben"}}), "");

  // Another person connects on Ann's device.
  const DataMap own =
      Ask("SocialConnectRequest", {{"accessToken", TextIn(Register("Ben"), "token")}}, ann.Session);
  // Ben gets an account of his own, although the request came in the session of Ann's device.
  EXPECT_NE(TextIn(own, "userId"), ann.User);

  // Ann's id with the rest of her session and one character too many, so a comparison of just the
  // beginning would accept it.
  const std::string forged = ann.User + ann.Session.substr(ann.Session.find('.')) + "0";
  for (const std::string& session : {std::string(), ann.User, ann.User + ":", forged, "." + ann.Session}) {
    // The request also names Ann's account in `userId`, which must not replace a valid session.
    EXPECT_EQ(ErrorOf("AccountDetailsRequest", {{"userId", ann.User}}, session),
              ServiceProtocol::SessionEndedError)
        << session;
  }
  EXPECT_EQ(DocumentOf(ann.Session), document);
  // After two days the session is over, but the device's secret still leads to the same account
  // and document.
  Now += 2 * TimeUtils::MILLISECONDS_IN_A_DAY;
  EXPECT_EQ(DocumentOf(ann.Session), ServiceProtocol::SessionEndedError);
  EXPECT_EQ(DocumentOf(LogIn(ann).Session), document);
}

TEST_F(ServiceTest, AResetPasswordShutsOutTheDevicesThatUsedTheOldOne) {
  const Player ann = Join("Ann"), ben = Join("Ben");
  const auto logInAgain = [this](const Player& player, const std::string& password) {
    return ErrorOf("AuthenticationRequest", {{"userName", player.User}, {"password", password}});
  };
  // Taken before the reset, since they have to be the old passwords afterwards.
  const std::string stolen = PasswordOf(ann), bens = PasswordOf(ben);
  const auto getPage = [&](const std::string& session) {
    return TextIn(Ask("GdprPortability", {}, session), "claimCode");
  };
  const std::string knownPage = getPage(ann.Session);
  const std::unique_ptr<ServiceDatabase> data = _database->Open();
  data->Begin();
  const std::string password = SocialRequests::ResetPassword(*data, "Ann");
  data->Commit();
  EXPECT_EQ(DocumentOf(ann.Session), ServiceProtocol::SessionEndedError);
  // The old password gets an error of its own, different from that for a password that never
  // belonged to the account. This way the game can ask the player to log in again.
  EXPECT_EQ(logInAgain(ann, stolen), ServiceProtocol::LoggedOutError);
  EXPECT_NE(ErrorOf("SocialConnectRequest", {{"accessToken", ann.Token}}), "");
  EXPECT_EQ(logInAgain(ben, bens), "");
  EXPECT_EQ(ErrorOf("SocialGet", {{"token", ben.Token}, {"path", "me"}}), "");

  Player again = ann;
  // The same device with a new token. Connecting it leads back to the old account, which now has
  // another password.
  again.Token = TextIn(Ask("SocialLogIn", {{"name", "Ann"}, {"password", password}}), "token");
  EXPECT_EQ(LogIn(again).User, ann.User);
  const std::string current = PasswordOf(again), session = LogIn(again).Session;
  // The claim code has changed too, so whoever knew the old one can't use it any longer. An empty
  // code would also differ, hence the first condition.
  EXPECT_THAT(getPage(session), testing::AllOf(testing::Ne(""), testing::Ne(knownPage)));

  // The devices can't log in, but learn of a deletion.
  const auto isDeleted = [&](const std::string& given) {
    // Asks in Ben's session, so only the given password can show that the question is about Ann's
    // account.
    const DataMap answer =
        Ask("IsAccountDeleted", {{"userName", ann.User}, {"password", given}}, LogIn(ben).Session);
    const bool* found = FindIn<bool>(answer, "isDeleted");
    return found && *found;
  };
  EXPECT_FALSE(isDeleted(stolen));
  EXPECT_EQ(ErrorOf("GdprRtbf", {{"password", current}}, session), "");
  // Both the old and the new password learn of the deletion. Ben's password isn't one of the
  // account's, so it learns nothing and gets the error for unknown credentials.
  for (const std::string& known : {stolen, current}) {
    EXPECT_TRUE(isDeleted(known));
    EXPECT_TRUE(logInAgain(ann, known).starts_with(ServiceProtocol::ForgottenError));
  }
  EXPECT_FALSE(isDeleted(bens));
  EXPECT_EQ(logInAgain(ann, bens), ServiceProtocol::UnknownCredentialsError);
}

TEST_F(ServiceTest, AStolenDeviceCanBeLoggedOut) {
  const Player ann = Join("Ann");
  const std::unique_ptr<ServiceDatabase> data = _database->Open();
  data->Begin();
  SocialRequests::LogOutDevices(*data, "Ann");
  data->Commit();
  EXPECT_EQ(DocumentOf(ann.Session), ServiceProtocol::SessionEndedError);
  // The device's secret no longer leads to Ann, so the device gets another account or none.
  EXPECT_NE(TextIn(Ask("DeviceAuthenticationRequest", {{"deviceSecret", ann.Secret}}), "userId"), ann.User);
  const DataMap person = Ask("SocialLogIn", {{"name", "Ann"}, {"password", "secret Ann"}});
  // Needs no session, so a player whose devices are all logged out can return with name and
  // password alone.
  const DataMap again = Ask("SocialConnectRequest", {{"accessToken", TextIn(person, "token")}});
  EXPECT_EQ(TextIn(again, "userId"), ann.User);
}

// A device of Ann's came from another server with a copy of her player.
TEST_F(ServiceTest, PaymentsOfACopyFollowItsPlayer) {
  const Player ann = Join("Ann"), copy = LogIn({});
  // Keeps a session and a password of Ann's account from before the two are joined.
  const DataMap again = AskForAccount(ann);
  EXPECT_EQ(Replace(copy, copy.User, "player Ann"), "");
  const auto buy = [&](const char* pack) {
    const DataMap paid = Ask("BillingPurchase", {{"productId", pack}}, copy.Session);
    return DataMap{{"signedData", TextIn(paid, "receipt")}, {"signature", TextIn(paid, "signature")}};
  };
  // This receipt is held back until the copy is connected, while the next one is handed in at
  // once. Both ways must end in Ann's account.
  const DataMap receipt = buy("com.corvane.qbay.coins.499");
  EXPECT_EQ(ErrorOf("GooglePlayBuyGoodsRequest", buy("com.corvane.qbay.coins.999"), copy.Session), "");
  EXPECT_EQ(ErrorOf("GameScore", {}, copy.Session), "");
  EXPECT_EQ(TextIn(Ask("SocialConnectRequest", {{"accessToken", ann.Token}}, copy.Session), "userId"),
            ann.User);
  const DataMap scores = Ask("GameLeaderboard", {}, TextIn(again, "session"));
  // The score isn't left behind as that of a second player.
  EXPECT_TRUE(FindIn<AnyValue::List>(scores, "scores")->empty());
  const DataMap owned = Ask("BillingInventory", {}, TextIn(again, "session"));
  EXPECT_EQ(FindIn<AnyValue::List>(owned, "payments")->size(), 2u);
  // The receipt was made for the copy's account, but Ann's account accepts it after the
  // connection.
  EXPECT_EQ(ErrorOf("GooglePlayBuyGoodsRequest", receipt, TextIn(again, "session")), "");
  const DataMap goods = Ask("ListBoughtGoodsRequest", {}, TextIn(again, "session"));
  EXPECT_EQ(FindIn<AnyValue::List>(goods, "orders")->size(), 2u);

  // Both are deleted together.
  const DataMap request{{"password", TextIn(*FindIn<DataMap>(again, "scriptData"), "password")}};
  EXPECT_EQ(ErrorOf("GdprRtbf", request, TextIn(again, "session")), "");
  EXPECT_EQ(DocumentOf(copy.Session), ServiceProtocol::NoAccountError);
  const Player tablet = LogIn({});
  EXPECT_TRUE(Replace(tablet, tablet.User, "player Ann").starts_with(ServiceProtocol::ForgottenError));
}

// Other players wait while the service changes a document.
TEST_F(ServiceTest, RefusesPatchesThatTakeLong) {
  const Player ann = Join("Ann");
  std::string items = "0", changes = R"({"op":"remove","path":"/List/0"})";
  // Each round doubles the text, so the list has 32,768 items and the patch 16,384 removals.
  // Taking each from the front of an array would move about 400 million items.
  for (int i = 0; i < 15; ++i) items += "," + items;
  for (int i = 0; i < 14; ++i) changes += "," + changes;
  EXPECT_EQ(TextIn(Patch(ann, R"({"op":"add","path":"/List","value":[)" + items + "]}", 2), "error"), "");
  EXPECT_EQ(TextIn(Patch(ann, changes, 3), "error"), "the patch changes too many lists");
  const std::string longKey(1'000, 'x');
  // The refused patch has left the revision as it was, so 3 is still the next number.
  EXPECT_EQ(TextIn(Patch(ann, R"({"op":"add","path":"/)" + longKey + R"(","value":0})", 3), "error"),
            "the patch has an invalid operation");
}

// Each change of the server's address makes devices leave a copy of their player. A deletion removes all
// copies at once, while other players wait.
TEST_F(ServiceTest, KeepsTheLatestCopiesOfAPlayer) {
  const Player ann = Join("Ann");
  std::vector<Player> devices;
  for (int i = 0; i < 15; ++i) {
    // Gives each copy a time of its own, so it is clear which ones are the latest.
    ++Now;
    devices.push_back(LogIn({}));
    EXPECT_EQ(Replace(devices.back(), devices.back().User, "player Ann"), "");
    // Devices whose copy is already gone send reports too, but only those of the ten accounts that
    // are kept may remain.
    for (const Player& device : devices) Ask("ClientLogEvent", {{"payload", "report"}}, device.Session);
  }
  EXPECT_EQ(_database->Open()->Run("SELECT DISTINCT Account FROM AccountReports").size(), 10u);
  const auto listStored = [&] {
    std::string stored;
    // An account whose copy was dropped still answers, with an empty document. That is different
    // from the error after a deletion.
    for (const Player& device : devices) stored += DocumentOf(device.Session).empty() ? '-' : 'x';
    return stored;
  };
  // Of 15 copies the first five are gone and ten are left. Ann's own document stays besides them.
  EXPECT_EQ(listStored(), "-----xxxxxxxxxx");
  EXPECT_NE(DocumentOf(ann.Session), "");
  ++Now;
  EXPECT_EQ(Replace(devices[0], devices[0].User, "player Ann"), "") << "a device still uses an old copy";
  // Device 0 is now the latest, so device 5 has become the oldest and loses its copy.
  EXPECT_EQ(listStored(), "x-----xxxxxxxxx");
  EXPECT_EQ(ErrorOf("GdprRtbf", {{"password", PasswordOf(ann)}}, ann.Session), "");
  // The deletion also removes accounts whose copy had been dropped before.
  EXPECT_EQ(DocumentOf(devices[1].Session), ServiceProtocol::NoAccountError);
}

TEST_F(ServiceTest, NetworkAddressesTakeTurns) {
  OnlineRequests requests = AllRequests(_folder);
  std::promise<void> started, continued;
  // Keeps the service busy until the test lets it go on, so that the other requests queue up
  // meanwhile. It can run only once, since a promise can be set only once.
  requests.OnAnybody("Long", [&](OnlineDatabase&, const std::string&, const DataMap&) {
    started.set_value();
    continued.get_future().wait();
    return DataMap();
  });
  std::string order;
  std::latch answers(5);
  // Declared after `order` and `answers`, so it is destroyed before the variables that its
  // callbacks use.
  Service service(requests, [this] { return _database->Open(); });
  const auto ask = [&](const char* name, const char* address) {
    service.Handle({name, "", "run", address, "{}", [&, address](int, const std::string&) {
                      order += address;
                      answers.count_down();
                    }});
  };
  ask("Long", "a");
  // Without this wait, the next requests could be queued before the long one has begun.
  started.get_future().wait();
  for (const char* address : {"a", "a", "a", "b"}) ask("Hello", address);
  continued.set_value();
  answers.wait();
  // In the order of arrival this would be "aaaab". Instead "b" comes right after the long request,
  // since it is the first of its address.
  EXPECT_EQ(order, "abaaa");
}

TEST_F(ServiceTest, AnAddressCantGuessPasswords) {
  const Player ann = Join("Ann");
  const OnlineRequests requests = AllRequests(_folder, true);
  const std::unique_ptr<ServiceDatabase> data = _database->Open();
  RateLimits limits(0.05);
  data->Limits = &limits;
  // True if the guess was judged as a wrong password, false if it was refused for another reason,
  // such as the limit.
  const auto guess = [&](const char* address, const char* name) {
    data->Address = address;
    try {
      requests.Run(*data, "SocialLogIn", ServiceSession(), {{"name", name}, {"password", "?"}});
    } catch (const OnlineRefusal& refusal) {
      return refusal.what() == std::string(ServiceProtocol::WrongPasswordError);
    }
    return false;
  };
  // Alternates between two names, so a limit for each name alone would allow more. Ben doesn't
  // exist, yet gets the same error as Ann. Seven guesses are judged and the eighth is refused.
  int tried = 0;
  while (tried < 20 && guess("10.0.0.1", tried % 2 ? "Ann" : "Ben")) ++tried;
  EXPECT_EQ(tried, 7);
  EXPECT_TRUE(guess("10.0.0.2", "Ann")) << "guesses of others don't count";
}

TEST_F(ServiceTest, RefusesFloodsAndOversizedData) {
  const Player ann = Join("Ann");
  DataMap large = Wrapped("playerData", "{\"Text\":\"" + std::string(5 << 20, 'x') + "\"}");
  large.Set("force", "True");
  EXPECT_EQ(ErrorOf("UpdatePlayerEvent", large, ann.Session), "the document is too long");
  // A copy into itself would let a few bytes double the document, and an empty path would replace
  // all of it. Neither is accepted.
  for (const char* change : {R"({"op":"copy","from":"/UniverseProgresses","path":"/UniverseProgresses/a"})",
                             R"({"op":"replace","path":"","value":{}})"}) {
    EXPECT_NE(TextIn(Patch(ann, change, 2), "error"), "") << change;
  }
  EXPECT_NE(ErrorOf("AddToCollectionEvent",
                    {{"Collection", "playerReplayLog"}, {"Data", std::string("\0play", 5)}}, ann.Session),
            "")
      << "the database would count its length as 0";
  // Counts each answer but that of the limit, since other errors still mean that the request was
  // let through.
  const auto countAccepted = [](int tries, const std::function<std::string()>& ask) {
    int accepted = 0;
    for (int i = 0; i < tries; ++i) accepted += ask() == "too many attempts" ? 0 : 1;
    return accepted;
  };
  EXPECT_LT(countAccepted(150,
                          [&] {
                            // Each new secret stands for a new device, so this limits how fast one
                            // address can create accounts.
                            return ErrorOf("DeviceAuthenticationRequest", {{"deviceSecret", MakeGuid()}});
                          }),
            120);
  // The longest allowed text depends on the request: a document may be far longer than this place
  // in the messages.
  EXPECT_EQ(ErrorOf("Messages", {{"after", std::string(10'000, 'x')}}, ann.Session),
            "the request is too long");
  EXPECT_EQ(ErrorOf("GetDownloadable", {{"shortCode", std::string(1'000'000, '/')}}),
            "the request is too long");
}

/// Not in the previous test, since both together would use up the address's time on a slow machine.
TEST_F(ServiceTest, RefusesDocumentsWithTooManyValues) {
  const Player ann = Join("Ann");
  std::string items = "[]";
  // Doubles the text 15 times, which gives 32,768 empty lists. One patch may add that many, but
  // not twice as many.
  for (int i = 0; i < 15; ++i) items += "," + items;
  const auto addList = [&](const std::string& values, int revision) {
    const std::string add = R"({"op":"add","path":"/)" + std::to_string(revision) + R"(","value":[)";
    return TextIn(Patch(ann, add + values + "]}", revision), "error");
  };
  EXPECT_EQ(addList(items + "," + items, 2), "the request has too many values");
  // This text isn't even valid JSON, but it is refused for its number of values, so that check
  // comes before any complaint about the form.
  EXPECT_EQ(addList(std::string(400'000, '\n') + "?", 2), "the request has too many values");
  int lists = 0;
  while (lists < 10 && addList(items, lists + 2).empty()) ++lists;
  // Patches 2 to 5 are accepted and bring 131,072 lists. Each one is small enough by itself, but
  // the fifth would make the whole document too large.
  EXPECT_EQ(lists, 4) << "all of them together have too many values";
}

/// Allows five new accounts of each address.
class LimitedServiceTest : public ServiceTest {
 protected:
  // Players count towards this as well, so a test here can only use a few.
  LimitedServiceTest() : ServiceTest(0.05) {}
};

TEST_F(LimitedServiceTest, AnAddressCantUseAllTimeOrFillTheDisk) {
  const Player ann = LogIn({});
  int answered = 0;
  while (answered < 1000 && ErrorOf("AccountDetailsRequest", {}, ann.Session).empty()) ++answered;
  EXPECT_LT(answered, 1000);
  // The same session works from another address, so the limit belongs to the address and not to
  // the player.
  EXPECT_EQ(TextIn(Ask("AccountDetailsRequest", {}, ann.Session, "10.0.0.2"), "error"), "");

  // The call is only checked and not carried out, so it needs neither a body nor a callback. Its
  // address is new, so the requests above don't count against it.
  const Service::Call change{"PatchPlayerEvent", ann.Session, "run", "10.0.0.3", "", nullptr};
  int accepted = 0;
  while (accepted < 10 && !_service->CheckLimits(change, _service->MaxLengthOf(change.Name))) ++accepted;
  // Each call is counted with the greatest length that this request may have. Two fit in, and the
  // third is refused.
  EXPECT_EQ(accepted, 2) << "25 MB";
}
