/*
 * Answers five kinds of requests about personal data: reading and storing consent, exporting a
 * player's data, checking a claim, and deletion. Export and deletion both collect the player's ids
 * first, then search the text columns of the tables for them with `ForEachColumn` and go through
 * the folders of pictures and letters. Both end with a claim code, which is the key of a row in
 * PrivacyClaims and the name of a page in "privacy/check" within the shared folder. Handlers
 * create the tables before anything else, since their queries need them.
 */
#include "sdk/privacy/PrivacyDesk.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/core/Text.h"
#include "framework/network/Base64.h"
#include "framework/storage/Disk.h"
#include "framework/storage/OutsideFile.h"
#include "framework/storage/OutsideName.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "sdk/backend/BackEnd.h"
#include "service/requests/AccountRequests.h"

namespace {

using DataMap = AnyValue::Map;
/// In the shared folder, with a subfolder for each player.
constexpr const char* LettersFolder = "support";
constexpr const char* PicturesFolder = "people";
// The count applies to all ids of a player together, the lengths to a single file.
constexpr size_t MaxLetterCount = 10'000, MaxLetterLength = 100'000, MaxPictureLength = 5'000'000;
// In milliseconds, like the Time column it is added to. A claim made at time T is open while the
// current time is below T plus 30 days.
constexpr int64_t ClaimLifetime = 30 * TimeUtils::MILLISECONDS_IN_A_DAY;

// Does nothing for tables that exist, so each handler can call it first. The accounts are in TEXT
// columns, so that `ForEachColumn` finds these tables like those of other services.
void MakeTables(OnlineDatabase& data) {
  data.Run("CREATE TABLE IF NOT EXISTS PrivacyConsents (Account TEXT PRIMARY KEY, Time INTEGER NOT NULL)");
  data.Run(
      "CREATE TABLE IF NOT EXISTS PrivacyClaims (Code TEXT PRIMARY KEY, Account TEXT, Time INTEGER NOT "
      "NULL)");
}

/// Returns the ids of the requesting user and those named in the request.
std::vector<std::string> IdsOf(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  // The user comes first, so the list is never empty. It may contain duplicates, for example if
  // the request names the SocialId that was already read from Accounts. Code that uses the list
  // has to cope with them.
  std::vector<std::string> ids = {user};
  const auto account = data.Run("SELECT SocialId FROM Accounts WHERE Id = ?", user);
  if (!account.empty() && !account[0].IsNone("SocialId")) ids.push_back(account[0].Text("SocialId"));
  const auto* object = FindIn<DataMap>(said, "identifiers");
  const AnyValue* text = object ? object->Find("object") : nullptr;
  // The list is itself JSON text within the request, for example [{"value": "..."}], and therefore
  // has to be parsed separately. Without it, or if the result isn't a list, only the ids from
  // above remain.
  const AnyValue named = ParseJson(text ? TextOf(*text) : "[]");
  if (const auto* list = named.As<AnyValue::List>()) {
    for (const AnyValue& one : *list) {
      const auto* identifier = one.As<DataMap>();
      const AnyValue* value = identifier ? identifier->Find("value") : nullptr;
      // Ignores short ids, which could belong to other players.
      if (value && TextOf(*value).size() > 15) ids.push_back(TextOf(*value));
    }
  }
  return ids;
}

/// Returns whether the id is a valid folder name.
bool IsName(const std::string& id) {
  // Dots and slashes are refused, so an id like "../x" can't name another folder. The cast is
  // needed because `std::isalnum` is undefined for negative values, which bytes of UTF-8 text can
  // have as `char`.
  return !id.empty() && std::ranges::all_of(id, [](char letter) {
    return std::isalnum(static_cast<unsigned char>(letter)) || letter == '-';
  });
}

/// A player's folder within the shared folder. Empty if the id isn't a valid folder name, or if a link leads
/// out of the shared folder.
std::optional<std::filesystem::path> FolderOf(const std::filesystem::path& shared, const char* kind,
                                              const std::string& id) {
  // The kind "support" and the id "ab-1" lead to "support/ab-1".
  return IsName(id) ? PathInside(shared, std::string(kind) + "/" + id) : std::nullopt;
}

/// Visits every column of every table that may contain a player's id.
void ForEachColumn(OnlineDatabase& data,
                   const std::function<void(const std::string& table, const std::string& column)>& action) {
  // Reads the tables from the schema, so a new service's tables are included without a change
  // here.
  for (const OnlineRow& table : data.Run("SELECT name FROM sqlite_master WHERE type = 'table'")) {
    const std::string name = table.Text("name");
    // SQLite reserves this prefix for its internal tables, such as sqlite_sequence.
    if (name.starts_with("sqlite_")) continue;
    for (const OnlineRow& column : data.Run("SELECT name, type FROM pragma_table_info(?)", name)) {
      // Compares the declared type. A column declared as VARCHAR is passed over, so ids belong in
      // columns declared as TEXT, or else neither export nor deletion finds them.
      if (column.Text("type") == "TEXT") action(name, column.Text("name"));
    }
  }
}

// For text between tags only, since quotes stay as they are. "a<b & c" becomes "a&lt;b &amp; c".
// Bytes of UTF-8 characters pass through unchanged.
std::string AsHtml(const std::string& text) {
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
  return html;
}

/// Returns the messages between the player and support.
std::vector<std::string> ReadLetters(const std::filesystem::path& shared,
                                     const std::vector<std::string>& ids) {
  // Sorted by path, because a directory iterator has no defined order. The path as key also means
  // that a repeated id doesn't repeat its letters.
  std::map<std::filesystem::path, std::string> letters;
  for (const std::string& id : ids) {
    std::error_code error;
    const auto folder = FolderOf(shared, LettersFolder, id);
    if (!folder) continue;
    // With the error code, a missing folder ends the loop instead of throwing, and the next id
    // follows.
    for (std::filesystem::directory_iterator file(*folder, error), end;
         !error && file != end && letters.size() < MaxLetterCount; file.increment(error)) {
      // A letter that can't be read still counts, and appears as an empty block on the page.
      letters[file->path()] = ReadOutsideFile(file->path(), MaxLetterLength).value_or("");
    }
  }
  std::vector<std::string> texts;
  for (auto& [file, text] : letters) texts.push_back(std::move(text));
  return texts;
}

/// Returns the picture as an HTML element. Empty if there is none.
std::string ReadPicture(const std::filesystem::path& shared, const std::string& id) {
  const auto folder = FolderOf(shared, PicturesFolder, id);
  const std::string picture =
      folder ? ReadOutsideFile(*folder / "picture", MaxPictureLength).value_or("") : "";
  if (picture.empty()) return "";
  // Embeds the picture, so that the page is complete as a single file. Base64 turns three bytes
  // into four characters, so a picture of 5,000,000 bytes adds about 6.7 million.
  return "<img src=\"data:image/png;base64," + ToBase64(Bytes(picture.begin(), picture.end())) + "\">";
}

/// Returns the database rows, pictures and messages stored under these ids, as an HTML page.
std::string MakeCopy(OnlineDatabase& data, const std::filesystem::path& shared,
                     const std::vector<std::string>& ids) {
  std::string page =
      "<!DOCTYPE html><meta charset=\"utf-8\"><title>Scoop Trail</title>"
      "<style>body{font-family:sans-serif;max-width:50em;margin:2em auto;color:#7A4226;background:#FFF6E3}"
      "pre{white-space:pre-wrap;background:#fff;padding:1em;border-radius:1em}</style>"
      "<h1>Scoop Trail</h1><p>This is the data that we have about you.<p>Diese Daten haben wir über dich.";
  // Rows that are already on the page, since several columns of a row may refer to the player.
  std::set<std::pair<std::string, int64_t>> printed;
  ForEachColumn(data, [&](const std::string& table, const std::string& column) {
    // Arguments for json_object: a name in single quotes as key, then the same name in double
    // quotes as column. The columns Id and Name give 'Id', "Id", 'Name', "Name".
    std::string columns;
    for (const OnlineRow& one : data.Run("SELECT name FROM pragma_table_info(?)", table)) {
      columns += (columns.empty() ? "" : ", ") + ("'" + one.Text("name") + "', \"" + one.Text("name") + "\"");
    }
    // Table and column names can't be bound as values and become part of the statement; the id is
    // bound. The rowid identifies the row, so these tables must not be created WITHOUT ROWID.
    for (const std::string& id : ids) {
      for (const OnlineRow& row : data.Run("SELECT rowid AS Number, json_object(" + columns +
                                               ") AS Row FROM \"" + table + "\" WHERE \"" + column + "\" = ?",
                                           id)) {
        // The insertion fails for a row that was found before through another column or id.
        if (printed.insert({table, row.Number("Number")}).second) {
          page += "<h2>" + AsHtml(table) + "</h2><pre>" + AsHtml(row.Text("Row")) + "</pre>";
        }
      }
    }
  });
  // The set removes duplicate ids, which would repeat the picture.
  for (const std::string& id : std::set(ids.begin(), ids.end())) page += ReadPicture(shared, id);
  for (const std::string& letter : ReadLetters(shared, ids)) {
    page += "<h2>Letter</h2><pre>" + AsHtml(letter) + "</pre>";
  }
  return page;
}

// A guid starting with "3f2a9c1e" gives "3F2A9C1E". The code is a primary key, so storing one that
// exists already fails.
std::string MakeCode() {
  std::string code = MakeGuid().substr(0, 8);
  for (char& letter : code) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
  return code;
}

/// Stores a claim code. Claims with an account are deleted with it; those without an account are kept.
void MakeClaim(OnlineDatabase& data, const std::string& code, const std::string& account) {
  // The values have no column names and must keep the order used in `MakeTables`.
  data.Run("INSERT INTO PrivacyClaims VALUES (?, ?, ?)", code, account,
           TimeUtils::GetTimeNowInMilliseconds());
}

/// Returns the accounts to delete for these ids.
std::vector<std::string> AccountsOf(OnlineDatabase& data, const std::vector<std::string>& ids) {
  // Either kind of id leads to the account. It is listed once per matching id, so twice if both
  // its Id and its SocialId are given.
  std::vector<std::string> accounts;
  for (const std::string& id : ids) {
    for (const OnlineRow& account : data.Run("SELECT Id FROM Accounts WHERE ? IN (Id, SocialId)", id))
      accounts.push_back(account.Text("Id"));
  }
  return accounts;
}

}  // namespace

void PrivacyDesk::Open(BackEnd& backEnd) {
  const std::filesystem::path folder = std::filesystem::path(backEnd.Store().Folder()) / "privacy";
  // Throws if there is no path within the shared folder, so that no claim code is returned without
  // its page.
  const auto writePage = [folder](const std::string& code, const std::string& page) {
    const auto file = PathInside(folder.parent_path(), "privacy/check/" + code);
    if (!file) throw OnlineRefusal("the folder of pages is a link");
    Disk::Local()->Write(*file, Bytes(page.begin(), page.end()));
  };
  backEnd.OnRequest("GdprCheckConsent", [](OnlineDatabase& data, const std::string& user, const DataMap&) {
    MakeTables(data);
    return DataMap{{"granted", !data.Run("SELECT 1 FROM PrivacyConsents WHERE Account = ?", user).empty()}};
  });
  backEnd.OnRequest("GdprConsent", [](OnlineDatabase& data, const std::string& user, const DataMap&) {
    MakeTables(data);
    // Keeps the time of the first consent if the player consents again.
    data.Run("INSERT OR IGNORE INTO PrivacyConsents VALUES (?, ?)", user,
             TimeUtils::GetTimeNowInMilliseconds());
    return DataMap{{"success", true}};
  });
  backEnd.OnRequest("GdprPortability",
                    [folder, writePage](OnlineDatabase& data, const std::string& user, const DataMap& said) {
                      MakeTables(data);
                      const std::string code = MakeCode();
                      // Stored before the copy is made, so the copy also shows this claim.
                      MakeClaim(data, code, user);
                      writePage(code, MakeCopy(data, folder.parent_path(), IdsOf(data, user, said)));
                      return DataMap{{"claimCode", code}};
                    });
  backEnd.OnRequest("GdprCheckPortability", [](OnlineDatabase& data, const std::string&,
                                               const DataMap& said) {
    MakeTables(data);
    const AnyValue* code = said.Find("claimCode");
    const auto claim = data.Run("SELECT Time FROM PrivacyClaims WHERE Code = ?", code ? TextOf(*code) : "");
    // An unknown code and an expired one get the same answer.
    const bool isOpen =
        !claim.empty() && TimeUtils::GetTimeNowInMilliseconds() < claim[0].Number("Time") + ClaimLifetime;
    return DataMap{{"requestStatus", isOpen ? "Completed" : "Closed"}};
  });
  backEnd.OnRequest(
      "GdprRtbf", [folder, writePage](OnlineDatabase& data, const std::string& user, const DataMap& said) {
        MakeTables(data);
        // Must come before any deletion, because the SocialId is read from the player's row in
        // Accounts.
        const std::vector<std::string> ids = IdsOf(data, user, said);
        std::error_code error;
        // The earlier pages can only be found through the claims, whose rows are deleted further
        // below.
        for (const OnlineRow& copy : data.Run("SELECT Code FROM PrivacyClaims WHERE Account = ?", user)) {
          if (const auto page = PathInside(folder / "check", copy.Text("Code")))
            std::filesystem::remove(*page, error);
        }
        for (const std::string& id : ids) {
          for (const char* kind : {PicturesFolder, LettersFolder}) {
            if (const auto kept = FolderOf(folder.parent_path(), kind, id))
              std::filesystem::remove_all(*kept, error);
          }
        }
        const std::string code = MakeCode();
        // `AccountsOf` looks the accounts up in the table, so this has to precede the general
        // deletion.
        AccountRequests::Forget(data, AccountsOf(data, ids), code);
        // Makes SQLite overwrite deleted content with zeros instead of leaving it in free parts of
        // the file. Has to be set before the statements it should affect.
        data.Run("PRAGMA secure_delete = ON");
        ForEachColumn(data, [&](const std::string& table, const std::string& column) {
          for (const std::string& id : ids) {
            // Removes the whole row even if the id is in just one of its columns.
            data.Run("DELETE FROM \"" + table + "\" WHERE \"" + column + "\" = ?", id);
          }
        });
        MakeClaim(data, code, "");
        writePage(code,
                  "<!DOCTYPE html><meta charset=\"utf-8\"><title>Scoop Trail</title><h1>Scoop Trail</h1>"
                  "<p>Your data has been deleted.<p>Deine Daten wurden gelöscht.");
        return DataMap{{"claimCode", code}};
      });
}
