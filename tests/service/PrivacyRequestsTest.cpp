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
    ForEachTable([&](const std::string& table) {
      if (table == "Accounts") return;
      std::string values;
      for (const OnlineRow& column : Data.Run("SELECT type FROM pragma_table_info(?)", table)) {
        values += (values.empty() ? "" : ", ") + (column.Text("type") == "TEXT" ? "'" + id + "'" : "1");
      }
      Data.RunScript("INSERT INTO " + table + " VALUES (" + values + ")");
    });
  }
  /// Returns the tables with this text.
  std::set<std::string> Find(const std::string& text) {
    std::set<std::string> found;
    ForEachTable([&](const std::string& table) {
      for (const OnlineRow& row : Data.Run("SELECT * FROM " + table)) {
        for (const std::string& column : row.Columns()) {
          if (row.Text(column).find(text) != std::string::npos) found.insert(table);
        }
      }
    });
    return found;
  }
  DataMap Delete(const std::string& user) {
    return Ask(user, "GdprRtbf", {{"password", AccountRequests::GetPassword(Data, user)}});
  }

 private:
  void ForEachTable(const std::function<void(const std::string&)>& action) {
    const std::set<std::string> impersonal = {"AccountSecret", "AcceptedVersions", "ForgottenIds"};
    for (const OnlineRow& table : Data.Run("SELECT name FROM sqlite_master WHERE type = 'table'")) {
      if (!impersonal.contains(table.Text("name"))) action(table.Text("name"));
    }
  }
};

// Fails for new tables with players' data that aren't listed in `PrivacyRequests`.
TEST_F(PrivacyRequestsTest, DeletionReachesAllTablesOfThePlayerAndNobodyElse) {
  Fill("ann-1234");
  Fill("bob-5678");
  const auto tables = Find("bob-5678");
  EXPECT_EQ(Find("ann-1234"), tables);
  EXPECT_NE(ErrorOf("ann-1234", "GdprRtbf", {{"password", "guessed"}}), "");
  EXPECT_EQ(Find("ann-1234"), tables);
  EXPECT_NE(TextIn(Delete("ann-1234"), "claimCode"), "");
  EXPECT_THAT(Find("ann-1234"), testing::IsEmpty());
  EXPECT_EQ(Find("bob-5678"), tables);
}

TEST_F(PrivacyRequestsTest, DeletionSparesTheAccountInWhichThePersonPlaysNow) {
  const std::string former = AddAccount("former");
  Fill("ann-1234");
  const auto tables = Find("ann-1234");
  EXPECT_NE(TextIn(Delete(former), "claimCode"), "");
  EXPECT_EQ(Find("ann-1234"), tables);
}

TEST_F(PrivacyRequestsTest, CopiesBelongToTheirPlayerAndExpire) {
  static int64_t now;
  now = 1'700'000'000'000;
  const auto clock = TimeUtils::Source.exchange(+[] { return now; });
  Fill("ann-1234");
  Fill("bob-5678");
  const DataMap claim = Ask("ann-1234", "GdprPortability", {{"identifiers", "bob-5678"}});
  const std::string file = Folder + "/privacy/check/" + TextIn(claim, "claimCode");
  const std::string page = TextResources::ReadFile(file).value_or("");
  EXPECT_THAT(page,
              testing::AllOf(testing::HasSubstr("ann-1234"), testing::Not(testing::HasSubstr("bob-5678"))));
  const auto status = [&](const std::string& user) {
    return TextIn(Ask(user, "GdprCheckPortability", claim), "requestStatus");
  };
  EXPECT_EQ(status("ann-1234"), "Completed");
  EXPECT_EQ(status("bob-5678"), "Closed");
  now += 31 * TimeUtils::MILLISECONDS_IN_A_DAY;
  EXPECT_EQ(status("ann-1234"), "Closed");
  EXPECT_FALSE(TextResources::ReadFile(file));
  TimeUtils::Source = clock;
}
