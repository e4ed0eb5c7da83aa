#include "service/requests/AccountRequests.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <optional>

#include "framework/core/Json.h"
#include "framework/core/JsonPatch.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "service/Secrets.h"
#include "service/ServiceProtocol.h"
#include "service/requests/GameRequests.h"
#include "service/requests/SocialRequests.h"
#include "service/requests/StoreRequests.h"

namespace {

const Logger logger("AccountRequests");

using DataMap = AnyValue::Map;

constexpr size_t MaxReportLength = 500'000;
/// The total length of the reports that are kept for each account and collection. Each report counts as
/// longer than it is, so that there are at most a hundred.
constexpr int MaxReportsLength = 3'000'000, ExtraReportLength = 30'000;
/// Most accounts belong to players who don't return, and reports take ten times as much space as documents.
constexpr int64_t ReportLifetime = 90 * TimeUtils::MILLISECONDS_IN_A_DAY;
/// The total length of the friends' profiles: a thousand friends who have won a hundred levels each. The
/// answer takes six times as much memory while it is made.
constexpr size_t MaxProfilesLength = 8 << 20;
/// Enough for a school class that joins a server at once.
constexpr int NewAccountsAnHour = 100;
constexpr size_t ShortestSecret = 30;
/// Of a player's id, and of the first run's.
constexpr size_t MaxIdLength = 100;

/// SocialId: the person to whom the account belongs, from the first connection until the deletion.
/// AccountDevices: the accounts in which devices play without a person. A device is known by the hash of its
/// random secret.
/// Profile: the part of the document that friends see. ProfileLength: in bytes. Player: the document's
/// `QuillbayId`. FirstRun: the oldest of its `RunShares`. Time: of the last change of the document.
/// PasswordChanges: by the hash of the account's id. They outlive the account, because devices learn of the
/// deletion only if their password is right.
const std::vector<std::string> AccountTables = {R"(
  CREATE TABLE Accounts (
    Id TEXT PRIMARY KEY, DisplayName TEXT, SocialId TEXT UNIQUE, Player TEXT, FirstRun TEXT,
    ProfileLength BIGINT NOT NULL DEFAULT 0, Revision BIGINT NOT NULL DEFAULT 0,
    Time BIGINT NOT NULL DEFAULT 0, Profile TEXT, Document TEXT);
  CREATE INDEX AccountPlayers ON Accounts (Player, FirstRun);
  CREATE TABLE AccountDevices (Device TEXT PRIMARY KEY, Account TEXT NOT NULL);
  CREATE INDEX DevicesOfAccounts ON AccountDevices (Account);
  CREATE TABLE AccountSecret (Secret TEXT NOT NULL);
  CREATE TABLE PasswordChanges (Account TEXT PRIMARY KEY, Number INTEGER NOT NULL);
  CREATE TABLE AccountReports (
    Account TEXT, Collection TEXT, Time BIGINT, Id TEXT, Data TEXT, Key TEXT,
    PRIMARY KEY (Account, Collection, Time, Id));
  CREATE INDEX OldestReports ON AccountReports (Time);
  CREATE TABLE ForgottenIds (Hash TEXT PRIMARY KEY, ClaimCode TEXT);
  CREATE TABLE AcceptedVersions (Lowest INTEGER NOT NULL);
)"};

/// Returns the JSON text of a document, which requests contain as {"object": text}.
std::string Document(const DataMap& said, const std::string& key) {
  const auto* object = FindIn<DataMap>(said, key);
  if (!object) throw OnlineRefusal("no " + key);
  return TextIn(*object, "object");
}

DataMap ReadDocument(const std::string& document) {
  AnyValue read = ParseJson(document);
  auto* members = std::get_if<DataMap>(&read.Value);
  if (!members) throw OnlineRefusal("this is no document");
  return std::move(*members);
}

std::vector<OnlineRow> FindForgotten(OnlineDatabase& data, const std::string& id) {
  return data.Run("SELECT ClaimCode FROM ForgottenIds WHERE Hash = ?", Secrets::Hash(id));
}

void RefuseIfForgotten(OnlineDatabase& data, const std::string& id) {
  const auto forgotten = FindForgotten(data, id);
  if (!forgotten.empty())
    throw OnlineRefusal(ServiceProtocol::ForgottenError + forgotten[0].Text("ClaimCode"));
}

OnlineRow FindAccount(OnlineDatabase& data, const std::string& user) {
  const auto rows = data.Run("SELECT * FROM Accounts WHERE Id = ?", user);
  if (rows.empty()) throw OnlineRefusal(ServiceProtocol::NoAccountError);
  return rows[0];
}

/// Returns the `QuillbayId` in the account's document. Empty if the document is damaged.
std::string PlayerOf(const OnlineRow& account) {
  try {
    return TextIn(ReadDocument(account.Text("Document")), "QuillbayId");
  } catch (const std::exception& error) {
    logger.Warn("the player of an account is unknown: {}", error.what());
    return "";
  }
}

// Log-ins

/// Returns `ServiceProtocol::DataVersion` of the game that sends this log-in.
int64_t VersionOf(const DataMap& said) {
  const auto* version = FindIn<int64_t>(said, "dataVersion");
  return version ? *version : 0;
}

/// Operators raise the lowest version once nobody needs the previous one any more.
int64_t GetLowestVersion(OnlineDatabase& data) {
  return data.Run("SELECT max(Lowest) AS Lowest FROM AcceptedVersions")[0].Number("Lowest");
}

std::string MakeAccount(OnlineDatabase& data) {
  data.CountTry("new accounts of " + data.CallerAddress(), NewAccountsAnHour, std::chrono::hours(1));
  const std::string id = MakeGuid();
  data.Run("INSERT INTO Accounts (Id) VALUES (?)", id);
  return id;
}

/// 0: the password was never changed.
int64_t GetPasswordChange(OnlineDatabase& data, const std::string& account) {
  const auto changes =
      data.Run("SELECT Number FROM PasswordChanges WHERE Account = ?", Secrets::Hash(account));
  return changes.empty() ? 0 : changes[0].Number("Number");
}

void SetPasswordChange(OnlineDatabase& data, const std::string& account, int64_t change) {
  data.Run(
      "INSERT INTO PasswordChanges VALUES (?, ?)"
      " ON CONFLICT (Account) DO UPDATE SET Number = excluded.Number",
      Secrets::Hash(account), change);
}

/// Computes the password from the account's id instead of storing it, so that it is the same in each
/// response. Contains the number of the last change.
std::string DerivePassword(const std::string& key, const std::string& account, int64_t change) {
  if (change == 0) return Secrets::Sign(key, account);
  return fmt::format("{}.{}", change, Secrets::Sign(key, fmt::format("{} {}", account, change)));
}

/// Returns the number of the change since which this password was valid, also for earlier passwords and for
/// deleted accounts. Empty if it never was.
std::optional<int64_t> FindPasswordChange(OnlineDatabase& data, const std::string& account,
                                          const std::string& password) {
  int64_t change = 0;
  if (const size_t end = password.find('.'); end != password.npos)
    std::from_chars(password.data(), password.data() + end, change);
  const std::string known = DerivePassword(AccountRequests::GetKey(data), account, change);
  return Secrets::IsSame(password, known) ? std::optional(change) : std::nullopt;
}

/// The user name for logging in again is the account's id.
DataMap LogInTo(OnlineDatabase& data, const std::string& account, const DataMap& said) {
  const std::string session = Secrets::SignSession(
      AccountRequests::GetKey(data), {account, GetPasswordChange(data, account), VersionOf(said)},
      TimeUtils::Source.load()());
  return {{"userId", account},
          {"session", session},
          {"scriptData",
           DataMap{{"username", account}, {"password", AccountRequests::GetPassword(data, account)}}}};
}

/// The request's "deviceId" proves nothing, since player documents and gifts contain it.
DataMap LogInDevice(OnlineDatabase& data, const std::string&, const DataMap& said) {
  const std::string secret = TextIn(said, "deviceSecret");
  if (secret.size() < ShortestSecret) throw OnlineRefusal("the device has no secret");
  const std::string device = Secrets::Hash(secret);
  const auto known = data.Run("SELECT Account FROM AccountDevices WHERE Device = ?", device);
  if (!known.empty()) return LogInTo(data, known[0].Text("Account"), said);
  const std::string account = MakeAccount(data);
  data.Run("INSERT INTO AccountDevices VALUES (?, ?)", device, account);
  return LogInTo(data, account, said);
}

/// After a backup was restored: creates an account again that this service had issued, so that all devices of
/// the player return to it. It belongs to the device until its person connects again.
void RestoreAccount(OnlineDatabase& data, const std::string& account, const DataMap& said) {
  RefuseIfForgotten(data, account);
  logger.Info("an account is missing and is created again");
  data.Run("INSERT INTO Accounts (Id) VALUES (?)", account);
  const std::string secret = TextIn(said, "deviceSecret");
  if (secret.size() < ShortestSecret) return;
  data.Run("INSERT INTO AccountDevices VALUES (?, ?) ON CONFLICT DO NOTHING", Secrets::Hash(secret), account);
}

DataMap LogInWithCredentials(OnlineDatabase& data, const std::string&, const DataMap& said) {
  const std::string account = TextIn(said, "userName"), password = TextIn(said, "password");
  // Other signatures, for example of sessions, begin with a word and a space. They aren't passwords.
  if (account.find(' ') != account.npos) throw OnlineRefusal(ServiceProtocol::UnknownCredentialsError);
  const std::optional<int64_t> change = FindPasswordChange(data, account, password);
  const int64_t last = GetPasswordChange(data, account);
  if (!change || *change < last) {
    // Devices that were logged out before the deletion must delete their data, too.
    if (change) RefuseIfForgotten(data, account);
    throw OnlineRefusal(change ? ServiceProtocol::LoggedOutError : ServiceProtocol::UnknownCredentialsError);
  }
  // The password was changed after the backup that has been restored.
  if (*change > last) SetPasswordChange(data, account, *change);
  if (data.Run("SELECT 1 FROM Accounts WHERE Id = ?", account).empty()) RestoreAccount(data, account, said);
  return LogInTo(data, account, said);
}

/// For devices that can't log in to the account any more, but still have data of its player.
DataMap IsAccountDeleted(OnlineDatabase& data, const std::string&, const DataMap& said) {
  const std::string account = TextIn(said, "userName");
  const bool isDeleted = !FindForgotten(data, account).empty();
  return {{"isDeleted", isDeleted && FindPasswordChange(data, account, TextIn(said, "password"))}};
}

/// Returns the other accounts with the same player, for example because two of the player's devices came from
/// another server. Everybody can store a document with another player's id, but only copies contain the
/// random id of the same first run.
/// ofPeople: only the accounts of people, otherwise only those of devices.
std::vector<std::string> FindCopies(OnlineDatabase& data, const std::string& account, bool ofPeople) {
  std::vector<std::string> copies;
  const auto known = data.Run("SELECT Player, FirstRun FROM Accounts WHERE Id = ?", account);
  if (known.empty() || known[0].IsNone("FirstRun")) return copies;
  for (const OnlineRow& row :
       data.Run("SELECT Id, SocialId FROM Accounts WHERE Player = ? AND FirstRun = ? AND Id <> ? ORDER BY Id",
                known[0].Text("Player"), known[0].Text("FirstRun"), account)) {
    if (row.IsNone("SocialId") != ofPeople) copies.push_back(row.Text("Id"));
  }
  return copies;
}

/// Returns the accounts of people that have the same player as this device's account.
std::vector<std::string> FindOwners(OnlineDatabase& data, const std::string& account) {
  return FindCopies(data, account, true);
}

bool IsOfDevice(OnlineDatabase& data, const std::string& account) {
  return !data.Run("SELECT 1 FROM Accounts WHERE Id = ? AND SocialId IS NULL", account).empty();
}

/// Called when a device leaves its own account for a person's. If the player that stays behind belongs to a
/// person, that person gets the payments, the leaderboard shows only the person's account, and the device
/// will get a new account.
void LeaveAccount(OnlineDatabase& data, const std::string& left, const std::string& account) {
  if (!IsOfDevice(data, left)) return;
  const std::vector<std::string> owners = FindOwners(data, left);
  if (owners.empty()) return;
  data.Run("DELETE FROM AccountDevices WHERE Account = ?", left);
  GameRequests::RemoveScore(data, left);
  const bool isOwner = std::ranges::find(owners, account) != owners.end();
  StoreRequests::MovePayments(data, left, isOwner ? account : owners[0]);
}

/// Logs in to the account of the access token's person. New people get the current account, or a new one if
/// the current account or its player belongs to somebody, or if they bring another game ("hasGame").
DataMap ConnectSocialAccount(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  const auto person = data.Run("SELECT Id, Name FROM SocialPeople WHERE Id = ?",
                               SocialRequests::UseSession(data, TextIn(said, "accessToken")));
  if (person.empty()) throw OnlineRefusal("the access token is not valid");
  const std::string id = person[0].Text("Id");
  const auto linked = data.Run("SELECT Id FROM Accounts WHERE SocialId = ?", id);
  std::string account = linked.empty() ? user : linked[0].Text("Id");
  const std::string only = TextIn(said, "onlyAccount");
  if (!only.empty() && only != account) throw OnlineRefusal("this person plays in another account");
  if (linked.empty()) {
    const bool* hasGame = FindIn<bool>(said, "hasGame");
    const bool isFree = IsOfDevice(data, user) && FindOwners(data, user).empty();
    if (!isFree || (hasGame && *hasGame)) account = MakeAccount(data);
    // After a log-out, the device plays in an account of its own.
    data.Run("DELETE FROM AccountDevices WHERE Account = ?", account);
  }
  data.Run("UPDATE Accounts SET SocialId = ?, DisplayName = ? WHERE Id = ?", id, person[0].Text("Name"),
           account);
  if (linked.empty()) SocialRequests::NotifyFriends(data, id);
  if (user != account) LeaveAccount(data, user, account);
  return LogInTo(data, account, said);
}

// Documents

/// Friends see the progress on the main map, and neither purchases nor ids of devices. Without copies of the
/// values, since those of a long progress would take much time.
std::string MakeProfile(const DataMap& document) {
  const auto* progress = FindIn<DataMap>(document, "UniverseProgresses");
  const AnyValue *version = document.Find("SchemaVersion"),
                 *main = progress ? progress->Find("main") : nullptr;
  std::string profile = "{";
  if (version) profile += "\"SchemaVersion\":" + WriteJson(*version) + ",";
  profile += "\"UniverseProgresses\":{";
  if (main) profile += "\"main\":" + WriteJson(*main);
  return profile + "}}";
}

DataMap DescribeAccount(const OnlineRow& account, const std::string& document) {
  DataMap said{{"displayName", account.Text("DisplayName")}};
  if (!account.IsNone("SocialId")) said.Set("externalIds", DataMap{{"FB", account.Text("SocialId")}});
  if (!document.empty()) said.Set("scriptData", DataMap{{"playerData", document}});
  return said;
}

DataMap GetAccountDetails(OnlineDatabase& data, const std::string& user, const DataMap&) {
  const OnlineRow account = FindAccount(data, user);
  DataMap said = DescribeAccount(account, account.Text("Document"));
  said.Set("userId", user);
  return said;
}

/// Friends are the other people of the player's circle who have an account, up to a limit. Those with the
/// longest profiles come last, so that they can't crowd out the others. With "only", returns at most the
/// friend with this account.
DataMap ListFriends(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  AnyValue::List friends;
  size_t length = 0;
  for (const OnlineRow& row :
       data.Run("SELECT a.Id FROM Accounts a JOIN SocialPeople p ON p.Id = a.SocialId"
                " WHERE a.Id <> ? AND p.Circle ="
                " (SELECT own.Circle FROM SocialPeople own JOIN Accounts mine ON mine.SocialId = own.Id"
                " WHERE mine.Id = ?) AND ? IN ('', a.Id) ORDER BY a.ProfileLength, a.Id LIMIT ?",
                user, user, TextIn(said, "only"), SocialRequests::MaxFriends)) {
    const std::string id = row.Text("Id");
    // Load the profiles one by one, since all together could fill the memory.
    const auto account = data.Run("SELECT DisplayName, SocialId, Profile FROM Accounts WHERE Id = ?", id);
    const std::string profile = account[0].Text("Profile");
    if (length + profile.size() > MaxProfilesLength) break;
    length += profile.size();
    DataMap one = DescribeAccount(account[0], profile);
    one.Set("id", id);
    one.Set("shortName", SocialRequests::GetShortName(account[0].Text("DisplayName")));
    friends.push_back(std::move(one));
  }
  return {{"friends", std::move(friends)}};
}

int64_t RevisionOf(const DataMap& document) {
  const auto* number = FindIn<int64_t>(document, "Revision");
  return number ? *number : 0;
}

/// Refuses documents that are longer than any player's.
void CheckLength(const std::string& document) {
  if (document.size() > AccountRequests::MaxDocumentLength) throw OnlineRefusal("the document is too long");
  OnlineRequests::CheckValues(document);
}

void Store(OnlineDatabase& data, const std::string& user, const std::string& document, int64_t revision) {
  data.Run("UPDATE Accounts SET Document = ?, Revision = ?, Time = ? WHERE Id = ?", document, revision,
           TimeUtils::Source.load()(), user);
  data.Notify(user, ServiceProtocol::PlayerUpdatedMessage);
}

/// A device leaves a copy of its player behind each time the server's address changes. Keeps only the latest
/// documents and their reports, since a deletion removes all copies together, while other players wait. A
/// device whose document is missing sends it again.
/// user: the account whose document was just stored.
void DropOldCopies(OnlineDatabase& data, const std::string& user, const std::string& player,
                   const OnlineValue& firstRun) {
  constexpr int mostDocuments = 10, mostCopies = 1'000;
  const std::string copies = " FROM Accounts WHERE Player = ? AND FirstRun = ? AND SocialId IS NULL";
  const auto count = data.Run("SELECT count(*) AS Count" + copies, player, firstRun);
  if (count[0].Number("Count") > mostCopies) throw OnlineRefusal("too many accounts have this player");
  const auto stored =
      data.Run("SELECT Id" + copies + " AND Document IS NOT NULL ORDER BY Id = ? DESC, Time DESC", player,
               firstRun, user);
  for (size_t i = mostDocuments; i < stored.size(); ++i) {
    data.Run("UPDATE Accounts SET Document = NULL, Profile = NULL WHERE Id = ?", stored[i].Text("Id"));
    data.Run("DELETE FROM AccountReports WHERE Account = ?", stored[i].Text("Id"));
  }
}

/// Refuses documents that name another account, since games can't sync them.
void StoreProfile(OnlineDatabase& data, const std::string& user, const DataMap& document) {
  if (TextIn(document, "gameSparksId") != user)
    throw OnlineRefusal("the document belongs to another account");
  const std::string player = TextIn(document, "QuillbayId"), profile = MakeProfile(document);
  if (player.size() > MaxIdLength) throw OnlineRefusal("the player's id is too long");
  const auto* runs = FindIn<DataMap>(document, "RunShares");
  OnlineValue firstRun;
  if (runs && !runs->empty()) firstRun = runs->begin()->first.substr(0, MaxIdLength);
  data.Run("UPDATE Accounts SET Profile = ?, ProfileLength = ?, Player = ?, FirstRun = ? WHERE Id = ?",
           profile, profile.size(), player, firstRun, user);
  DropOldCopies(data, user, player, firstRun);
  GameRequests::UpdateScore(data, user, document);
}

/// Only a forced update replaces the player's id. Games restore a damaged one, which doesn't count.
void CheckPlayer(const OnlineRow& account, const DataMap& document) {
  const std::string player = TextIn(document, "QuillbayId");
  if (player == account.Text("Player")) return;
  const std::string known = PlayerOf(account);
  if (!known.empty() && player != known) throw OnlineRefusal("the document belongs to another player");
}

DataMap UpdatePlayer(OnlineDatabase& data, const std::string& user, const DataMap& said, bool acceptsForce) {
  const std::string document = Document(said, "playerData");
  CheckLength(document);
  const OnlineRow account = FindAccount(data, user);
  // The document may have been created by another device in the meantime.
  if (!account.IsNone("Document")) {
    if (TextIn(said, "force") != "True") throw OnlineRefusal(ServiceProtocol::OutdatedError);
    if (!acceptsForce) throw OnlineRefusal("only a server with --developers accepts forced updates");
  }
  const DataMap read = ReadDocument(document);
  // A device without credentials gets a new account, and would store a deleted player there.
  RefuseIfForgotten(data, TextIn(read, "QuillbayId"));
  Store(data, user, document, RevisionOf(read));
  StoreProfile(data, user, read);
  // The device may have paid in another account, before the server's address changed.
  for (const std::string& copy : FindCopies(data, user, false)) StoreRequests::MovePayments(data, copy, user);
  // Friends don't see players without a document.
  SocialRequests::NotifyFriends(data, account.Text("SocialId"));
  return {};
}

struct PatchSummary {
  /// Changes the friends' part of the document or its ids.
  bool ChangesProfile = false;
  /// Number of items that are inserted into lists or removed from them.
  int64_t ListChanges = 0;
};

/// Refuses operations that games don't use, since repeated copies could fill the memory, deep values exhaust
/// the stack, and a path with millions of escaped characters takes minutes.
PatchSummary CheckPatch(const std::string& patch) {
  constexpr std::array operations = {"add", "remove", "replace"};
  constexpr int deepest = 50;
  constexpr size_t longestPath = 1'000;
  OnlineRequests::CheckValues(patch);
  const AnyValue read = ParseJson(patch);
  const auto* list = read.As<AnyValue::List>();
  if (!list) throw OnlineRefusal("this is no patch");
  PatchSummary summary;
  for (const AnyValue& one : *list) {
    const auto* change = one.As<DataMap>();
    const std::string operation = change ? TextIn(*change, "op") : "",
                      path = change ? TextIn(*change, "path") : "";
    if (std::ranges::find(operations, operation) == operations.end() || !path.starts_with('/') ||
        path.size() > longestPath || std::ranges::count(path, '/') > deepest) {
      throw OnlineRefusal("the patch has an invalid operation");
    }
    summary.ChangesProfile = summary.ChangesProfile || path.starts_with("/UniverseProgresses") ||
                             path == "/QuillbayId" || path == "/gameSparksId";
    const bool hasIndex = path.find_last_not_of("0123456789") == path.rfind('/');
    if (hasIndex && operation != "replace") ++summary.ListChanges;
  }
  return summary;
}

/// Refuses patches that would take seconds, since other players wait meanwhile.
void CheckListChanges(const std::string& document, const std::string& patch, int64_t listChanges) {
  constexpr int64_t mostMoves = 50'000'000;
  // Each change moves all later items of its list.
  const int64_t items = std::ranges::count(document, ',') + std::ranges::count(patch, ',');
  if (listChanges * items > mostMoves) throw OnlineRefusal("the patch changes too many lists");
}

DataMap PatchPlayer(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  const OnlineRow account = FindAccount(data, user);
  const std::string before = account.Text("Document"), patch = Document(said, "patch");
  const PatchSummary summary = CheckPatch(patch);
  CheckListChanges(before, patch, summary.ListChanges);
  const auto* leadsTo = FindIn<int64_t>(said, "revision");
  if (account.IsNone("Document") || !leadsTo || *leadsTo < 1 || *leadsTo - 1 != account.Number("Revision")) {
    throw OnlineRefusal(ServiceProtocol::OutdatedError);
  }
  const std::string document = JsonPatch::Apply(before, patch);
  CheckLength(document);
  // A document can grow by more than was sent, which is already counted: 1e14 becomes 100000000000000.0.
  const int64_t extra = std::ssize(document) - std::ssize(before) - std::ssize(patch);
  if (extra > 0) {
    data.CountTry("bytes of " + data.CallerAddress(), OnlineRequests::MaxBytesADay, std::chrono::hours(24),
                  extra);
  }
  Store(data, user, document, *leadsTo);
  if (!summary.ChangesProfile && !account.IsNone("FirstRun")) return {};
  const DataMap read = ReadDocument(document);
  CheckPlayer(account, read);
  StoreProfile(data, user, read);
  return {};
}

/// Tells a friend's games that there is a gift.
DataMap NotifyFriend(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  const std::string player = TextIn(said, "inboxPlayerId");
  const auto circles = data.Run(
      "SELECT count(DISTINCT p.Circle) AS Circles, count(*) AS People FROM Accounts a"
      " JOIN SocialPeople p ON p.Id = a.SocialId WHERE a.Id IN (?, ?)",
      user, player);
  if (circles[0].Number("Circles") != 1 || circles[0].Number("People") != 2) {
    throw OnlineRefusal("this is no friend");
  }
  // The friend's games look each time, which counts for their address. Without a notice, they find gifts at
  // the next start.
  data.CountTry("notices for " + player, SocialRequests::MaxFriends, std::chrono::hours(1));
  data.Notify(player, ServiceProtocol::InboxUpdatedMessage);
  return {};
}

/// Deletes old reports of all accounts, but only a few at once, since other players wait meanwhile.
void DeleteOldReports(OnlineDatabase& data) {
  data.Run(
      "DELETE FROM AccountReports WHERE (Account, Collection, Time, Id) IN (SELECT Account, Collection, Time,"
      " Id FROM AccountReports WHERE Time < ? ORDER BY Time LIMIT 10)",
      TimeUtils::Source.load()() - ReportLifetime);
}

void Report(OnlineDatabase& data, const std::string& user, const std::string& collection,
            const std::string& text, const std::string& key) {
  if (text.size() + key.size() > MaxReportLength) throw OnlineRefusal("the report is too long");
  // Copies of a player without a document stay without reports, see `DropOldCopies` and `NamePlayer`.
  if (!data.Run("SELECT 1 FROM Accounts WHERE Id = ? AND Player IS NOT NULL AND Document IS NULL", user)
           .empty())
    return;
  data.Run("INSERT INTO AccountReports VALUES (?, ?, ?, ?, ?, ?)", user, collection,
           TimeUtils::Source.load()(), MakeGuid(), text, key);
  data.Run(
      "DELETE FROM AccountReports WHERE Account = ? AND Collection = ? AND Id IN (SELECT Id FROM"
      " (SELECT Id, sum(length(Data) + length(Key) + ?) OVER (ORDER BY Time DESC, Id) AS Total"
      "  FROM AccountReports WHERE Account = ? AND Collection = ?) AS Totals WHERE Total > ?)",
      user, collection, ExtraReportLength, user, collection, MaxReportsLength);
  DeleteOldReports(data);
}

DataMap ReportError(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  Report(data, user, "clientLog", WriteJson(said.Get("payload")), "");
  return {};
}

DataMap ReportPlay(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  constexpr const char* plays = "playerReplayLog";
  if (TextIn(said, "Collection") != plays) throw OnlineRefusal("unknown collection");
  Report(data, user, plays, TextIn(said, "Data"), WriteJson(said.Get("OptionalKey")));
  return {};
}

}  // namespace

std::string AccountRequests::GetKey(OnlineDatabase& data) {
  auto secret = data.Run("SELECT Secret FROM AccountSecret");
  if (secret.empty()) {
    data.Run("INSERT INTO AccountSecret VALUES (?)", MakeGuid() + MakeGuid());
    secret = data.Run("SELECT Secret FROM AccountSecret");
  }
  return secret[0].Text("Secret");
}

std::string AccountRequests::GetPassword(OnlineDatabase& data, const std::string& account) {
  return DerivePassword(GetKey(data), account, GetPasswordChange(data, account));
}

void AccountRequests::ChangePassword(OnlineDatabase& data, const std::string& account) {
  // The time, since numbers must not be used again after a backup was restored.
  const int64_t minutes = TimeUtils::Source.load()() / TimeUtils::MILLISECONDS_IN_A_MIN;
  SetPasswordChange(data, account, std::max(GetPasswordChange(data, account) + 1, minutes));
}

void AccountRequests::NamePlayer(OnlineDatabase& data, const std::string& account, const std::string& player,
                                 const std::string& firstRun) {
  if (player.empty() || firstRun.empty()) return;
  if (std::max(player.size(), firstRun.size()) > MaxIdLength)
    throw OnlineRefusal("the player's id is too long");
  data.Run("UPDATE Accounts SET Player = ?, FirstRun = ? WHERE Id = ? AND Player IS NULL", player, firstRun,
           account);
  if (data.ChangedRows() == 0) return;
  // A deletion removes all copies of the player together, while other players wait.
  data.Run("DELETE FROM AccountReports WHERE Account = ?", account);
  DropOldCopies(data, account, player, firstRun);
}

std::vector<std::string> AccountRequests::ListCopies(OnlineDatabase& data, const std::string& account) {
  return FindCopies(data, account, false);
}

bool AccountRequests::HaveSamePlayer(OnlineDatabase& data, const std::string& one, const std::string& other) {
  const auto isCopy = [&data](const std::string& copy, const std::string& account) {
    const std::vector<std::string> copies = ListCopies(data, account);
    return std::ranges::find(copies, copy) != copies.end();
  };
  return isCopy(one, other) || isCopy(other, one);
}

std::string AccountRequests::CheckSession(OnlineDatabase& data, const ServiceSession& session) {
  if (session.Account.empty()) return ServiceProtocol::SessionEndedError;
  const auto account = data.Run(
      "SELECT (SELECT Number FROM PasswordChanges WHERE Account = ?) AS Changes,"
      " (SELECT max(Lowest) FROM AcceptedVersions) AS Lowest FROM Accounts WHERE Id = ?",
      Secrets::Hash(session.Account), session.Account);
  if (account.empty()) return ServiceProtocol::NoAccountError;
  if (account[0].Number("Changes") != session.PasswordChange) return ServiceProtocol::SessionEndedError;
  return session.DataVersion < account[0].Number("Lowest") ? ServiceProtocol::UpdateRequiredError : "";
}

void AccountRequests::Add(OnlineRequests& requests, bool acceptsForce) {
  requests.AddTables("BackEnd", AccountTables);
  const auto onLogIn = [&](const char* name, const OnlineRequests::Handler& logIn) {
    requests.OnAnybody(name, [logIn](OnlineDatabase& data, const std::string& user, const DataMap& said) {
      if (VersionOf(said) < GetLowestVersion(data)) throw OnlineRefusal(ServiceProtocol::UpdateRequiredError);
      return logIn(data, user, said);
    });
  };
  onLogIn("DeviceAuthenticationRequest", LogInDevice);
  onLogIn("AuthenticationRequest", LogInWithCredentials);
  onLogIn("SocialConnectRequest", ConnectSocialAccount);
  requests.On("IsAccountDeleted", IsAccountDeleted);
  requests.On("AccountDetailsRequest", GetAccountDetails);
  requests.On("ListGameFriendsRequest", ListFriends);
  // Each quote in a text takes two bytes.
  requests.On(
      "UpdatePlayerEvent",
      [acceptsForce](OnlineDatabase& data, const std::string& user, const DataMap& said) {
        return UpdatePlayer(data, user, said, acceptsForce);
      },
      2 * MaxDocumentLength);
  requests.On("PatchPlayerEvent", PatchPlayer, 2 * MaxDocumentLength);
  requests.On("ClientLogEvent", ReportError, 2 * MaxReportLength);
  requests.On("AddToCollectionEvent", ReportPlay, 2 * MaxReportLength);
  requests.On("InboxUpdatedEvent", NotifyFriend);
}

void AccountRequests::Forget(OnlineDatabase& data, const std::string& account, const std::string& claimCode) {
  const auto forget = [&](const std::string& id) {
    if (id.empty()) return;
    data.Run(
        "INSERT INTO ForgottenIds (Hash, ClaimCode) VALUES (?, ?)"
        " ON CONFLICT (Hash) DO UPDATE SET ClaimCode = excluded.ClaimCode",
        Secrets::Hash(id), claimCode);
  };
  forget(account);
  // Anybody can store a document with this id, and must not be able to delete its real owner's player.
  const std::string player = FindAccount(data, account).Text("Player");
  if (data.Run("SELECT 1 FROM Accounts WHERE Player = ? AND Id <> ? LIMIT 1", player, account).empty())
    forget(player);
}
