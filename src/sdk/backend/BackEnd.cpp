#include "sdk/backend/BackEnd.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "framework/core/Json.h"
#include "framework/core/JsonPatch.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"

namespace {

const Logger logger("BackEnd");

using DataMap = AnyValue::Map;

constexpr int ReportsKept = 500;
// Limits for the list of friends, since games read the documents of all of them.
constexpr int MaxFriends = 1000, MaxFriendsDocumentLength = 5'000'000;
constexpr const char* NoAccountError = "there is no such account";

// The user name for logging in again is the account's id. The password is derived from the service's secret:
// it isn't stored, and remains valid even if the response with it was lost.
const std::vector<std::string> Tables = {R"(
  CREATE TABLE Accounts (
    Id TEXT PRIMARY KEY, DisplayName TEXT, SocialId TEXT UNIQUE, Document TEXT, Revision INTEGER NOT NULL DEFAULT 0);
  CREATE TABLE AccountDevices (Device TEXT PRIMARY KEY, Account TEXT NOT NULL);
  CREATE TABLE AccountSecret (Secret TEXT NOT NULL);
  CREATE TABLE Reports (
    Id INTEGER PRIMARY KEY AUTOINCREMENT, Collection TEXT NOT NULL, Account TEXT NOT NULL, Time INTEGER NOT NULL,
    Data TEXT, Key TEXT);
  CREATE INDEX ReportsOf ON Reports (Collection, Id);
)"};

/// Returns the JSON text of a document, which requests contain as {"object": text}.
std::string Document(const DataMap& said, const std::string& key) {
  const auto* object = FindIn<DataMap>(said, key);
  if (!object) throw OnlineRefusal("no " + key);
  return TextIn(*object, "object");
}

std::string ToHex(const unsigned char* bytes, unsigned int length) {
  std::string text;
  for (unsigned int i = 0; i < length; ++i) {
    text += "0123456789abcdef"[bytes[i] >> 4];
    text += "0123456789abcdef"[bytes[i] & 15];
  }
  return text;
}

void CheckDataVersion(OnlineDatabase& data) {
  const int64_t version = data.Run("PRAGMA user_version")[0].Number("user_version");
  if (version > BackEnd::DataVersion) throw OnlineRefusal(BackEnd::UpdateRequiredError);
  if (version < BackEnd::DataVersion) data.Run(fmt::format("PRAGMA user_version = {}", BackEnd::DataVersion));
}

// Deleted players

/// Not part of `Tables`: created when it is first needed.
void MakeForgottenTable(OnlineDatabase& data) {
  data.Run("CREATE TABLE IF NOT EXISTS ForgottenIds (Hash TEXT PRIMARY KEY, ClaimCode TEXT)");
}

std::string HashOf(const std::string& id) {
  unsigned char hash[EVP_MAX_MD_SIZE];
  unsigned int length = 0;
  EVP_Digest(id.data(), id.size(), hash, &length, EVP_sha256(), nullptr);
  return ToHex(hash, length);
}

void RefuseIfForgotten(OnlineDatabase& data, const std::string& id) {
  MakeForgottenTable(data);
  const auto forgotten = data.Run("SELECT ClaimCode FROM ForgottenIds WHERE Hash = ?", HashOf(id));
  if (!forgotten.empty()) throw OnlineRefusal(BackEnd::ForgottenError + forgotten[0].Text("ClaimCode"));
}

// Accounts

std::string MakePassword(OnlineDatabase& data, const std::string& account) {
  auto secret = data.Run("SELECT Secret FROM AccountSecret");
  if (secret.empty()) {
    data.Run("INSERT INTO AccountSecret VALUES (?)", MakeGuid() + MakeGuid());
    secret = data.Run("SELECT Secret FROM AccountSecret");
  }
  const std::string key = secret[0].Text("Secret");
  unsigned char code[EVP_MAX_MD_SIZE];
  unsigned int length = 0;
  HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()),
       reinterpret_cast<const unsigned char*>(account.data()), account.size(), code, &length);
  return ToHex(code, length);
}

std::string MakeAccount(OnlineDatabase& data) {
  const std::string id = MakeGuid();
  data.Run("INSERT INTO Accounts (Id) VALUES (?)", id);
  return id;
}

DataMap LogInTo(OnlineDatabase& data, const std::string& account) {
  return {{"userId", account},
          {"scriptData", DataMap{{"username", account}, {"password", MakePassword(data, account)}}}};
}

DataMap LogInDevice(OnlineDatabase& data, const std::string&, const DataMap& said) {
  const std::string device = TextIn(said, "deviceId");
  if (device.empty()) throw OnlineRefusal("no device");
  const auto known = data.Run("SELECT Account FROM AccountDevices WHERE Device = ?", device);
  if (!known.empty()) return LogInTo(data, known[0].Text("Account"));
  const std::string account = MakeAccount(data);
  data.Run("INSERT INTO AccountDevices VALUES (?, ?)", device, account);
  return LogInTo(data, account);
}

DataMap LogInWithCredentials(OnlineDatabase& data, const std::string&, const DataMap& said) {
  const std::string account = TextIn(said, "userName");
  if (TextIn(said, "password") != MakePassword(data, account))
    throw OnlineRefusal(BackEnd::UnknownCredentialsError);
  if (data.Run("SELECT 1 FROM Accounts WHERE Id = ?", account).empty()) {
    RefuseIfForgotten(data, account);
    throw OnlineRefusal(BackEnd::UnknownCredentialsError);
  }
  return LogInTo(data, account);
}

/// Logs in to the account linked to the access token's person. If there is none, links the person to the
/// current account, or to a new one if the current account is missing or linked to somebody else.
DataMap ConnectSocialAccount(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  const auto person = data.Run(
      "SELECT p.Id, p.Name FROM SocialSessions s JOIN SocialPeople p ON p.Id = s.Person WHERE s.Token = ?",
      TextIn(said, "accessToken"));
  if (person.empty()) throw OnlineRefusal("the access token is not valid");
  const std::string id = person[0].Text("Id");
  const auto linked = data.Run("SELECT Id FROM Accounts WHERE SocialId = ?", id);
  std::string account = linked.empty() ? user : linked[0].Text("Id");
  const std::string only = TextIn(said, "onlyAccount");
  if (!only.empty() && only != account) throw OnlineRefusal("this person plays in another account");
  if (linked.empty() &&
      data.Run("SELECT 1 FROM Accounts WHERE Id = ? AND SocialId IS NULL", account).empty()) {
    account = MakeAccount(data);
  }
  data.Run("UPDATE Accounts SET SocialId = ?, DisplayName = ? WHERE Id = ?", id, person[0].Text("Name"),
           account);
  return LogInTo(data, account);
}

DataMap DisconnectSocialAccount(OnlineDatabase& data, const std::string& user, const DataMap&) {
  data.Run("UPDATE Accounts SET SocialId = NULL, DisplayName = NULL WHERE Id = ?", user);
  return {};
}

DataMap DescribeAccount(const OnlineRow& account) {
  DataMap said{{"displayName", account.Text("DisplayName")}};
  if (!account.IsNone("SocialId")) said.Set("externalIds", DataMap{{"FB", account.Text("SocialId")}});
  if (!account.IsNone("Document")) said.Set("scriptData", DataMap{{"playerData", account.Text("Document")}});
  return said;
}

OnlineRow FindAccount(OnlineDatabase& data, const std::string& user) {
  const auto rows = data.Run("SELECT * FROM Accounts WHERE Id = ?", user);
  if (rows.empty()) throw OnlineRefusal(NoAccountError);
  return rows[0];
}

DataMap GetAccountDetails(OnlineDatabase& data, const std::string& user, const DataMap&) {
  DataMap said = DescribeAccount(FindAccount(data, user));
  said.Set("userId", user);
  return said;
}

/// Friends are the other accounts that are linked to a person of the social network, up to a limit.
DataMap ListFriends(OnlineDatabase& data, const std::string& user, const DataMap&) {
  AnyValue::List friends;
  if (!FindAccount(data, user).IsNone("SocialId")) {
    for (const OnlineRow& row : data.Run("SELECT * FROM Accounts WHERE SocialId IS NOT NULL AND Id <> ?"
                                         " AND ifnull(length(Document), 0) <= ? ORDER BY rowid LIMIT ?",
                                         user, MaxFriendsDocumentLength, MaxFriends)) {
      DataMap one = DescribeAccount(row);
      one.Set("id", row.Text("Id"));
      friends.push_back(std::move(one));
    }
  }
  return {{"friends", std::move(friends)}};
}

void Store(OnlineDatabase& data, const std::string& user, const std::string& document, int64_t revision) {
  data.Run("UPDATE Accounts SET Document = ?, Revision = ? WHERE Id = ?", document, revision, user);
  data.Notify(user, BackEnd::PlayerUpdatedMessage);
}

DataMap ReadDocument(const std::string& document) {
  const AnyValue read = ParseJson(document);
  const auto* members = read.As<DataMap>();
  if (!members) throw OnlineRefusal("this is no document");
  return *members;
}

int64_t RevisionOf(const DataMap& document) {
  const auto* number = FindIn<int64_t>(document, "Revision");
  return number ? *number : 0;
}

/// The column `Revision` is a copy of the document's revision, so that documents needn't be parsed. If it is
/// damaged, the document's own revision is also accepted; otherwise no change could be sent any more.
bool IsNext(const OnlineRow& account, int64_t revision) {
  return revision == BackEnd::NextRevision(account.Number("Revision")) ||
         revision == BackEnd::NextRevision(RevisionOf(ReadDocument(account.Text("Document"))));
}

DataMap UpdatePlayer(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  const std::string document = Document(said, "playerData");
  // The document may have been created by another device in the meantime.
  if (TextIn(said, "force") != "True" && !FindAccount(data, user).IsNone("Document")) {
    throw OnlineRefusal(BackEnd::OutdatedError);
  }
  const DataMap read = ReadDocument(document);
  // A device without credentials gets a new account, and would store a deleted player there.
  RefuseIfForgotten(data, TextIn(read, "QuillbayId"));
  Store(data, user, document, RevisionOf(read));
  return {};
}

DataMap PatchPlayer(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  const OnlineRow account = FindAccount(data, user);
  const auto* leadsTo = FindIn<int64_t>(said, "revision");
  if (account.IsNone("Document") || !leadsTo || !IsNext(account, *leadsTo)) {
    throw OnlineRefusal(BackEnd::OutdatedError);
  }
  Store(data, user, JsonPatch::Apply(account.Text("Document"), Document(said, "patch")), *leadsTo);
  return {};
}

/// Converts errors that are sent as JSON.
DataMap ReadErrors(const std::string& text) {
  if (text.starts_with('{')) {
    const AnyValue read = ParseJson(text);
    if (const auto* errors = read.As<DataMap>()) return *errors;
  }
  return {{"error", text}};
}

void Report(OnlineDatabase& data, const std::string& user, const std::string& collection,
            const std::string& text, const std::string& key) {
  data.Run("INSERT INTO Reports (Collection, Account, Time, Data, Key) VALUES (?, ?, ?, ?, ?)", collection,
           user, TimeUtils::Source.load()(), text, key);
  data.Run(
      "DELETE FROM Reports WHERE Collection = ? AND Id <= (SELECT Id FROM Reports WHERE Collection = ?"
      " ORDER BY Id DESC LIMIT 1 OFFSET ?)",
      collection, collection, ReportsKept);
}

/// Truncates long documents.
std::string Shown(const DataMap& said) {
  constexpr size_t longest = 1000;
  const std::string text = WriteJson(AnyValue(said));
  return text.size() <= longest ? text : text.substr(0, longest) + "...";
}

}  // namespace

std::string BackEndResponse::ErrorText() const {
  return WriteJson(AnyValue(Errors));
}

std::string BackEndResponse::Text(const std::string& key) const {
  return TextIn(*Data, key);
}

BackEnd::BackEnd(OnlineStore& store) : OnlineClient(store, "BackEnd", Tables) {
  OnRequest("DeviceAuthenticationRequest", LogInDevice);
  OnRequest("AuthenticationRequest", LogInWithCredentials);
  OnRequest("SocialConnectRequest", ConnectSocialAccount);
  OnRequest("SocialDisconnectRequest", DisconnectSocialAccount);
  OnRequest("AccountDetailsRequest", GetAccountDetails);
  OnRequest("ListGameFriendsRequest", ListFriends);
  OnRequest("UpdatePlayerEvent", UpdatePlayer);
  OnRequest("PatchPlayerEvent", PatchPlayer);
  OnRequest("ClientLogEvent", [](OnlineDatabase& data, const std::string& user, const DataMap& said) {
    Report(data, user, "clientLog", WriteJson(said.Get("payload")), "");
    return DataMap();
  });
  OnRequest("AddToCollectionEvent", [](OnlineDatabase& data, const std::string& user, const DataMap& said) {
    Report(data, user, TextIn(said, "Collection"), TextIn(said, "Data"), WriteJson(said.Get("OptionalKey")));
    return DataMap();
  });
  OnRequest("InboxUpdatedEvent", [](OnlineDatabase& data, const std::string&, const DataMap& said) {
    data.Notify(TextIn(said, "inboxPlayerId"), InboxUpdatedMessage);
    return DataMap();
  });
}

void BackEnd::Forget(OnlineDatabase& data, const std::vector<std::string>& accounts,
                     const std::string& claimCode) {
  MakeForgottenTable(data);
  const auto forget = [&](const std::string& id) {
    if (id.empty()) return;
    data.Run("INSERT OR REPLACE INTO ForgottenIds (Hash, ClaimCode) VALUES (?, ?)", HashOf(id), claimCode);
  };
  for (const std::string& id : accounts) {
    forget(id);
    for (const OnlineRow& account : data.Run("SELECT Document FROM Accounts WHERE Id = ?", id)) {
      try {
        forget(TextIn(ReadDocument(account.Text("Document")), "QuillbayId"));
      } catch (const std::exception& error) {
        // An account without a document, or with a damaged one, is deleted all the same.
        logger.Warn("the player of a deleted account is unknown: {}", error.what());
      }
    }
  }
}

std::optional<std::string> BackEnd::ReadForgottenError(const std::string& error) {
  const size_t at = error.find(ForgottenError);
  if (at == error.npos) return std::nullopt;
  const std::string code = error.substr(at + std::char_traits<char>::length(ForgottenError));
  return code.substr(0, code.find('"'));
}

int32_t BackEnd::NextRevision(int64_t revision) {
  return revision >= 0 && revision < INT32_MAX ? static_cast<int32_t>(revision) + 1 : 1;
}

std::string BackEnd::User() const {
  std::lock_guard lock(_lock);
  return _user;
}

void BackEnd::SetUser(const std::string& user) {
  {
    std::lock_guard lock(_lock);
    _user = user;
  }
  Store().SetPlayer(user);
}

void BackEnd::OnRequest(const std::string& name, Handler handler) {
  std::lock_guard lock(_lock);
  _handlers.Set(name, std::move(handler));
}

void BackEnd::Send(const BackEndRequest& request, std::function<void(const BackEndResponse&)> answer) {
  const std::string name = request.Name();
  const bool isLogIn = dynamic_cast<const AuthenticationRequest*>(&request) != nullptr;
  Handler handler;
  std::string user;
  {
    std::lock_guard lock(_lock);
    handler = _handlers.Get(name);
    user = _user;
  }
  if (IsDebug) logger.Debug("{0} asks {1}", name, isLogIn ? "..." : Shown(request.Data));
  OnlineClient::Send<AnyValue::Map>(
      name,
      [handler = std::move(handler), user, said = request.Data](OnlineDatabase& data) {
        if (!handler) throw OnlineRefusal("unknown request");
        CheckDataVersion(data);
        return handler(data, user, said);
      },
      [this, name, isLogIn, user, answer = std::move(answer)](OnlineAnswer<AnyValue::Map> came) {
        BackEndResponse response;
        if (!came) response.Errors = ReadErrors(came.Error);
        response.Data = std::make_shared<const AnyValue::Map>(std::move(came.Value));
        response.MayHaveArrived = came.Outcome == OnlineOutcome::NoAnswer;
        response.Time = came.Time;
        if (IsDebug) {
          logger.Debug("{0} is told {1}", name,
                       response.HasErrors() ? response.ErrorText()
                       : isLogIn            ? "..."
                                            : Shown(*response.Data));
        }
        if (isLogIn && came) SetUser(response.Text("userId"));
        // The account no longer exists, for example because a damaged database was replaced, or this version
        // of the game is too old. After the log-out, the game logs in again.
        if ((came.Error == NoAccountError || came.Error == UpdateRequiredError) && user == User()) LogOut();
        SafeInvoke(answer, response);
      });
}
