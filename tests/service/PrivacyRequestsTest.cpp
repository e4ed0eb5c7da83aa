/*
 * Checks that deletion and data copies reach everything about one player and nothing about others.
 * The tests read the tables from the database itself: Fill writes a player's id into each table
 * that ListTables returns, and Find later tells which of them still contain it. Comparing these
 * sets before and after a request shows both what was deleted and what was spared. Other tests
 * follow connected accounts, and the lifetime of a copy on a clock that they move by hand.
 */
#include <spdlog/fmt/fmt.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "RequestsTest.h"
#include "framework/resources/TextResources.h"
#include "framework/values/TimeUtils.h"
#include "service/requests/AccountRequests.h"

class PrivacyRequestsTest : public RequestsTest {
 protected:
  /// Adds a connected account, and stores its id in all tables that can contain players' data.
  void Fill(const std::string& id) {
    AddAccount(id);
    Data.Run("UPDATE Accounts SET SocialId = ?, Document = ? WHERE Id = ?", id,
             "{\"QuillbayId\": \"" + id + "\"}", id);
    for (const auto& [table, types] : ListTables()) {
      // AddAccount has already made this row, and the update above has put the id into it.
      if (table == "accounts") continue;
      std::string values;
      for (const std::string& type : types) {
        // Text columns get the id in quotes and others the number 1, so a table with a text and a
        // number gets the values 'ann-1234', 1.
        values += (values.empty() ? "" : ", ") + (type == "text" ? "'" + id + "'" : "1");
      }
      Data.RunScript("INSERT INTO " + table + " VALUES (" + values + ")");
    }
  }
  /// Returns the tables with this text.
  std::set<std::string> Find(const std::string& text) {
    std::set<std::string> found;
    for (const auto& [table, types] : ListTables()) {
      for (const OnlineRow& row : Data.Run("SELECT * FROM " + table)) {
        for (const std::string& column : row.Columns()) {
          // The id may be a part of a longer text, such as the JSON of a document.
          if (row.Text(column).find(text) != std::string::npos) found.insert(table);
        }
      }
    }
    return found;
  }
  // The current password is read just before the request, because a deletion with a wrong one is
  // refused.
  DataMap Delete(const std::string& user) {
    return Ask(user, "GdprRtbf", {{"password", AccountRequests::GetPassword(Data, user)}});
  }

 private:
  /// Returns the types of the columns of each table that can contain players' data. All in lower case.
  std::map<std::string, std::vector<std::string>> ListTables() {
    // These tables are neither filled nor searched. A new table counts as personal until it is
    // named here.
    const std::set<std::string> impersonal = {"accountsecret", "acceptedversions", "forgottenids",
                                              "passwordchanges", "messages"};
    std::map<std::string, std::vector<std::string>> tables;
    // A shared database is asked through the information schema of PostgreSQL, a local one through
    // the catalog of SQLite. Both sort by the position of the column, because Fill inserts values
    // without naming columns.
    for (const OnlineRow& column : Data.Run(
             Data.IsShared() ? "SELECT table_name AS Name, data_type AS Type FROM information_schema.columns"
                               " WHERE table_schema = current_schema() ORDER BY ordinal_position"
                             : "SELECT lower(t.name) AS Name, lower(c.type) AS Type FROM sqlite_master t"
                               " JOIN pragma_table_info(t.name) c WHERE t.type = 'table' ORDER BY c.cid")) {
      const std::string table = column.Text("Name");
      if (!impersonal.contains(table)) tables[table].push_back(column.Text("Type"));
    }
    return tables;
  }
};

// Fails for new tables with players' data that aren't listed in `PrivacyRequests`.
TEST_F(PrivacyRequestsTest, DeletionReachesAllTablesOfThePlayerAndNobodyElse) {
  Fill("ann-1234");
  Fill("bob-5678");
  // Both players were filled alike, so Bob's tables are also the ones expected for Ann until her
  // deletion.
  const auto tables = Find("bob-5678");
  const std::filesystem::path picture = Folder + "/people/ann-1234/picture";
  std::filesystem::create_directories(picture.parent_path());
  std::ofstream(picture) << "Ann's face";
  EXPECT_EQ(Find("ann-1234"), tables);
  EXPECT_NE(ErrorOf("ann-1234", "GdprRtbf", {{"password", "guessed"}}), "");
  EXPECT_EQ(Find("ann-1234"), tables);
  EXPECT_NE(TextIn(Delete("ann-1234"), "claimCode"), "");
  EXPECT_THAT(Find("ann-1234"), testing::IsEmpty());
  EXPECT_FALSE(std::filesystem::exists(picture));
  EXPECT_EQ(Find("bob-5678"), tables);
}

TEST_F(PrivacyRequestsTest, DeletionSparesTheAccountInWhichThePersonPlaysNow) {
  const std::string former = AddAccount("former");
  Fill("ann-1234");
  // Deleting the former account must leave this set as it is.
  const auto tables = Find("ann-1234");
  EXPECT_NE(TextIn(Delete(former), "claimCode"), "");
  EXPECT_EQ(Find("ann-1234"), tables);
}

// Ann's devices came from another server. She has connected on the first one only.
TEST_F(PrivacyRequestsTest, NobodyGetsTheCopyOfAnotherPlayer) {
  const auto connect = [this](const std::string& account, const char* name) {
    const DataMap person = Ask("", "SocialLogIn", {{"name", name}});
    return TextIn(Ask(account, "SocialConnectRequest", {{"accessToken", TextIn(person, "token")}}), "userId");
  };
  for (const char* id : {"pc", "laptop", "tablet"}) {
    // Doubled braces stand for single ones in the format, and {} takes the account's id. All three
    // documents name the same QuillbayId and differ in gameSparksId.
    const std::string document = fmt::format(
        R"({{"QuillbayId": "ann", "gameSparksId": "{}", "RunShares": {{"run": {{"Number": 1}}}}}})", id);
    EXPECT_EQ(ErrorOf(AddAccount(id), "UpdatePlayerEvent", {{"playerData", DataMap{{"object", document}}}}),
              "");
  }
  EXPECT_EQ(connect("pc", "Ann"), "pc");
  // The tablet holds a copy of Ann's document, so Ben gets another account instead of this one.
  const std::string bens = connect("tablet", "Ben");
  EXPECT_NE(bens, "tablet");
  EXPECT_EQ(connect("laptop", "Ann"), "pc");
  // This must also remove the laptop and the tablet, which leaves Ben's account alone.
  EXPECT_NE(TextIn(Delete("pc"), "claimCode"), "");
  const auto left = Data.Run("SELECT Id FROM Accounts");
  ASSERT_EQ(left.size(), 1u);
  EXPECT_EQ(left[0].Text("Id"), bens);
}

TEST_F(PrivacyRequestsTest, CopiesBelongToTheirPlayerAndExpire) {
  static int64_t now;
  // The assignment runs each time the test does, while an initial value of the static variable
  // would be set only once.
  now = 1'700'000'000'000;
  const auto clock = TimeUtils::Source.exchange(+[] { return now; });
  Fill("ann-1234");
  Fill("bob-5678");
  // The request names Bob, but the copy must contain the data of the player who asks.
  const DataMap claim = Ask("ann-1234", "GdprPortability", {{"identifiers", "bob-5678"}});
  const std::string file = Folder + "/privacy/check/" + TextIn(claim, "claimCode");
  // A missing file gives an empty page, which fails the check for Ann's id.
  const std::string page = TextResources::ReadFile(file).value_or("");
  EXPECT_THAT(page,
              testing::AllOf(testing::HasSubstr("ann-1234"), testing::Not(testing::HasSubstr("bob-5678"))));
  const auto status = [&](const std::string& user) {
    // The answer to the first request is sent back whole, as it contains the claim code.
    return TextIn(Ask(user, "GdprCheckPortability", claim), "requestStatus");
  };
  EXPECT_EQ(status("ann-1234"), "Completed");
  // Ann's code in Bob's hands gives the same status as an expired one.
  EXPECT_EQ(status("bob-5678"), "Closed");
  now += 31 * TimeUtils::MILLISECONDS_IN_A_DAY;
  EXPECT_EQ(status("ann-1234"), "Closed");
  EXPECT_FALSE(TextResources::ReadFile(file));
  TimeUtils::Source = clock;
}
