#include "service/requests/AccountRequests.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "framework/core/Json.h"
#include "framework/core/JsonPatch.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "service/ServiceProtocol.h"

namespace {

const Logger logger("AccountRequests");

using DataMap = AnyValue::Map;

/// For each account and collection.
constexpr int ReportsKept = 100;
// Limits for the list of friends, since games read the documents of all of them.
constexpr int MaxFriends = 1000, MaxFriendsDocumentLength = 5'000'000;

// The user name for logging in again is the account's id. The password is derived from the service's secret:
// it isn't stored, and remains valid even if the response with it was lost.
const std::vector<std::string> AccountTables = {
    R"(
  CREATE TABLE Accounts (
    Id TEXT PRIMARY KEY, DisplayName TEXT, SocialId TEXT UNIQUE, Document TEXT, Revision BIGINT NOT NULL DEFAULT 0);
  CREATE TABLE AccountDevices (Device TEXT PRIMARY KEY, Account TEXT NOT NULL);
  CREATE TABLE AccountSecret (Secret TEXT NOT NULL);
)",
    "CREATE TABLE IF NOT EXISTS ForgottenIds (Hash TEXT PRIMARY KEY, ClaimCode TEXT)",
    R"(
  CREATE TABLE AccountReports (
    Account TEXT, Collection TEXT, Time BIGINT, Id TEXT, Data TEXT, Key TEXT,
    PRIMARY KEY (Account, Collection, Time, Id));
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

// Deleted players

std::string HashOf(const std::string& id) {
  unsigned char hash[EVP_MAX_MD_SIZE];
  unsigned int length = 0;
  EVP_Digest(id.data(), id.size(), hash, &length, EVP_sha256(), nullptr);
  return ToHex(hash, length);
}

void RefuseIfForgotten(OnlineDatabase& data, const std::string& id) {
  const auto forgotten = data.Run("SELECT ClaimCode FROM ForgottenIds WHERE Hash = ?", HashOf(id));
  if (!forgotten.empty())
    throw OnlineRefusal(ServiceProtocol::ForgottenError + forgotten[0].Text("ClaimCode"));
}

// Accounts

std::string MakeAccount(OnlineDatabase& data) {
  const std::string id = MakeGuid();
  data.Run("INSERT INTO Accounts (Id) VALUES (?)", id);
  return id;
}

DataMap LogInTo(OnlineDatabase& data, const std::string& account) {
  return {{"userId", account},
          {"scriptData",
           DataMap{{"username", account},
                   {"password", AccountRequests::Password(AccountRequests::Secret(data), account)}}}};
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
  if (TextIn(said, "password") != AccountRequests::Password(AccountRequests::Secret(data), account))
    throw OnlineRefusal(ServiceProtocol::UnknownCredentialsError);
  if (data.Run("SELECT 1 FROM Accounts WHERE Id = ?", account).empty()) {
    RefuseIfForgotten(data, account);
    throw OnlineRefusal(ServiceProtocol::UnknownCredentialsError);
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
  if (rows.empty()) throw OnlineRefusal(ServiceProtocol::NoAccountError);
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
                                         " AND coalesce(length(Document), 0) <= ? ORDER BY Id LIMIT ?",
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
  data.Notify(user, ServiceProtocol::PlayerUpdatedMessage);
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
  return revision == ServiceProtocol::NextRevision(account.Number("Revision")) ||
         revision == ServiceProtocol::NextRevision(RevisionOf(ReadDocument(account.Text("Document"))));
}

DataMap UpdatePlayer(OnlineDatabase& data, const std::string& user, const DataMap& said) {
  const std::string document = Document(said, "playerData");
  // The document may have been created by another device in the meantime.
  if (TextIn(said, "force") != "True" && !FindAccount(data, user).IsNone("Document")) {
    throw OnlineRefusal(ServiceProtocol::OutdatedError);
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
    throw OnlineRefusal(ServiceProtocol::OutdatedError);
  }
  Store(data, user, JsonPatch::Apply(account.Text("Document"), Document(said, "patch")), *leadsTo);
  return {};
}

void Report(OnlineDatabase& data, const std::string& user, const std::string& collection,
            const std::string& text, const std::string& key) {
  data.Run("INSERT INTO AccountReports VALUES (?, ?, ?, ?, ?, ?)", user, collection,
           TimeUtils::Source.load()(), MakeGuid(), text, key);
  data.Run(
      "DELETE FROM AccountReports WHERE Account = ? AND Collection = ? AND Time < (SELECT Time FROM"
      " AccountReports WHERE Account = ? AND Collection = ? ORDER BY Time DESC LIMIT 1 OFFSET ?)",
      user, collection, user, collection, ReportsKept - 1);
}

}  // namespace

std::string AccountRequests::Secret(OnlineDatabase& data) {
  auto secret = data.Run("SELECT Secret FROM AccountSecret");
  if (secret.empty()) {
    data.Run("INSERT INTO AccountSecret VALUES (?)", MakeGuid() + MakeGuid());
    secret = data.Run("SELECT Secret FROM AccountSecret");
  }
  return secret[0].Text("Secret");
}

std::string AccountRequests::Password(const std::string& secret, const std::string& account) {
  unsigned char code[EVP_MAX_MD_SIZE];
  unsigned int length = 0;
  HMAC(EVP_sha256(), secret.data(), static_cast<int>(secret.size()),
       reinterpret_cast<const unsigned char*>(account.data()), account.size(), code, &length);
  return ToHex(code, length);
}

void AccountRequests::Add(OnlineRequests& requests) {
  requests.AddTables("BackEnd", AccountTables);
  requests.On("DeviceAuthenticationRequest", LogInDevice);
  requests.On("AuthenticationRequest", LogInWithCredentials);
  requests.On("SocialConnectRequest", ConnectSocialAccount);
  requests.On("SocialDisconnectRequest", DisconnectSocialAccount);
  requests.On("AccountDetailsRequest", GetAccountDetails);
  requests.On("ListGameFriendsRequest", ListFriends);
  requests.On("UpdatePlayerEvent", UpdatePlayer);
  requests.On("PatchPlayerEvent", PatchPlayer);
  requests.On("ClientLogEvent", [](OnlineDatabase& data, const std::string& user, const DataMap& said) {
    Report(data, user, "clientLog", WriteJson(said.Get("payload")), "");
    return DataMap();
  });
  requests.On("AddToCollectionEvent", [](OnlineDatabase& data, const std::string& user, const DataMap& said) {
    Report(data, user, TextIn(said, "Collection"), TextIn(said, "Data"), WriteJson(said.Get("OptionalKey")));
    return DataMap();
  });
  requests.On("InboxUpdatedEvent", [](OnlineDatabase& data, const std::string&, const DataMap& said) {
    data.Notify(TextIn(said, "inboxPlayerId"), ServiceProtocol::InboxUpdatedMessage);
    return DataMap();
  });
}

void AccountRequests::Forget(OnlineDatabase& data, const std::vector<std::string>& accounts,
                             const std::string& claimCode) {
  const auto forget = [&](const std::string& id) {
    if (id.empty()) return;
    data.Run(
        "INSERT INTO ForgottenIds (Hash, ClaimCode) VALUES (?, ?)"
        " ON CONFLICT (Hash) DO UPDATE SET ClaimCode = excluded.ClaimCode",
        HashOf(id), claimCode);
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
