/*
 * Records consent, gives players a copy of their data as a web page, and deletes their data. Two
 * lists of tables, one by account and one by person, drive both the copy and the deletion, so a
 * new table with personal data belongs in one of them. A page is a file plus a row in
 * PrivacyPages, both written by StorePage under a code from CodeOf. Old pages go when a game
 * checks its consent or its copy, as no timer removes them.
 */
#include "service/requests/PrivacyRequests.h"

#include <spdlog/fmt/fmt.h>
#include <strings.h>

#include <algorithm>
#include <array>
#include <filesystem>

#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/network/Base64.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
#include "framework/values/TimeUtils.h"
#include "service/Secrets.h"
#include "service/ServiceProtocol.h"
#include "service/requests/AccountRequests.h"
#include "service/requests/SocialRequests.h"
#include "service/requests/SupportRequests.h"

namespace {

namespace fs = std::filesystem;
using DataMap = AnyValue::Map;

// In milliseconds, like the column Time, which is compared with it in DeleteOldPages.
constexpr int64_t PageLifetime = 30 * TimeUtils::MILLISECONDS_IN_A_DAY;

/// Account: empty for confirmations of deletions.
const std::vector<std::string> PrivacyTables = {R"(
  CREATE TABLE AccountConsents (Account TEXT PRIMARY KEY, Time BIGINT NOT NULL);
  CREATE TABLE PrivacyPages (Code TEXT PRIMARY KEY, Account TEXT NOT NULL, Time BIGINT NOT NULL);
  CREATE INDEX PagesOfAccounts ON PrivacyPages (Account);
  CREATE INDEX OldestPages ON PrivacyPages (Time);
)"};

// Name and Owner are put into the SQL text as they are, since names of tables and columns can't be
// bound as parameters. They must therefore be constants from the lists below, never input.
struct PersonalTable {
  const char* Name;
  /// Column with the account or the person.
  const char* Owner;
  /// Secrets and technical data aren't part of the copy.
  bool IsCopied = true;
};
// Tables with false are left out of the copy, but their rows are deleted like the others.
constexpr PersonalTable TablesOfAccounts[] = {{"Accounts", "Id"},
                                              {"AccountDevices", "Account", false},
                                              {"AccountReports", "Account"},
                                              {"AccountConsents", "Account"},
                                              {"PrivacyPages", "Account", false},
                                              {"SentReplays", "Account", false},
                                              {"ShopPayments", "Account"},
                                              {"ShopGoods", "Account"},
                                              {"GamePlayers", "Account"},
                                              {"GameProgresses", "Account"},
                                              {"GameStars", "Account"}};
// SocialRequests is listed twice, since a person's requests are both those they sent and those
// they received.
constexpr PersonalTable TablesOfPeople[] = {{"SocialPeople", "Id"},
                                            {"SocialSessions", "Person", false},
                                            {"SocialNames", "Person", false},
                                            {"SocialRequests", "Sender"},
                                            {"SocialRequests", "Recipient"}};

/// Not part of the copy: secrets, and the friends' part of the document.
constexpr std::array HiddenColumns = {"password", "profile", "profilelength"};

// Pages

/// The page's address. The same for each request, so that a new page replaces the last one. Changes with the
/// password, since a device that was logged out may know the previous address.
std::string CodeOf(OnlineDatabase& data, const std::string& kind, const std::string& account) {
  // The kind keeps the page of a copy and the page of a deletion apart, though both are signed
  // with the same password. The account must still exist here, since its password is read.
  std::string code = Secrets::Sign(AccountRequests::GetPassword(data, account), kind).substr(0, 20);
  for (char& letter : code) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
  return code;
}

// Builds the path without checking the code. Callers pass codes from CodeOf or from the table; a
// code that a game sends is only looked up, in CheckCopy.
fs::path PageOf(const std::string& folder, const std::string& code) {
  return fs::path(folder) / "privacy/check" / code;
}

DataMap StorePage(OnlineDatabase& data, const std::string& folder, const std::string& code,
                  const std::string& account, const std::string& text) {
  // A repeated request finds its row by the code and only renews the time, so the page gets
  // another 30 days. DeleteOldPages finds files through these rows, so a file without a row would
  // stay.
  data.Run("INSERT INTO PrivacyPages VALUES (?, ?, ?) ON CONFLICT (Code) DO UPDATE SET Time = excluded.Time",
           code, account, TimeUtils::Source.load()());
  // The charset is needed for the umlauts in the German sentences. The text is inserted as HTML,
  // so callers must already have escaped the data in it.
  const std::string page =
      "<!DOCTYPE html><meta charset=\"utf-8\"><title>Scoop Trail</title>"
      "<style>body{font-family:sans-serif;max-width:50em;margin:2em auto;color:#7A4226;background:#FFF6E3}"
      "pre{white-space:pre-wrap;background:#fff;padding:1em;border-radius:1em}</style>"
      "<h1>Scoop Trail</h1>" +
      text;
  Disk::Local()->Write(PageOf(folder, code), Bytes(page.begin(), page.end()));
  return {{"claimCode", code}};
}

void DeleteOldPages(OnlineDatabase& data, const std::string& folder) {
  const int64_t latest = TimeUtils::Source.load()() - PageLifetime;
  std::error_code error;
  // The files come first, because their names are known only from the rows that are deleted
  // afterwards. The same time limit is used for both, so that no row goes without its file being
  // tried.
  for (const OnlineRow& page : data.Run("SELECT Code FROM PrivacyPages WHERE Time < ?", latest)) {
    fs::remove(PageOf(folder, page.Text("Code")), error);
  }
  data.Run("DELETE FROM PrivacyPages WHERE Time < ?", latest);
}

// Copies

/// Escapes a part of a copy. The length of all copies for an address is limited, since pages fill the disk.
std::string AsHtml(OnlineDatabase& data, const std::string& text) {
  // For 24 hours and one address, over all calls. The escaped length counts: "a<b" has 3 bytes,
  // but adds 6.
  constexpr int mostBytes = 20'000'000;
  std::string html;
  for (const char letter : text) {
    switch (letter) {
      case '<':
        html += "&lt;";
        break;
      case '&':
        html += "&amp;";
        break;
      default:
        html += letter;
    }
  }
  data.CountTry("bytes of copies for " + data.CallerAddress(), mostBytes, std::chrono::hours(24),
                std::ssize(html));
  return html;
}

// Returns one block for each row of the owner, or nothing if the table isn't copied. An empty
// owner is a player without a person in the social network.
std::string CopyRows(OnlineDatabase& data, const PersonalTable& table, const std::string& owner) {
  std::string text;
  if (!table.IsCopied || owner.empty()) return text;
  for (const OnlineRow& row :
       data.Run(fmt::format("SELECT * FROM {} WHERE {} = ?", table.Name, table.Owner), owner)) {
    text += fmt::format("<h2>{}</h2><pre>", table.Name);
    for (const std::string& column : row.Columns()) {
      // Ignores case, since PostgreSQL turns unquoted column names into lower case, while the
      // tables are written with capitals.
      if (std::ranges::any_of(HiddenColumns,
                              [&](const char* hidden) { return strcasecmp(column.c_str(), hidden) == 0; }))
        continue;
      text += AsHtml(data, fmt::format("{}: {}\n", column, row.Text(column)));
    }
    text += "</pre>";
  }
  return text;
}

std::string PersonOf(OnlineDatabase& data, const std::string& account) {
  const auto rows = data.Run("SELECT SocialId FROM Accounts WHERE Id = ?", account);
  return rows.empty() ? "" : rows[0].Text("SocialId");
}

fs::path PictureFolderOf(const std::string& folder, const std::string& person) {
  return fs::path(folder) / SocialRequests::PeopleFolder / person;
}

DataMap MakeCopy(OnlineDatabase& data, const std::string& folder, const std::string& user) {
  std::string text = "<p>This is the data that we have about you.<p>Diese Daten haben wir über dich.";
  const std::string person = PersonOf(data, user);
  for (const PersonalTable& table : TablesOfAccounts) text += CopyRows(data, table, user);
  for (const PersonalTable& table : TablesOfPeople) text += CopyRows(data, table, person);
  // With an empty person, the path would lead to a file directly in the folder of all people, so
  // the result is used only if there is a person. The picture is embedded, so that the page needs
  // no second file.
  if (const auto picture = TextResources::ReadFile(PictureFolderOf(folder, person) / "picture");
      picture && !person.empty()) {
    text += "<img src=\"data:image/png;base64," + ToBase64(Bytes(picture->begin(), picture->end())) + "\">";
  }
  for (const std::string& written : SupportRequests::ReadTexts(folder, user)) {
    text += "<h2>Support</h2><pre>" + AsHtml(data, written) + "</pre>";
  }
  return StorePage(data, folder, CodeOf(data, "copy", user), user, text);
}

DataMap CheckCopy(OnlineDatabase& data, const std::string& folder, const std::string& user,
                  const DataMap& said) {
  // Comes before the query, so that a page that has just expired is reported as "Closed".
  DeleteOldPages(data, folder);
  // The account is compared, too, so a player can't ask about the code of somebody else's copy.
  const bool isThere =
      !data.Run("SELECT 1 FROM PrivacyPages WHERE Code = ? AND Account = ?", TextIn(said, "claimCode"), user)
           .empty();
  return {{"requestStatus", isThere ? "Completed" : "Closed"}};
}

// Deletion

void DeleteRows(OnlineDatabase& data, const PersonalTable& table, const std::string& owner) {
  data.Run(fmt::format("DELETE FROM {} WHERE {} = ?", table.Name, table.Owner), owner);
}

/// Deletes the account of the session.
DataMap DeletePlayer(OnlineDatabase& data, const std::string& folder, const std::string& user,
                     const DataMap& said) {
  // A session isn't enough for a deletion: the password must be sent again. Nothing has been
  // changed when this throws.
  if (!Secrets::IsSame(TextIn(said, "password"), AccountRequests::GetPassword(data, user))) {
    throw OnlineRefusal(ServiceProtocol::UnknownCredentialsError);
  }
  // Must come before the loop, which deletes the account and with it the password that the code is
  // made from.
  const std::string code = CodeOf(data, "deletion", user);
  std::vector<std::string> accounts = AccountRequests::ListCopies(data, user);
  accounts.push_back(user);
  for (const std::string& account : accounts) {
    // Comes before the deletion, as DeleteAccount requires if the player shall not return. All
    // copies of the account get the same code, that of the one confirmation page.
    AccountRequests::Forget(data, account, code);
    PrivacyRequests::DeleteAccount(data, folder, account);
  }
  // Stored after the loop and without an account, so the page holds no link to the deleted player
  // and DeleteAccount doesn't remove it. It expires like other pages.
  return StorePage(data, folder, code, "", "<p>Your data has been deleted.<p>Deine Daten wurden gelöscht.");
}

}  // namespace

void PrivacyRequests::Add(OnlineRequests& requests, const std::string& folder) {
  requests.AddTables("Privacy", PrivacyTables);
  requests.On("GdprCheckConsent", [folder](OnlineDatabase& data, const std::string& user, const DataMap&) {
    DeleteOldPages(data, folder);
    return DataMap{{"granted", !data.Run("SELECT 1 FROM AccountConsents WHERE Account = ?", user).empty()}};
  });
  requests.On("GdprConsent", [](OnlineDatabase& data, const std::string& user, const DataMap&) {
    // A repeated consent keeps the time of the first one.
    data.Run("INSERT INTO AccountConsents VALUES (?, ?) ON CONFLICT DO NOTHING", user,
             TimeUtils::Source.load()());
    return DataMap{{"success", true}};
  });
  requests.On("GdprPortability", [folder](OnlineDatabase& data, const std::string& user, const DataMap&) {
    return MakeCopy(data, folder, user);
  });
  requests.On("GdprCheckPortability",
              [folder](OnlineDatabase& data, const std::string& user, const DataMap& said) {
                return CheckCopy(data, folder, user, said);
              });
  requests.On("GdprRtbf", [folder](OnlineDatabase& data, const std::string& user, const DataMap& said) {
    return DeletePlayer(data, folder, user, said);
  });
}

void PrivacyRequests::DeletePerson(OnlineDatabase& data, const std::string& folder,
                                   const std::string& person) {
  std::error_code error;
  // The person must not be empty here: the path would then be the folder with the pictures of all
  // people.
  fs::remove_all(PictureFolderOf(folder, person), error);
  for (const PersonalTable& table : TablesOfPeople) DeleteRows(data, table, person);
}

void PrivacyRequests::DeleteAccount(OnlineDatabase& data, const std::string& folder,
                                    const std::string& user) {
  // Read first, since the row in Accounts that names the person is deleted below.
  const std::string person = PersonOf(data, user);
  std::error_code error;
  // The codes are needed to find the files, so this also has to run before the rows of
  // PrivacyPages are deleted.
  for (const OnlineRow& page : data.Run("SELECT Code FROM PrivacyPages WHERE Account = ?", user)) {
    fs::remove(PageOf(folder, page.Text("Code")), error);
  }
  fs::remove_all(SupportRequests::FolderOf(folder, user), error);
  for (const PersonalTable& table : TablesOfAccounts) DeleteRows(data, table, user);
  // Accounts without a person stop here, since DeletePerson would otherwise remove everybody's
  // pictures.
  if (!person.empty()) DeletePerson(data, folder, person);
  // The player's other devices notice that the account is gone, and delete their data, too.
  data.Notify(user, ServiceProtocol::PlayerUpdatedMessage);
}
