/*
 * Checks what the service keeps for accounts and what it drops or refuses: reports, passwords,
 * profiles of friends and sessions. Requests go through Ask or ErrorOf, and Find counts rows in
 * Data where an answer alone can't show the effect. Tests that depend on time swap
 * TimeUtils::Source for a clock of their own and put the former one back at the end, because the
 * source is shared.
 */
#include "RequestsTest.h"
#include "framework/values/TimeUtils.h"
#include "service/ServiceProtocol.h"
#include "service/requests/AccountRequests.h"

class AccountRequestsTest : public RequestsTest {
 protected:
  // The argument is an SQL expression with one numeric result, such as a subquery in its own
  // parentheses.
  int64_t Find(const std::string& number) {
    return Data.Run("SELECT " + number + " AS Found")[0].Number("Found");
  }
};

TEST_F(AccountRequestsTest, AnAccountStoresFewReports) {
  // The plus turns the lambda into a plain function pointer. It can't capture, so it keeps its
  // time in a static variable, one millisecond later at each call.
  const auto clock = TimeUtils::Source.exchange(+[] {
    static int64_t now = 1'700'000'000'000;
    return ++now;
  });
  const std::string ann = AddAccount("ann");
  const auto report = [&](size_t length) {
    return ErrorOf(ann, "AddToCollectionEvent",
                   {{"Collection", "playerReplayLog"}, {"Data", std::string(length, 'x')}});
  };
  for (int i = 0; i < 150; ++i) EXPECT_EQ(report(1), "");
  EXPECT_LE(Find("(SELECT count(*) FROM AccountReports)"), 100);
  // These reports have 8,000,000 characters together, more than the 5,000,000 allowed below, so
  // new ones must push out older ones by length as well as by number.
  for (int i = 0; i < 20; ++i) EXPECT_EQ(report(400'000), "");
  EXPECT_NE(report(1'000'000), "");
  EXPECT_EQ(report(7), "");
  EXPECT_LT(Find("(SELECT sum(length(Data)) FROM AccountReports)"), 5'000'000);
  EXPECT_EQ(Find("(SELECT count(*) FROM AccountReports WHERE length(Data) = 7)"), 1);
  TimeUtils::Source = clock;
}

TEST_F(AccountRequestsTest, ReportsOfPlayersWhoLeftAreDeleted) {
  static int64_t now = 1'700'000'000'000;
  const auto clock = TimeUtils::Source.exchange(+[] { return ++now; });
  const DataMap play{{"Collection", "playerReplayLog"}, {"Data", "moves"}};
  const std::string left = AddAccount("left"), ann = AddAccount("ann");
  for (int i = 0; i < 50; ++i) Ask(left, "AddToCollectionEvent", play);
  // The first player sends nothing after this year, so the reports of the second must remove the
  // 50 old ones.
  now += 365 * TimeUtils::MILLISECONDS_IN_A_DAY;
  for (int i = 0; i < 10; ++i) Ask(ann, "AddToCollectionEvent", play);
  EXPECT_EQ(Find("(SELECT count(*) FROM AccountReports)"), 10);
  TimeUtils::Source = clock;
}

// A deletion removes all copies of a player together, while other players wait. Payments name the player of
// an account whose document is missing.
TEST_F(AccountRequestsTest, CopiesWithoutADocumentHaveNoReports) {
  const DataMap play{{"Collection", "playerReplayLog"}, {"Data", "moves"}},
      payment{{"productId", "com.corvane.qbay.coins.499"},
              {"developerPayload", R"({"player": "Ann's", "firstRun": "first"})"}};
  const std::string ann = AddAccount("ann");
  EXPECT_EQ(ErrorOf(ann, "AddToCollectionEvent", play), "");
  EXPECT_EQ(Find("(SELECT count(*) FROM AccountReports)"), 1);
  EXPECT_EQ(ErrorOf(ann, "BillingPurchase", payment), "");
  // This report gives no error but isn't stored, and the earlier one is gone too.
  EXPECT_EQ(ErrorOf(ann, "AddToCollectionEvent", play), "");
  EXPECT_EQ(Find("(SELECT count(*) FROM AccountReports)"), 0);
}

TEST_F(AccountRequestsTest, PasswordsAreValidUntilTheNextChangeEvenIfABackupLacksTheirOwn) {
  const std::string ann = AddAccount("ann");
  const auto logIn = [&](const std::string& password) {
    return ErrorOf("", "AuthenticationRequest", {{"userName", ann}, {"password", password}});
  };
  std::vector<std::string> passwords;
  for (int i = 0; i < 3; ++i) {
    // Each password is read before the change that ends it, so all three are outdated after the
    // loop.
    passwords.push_back(AccountRequests::GetPassword(Data, ann));
    AccountRequests::ChangePassword(Data, ann);
    EXPECT_EQ(logIn(passwords.back()), ServiceProtocol::LoggedOutError);
  }
  // Without the recorded changes, the password before the last change works again, but the one
  // before that doesn't.
  Data.Run("DELETE FROM PasswordChanges");
  EXPECT_EQ(logIn(passwords[2]), "") << "of a device that was connected after the backup";
  EXPECT_EQ(logIn(passwords[1]), ServiceProtocol::LoggedOutError) << "logged out after the backup";
  EXPECT_EQ(logIn("99999999." + passwords[0]), ServiceProtocol::UnknownCredentialsError);
}

// Games refuse answers of more than 64 MB, and making them takes the server several times as much memory.
TEST_F(AccountRequestsTest, HugeProfilesDontPreventTheListOfFriends) {
  constexpr int count = 20;
  for (int i = 0; i < count; ++i) {
    const std::string id = AddAccount("friend " + std::to_string(i));
    Data.Run("INSERT INTO SocialPeople (Id, Name, Circle) VALUES (?, ?, '')", id, id);
    // Ten profiles have 4 MB each. The limit of 10 MB below has room for two of them at most, yet
    // at least ten friends must be listed.
    const std::string profile(i % 2 == 0 ? 4 << 20 : 10, 'x');
    Data.Run("UPDATE Accounts SET SocialId = ?, Profile = ?, ProfileLength = ? WHERE Id = ?", id, profile,
             profile.size(), id);
  }
  const DataMap answer = Ask("friend 1", "ListGameFriendsRequest");
  const auto& friends = *FindIn<AnyValue::List>(answer, "friends");
  EXPECT_GE(friends.size(), count / 2);
  size_t length = 0;
  for (const AnyValue& one : friends) {
    length += TextIn(*FindIn<DataMap>(*one.As<DataMap>(), "scriptData"), "playerData").size();
  }
  EXPECT_LT(length, size_t{10} << 20);
}

TEST_F(AccountRequestsTest, OldSessionsOfAPersonMakeRoomForThoseInUse) {
  const auto clock = TimeUtils::Source.exchange(+[] {
    static int64_t now = 1'700'000'000'000;
    return ++now;
  });
  const auto logIn = [this] { return Ask("", "SocialLogIn", {{"name", "Ann"}}); };
  const auto isKnown = [this](const DataMap& session) {
    return *FindIn<bool>(Ask("", "SocialRefresh", {{"token", TextIn(session, "token")}}), "isKnown");
  };
  const DataMap unused = logIn(), used = logIn();
  for (int i = 0; i < 100; ++i) {
    EXPECT_TRUE(isKnown(logIn()));
    // This refresh after each login keeps the session in use, while the unused one isn't refreshed
    // before the end.
    EXPECT_TRUE(isKnown(used));
  }
  EXPECT_FALSE(isKnown(unused));
  EXPECT_LT(Find("(SELECT count(*) FROM SocialSessions)"), 50);
  TimeUtils::Source = clock;
}
