#include "sdk/social/SocialNetwork.h"

#include <filesystem>

#include "engine/platform/Preferences.h"
#include "framework/core/Json.h"
#include "framework/network/AddressText.h"
#include "framework/storage/OutsideName.h"
#include "framework/threading/ThreadUtil.h"
#include "framework/values/Guid.h"

namespace {

constexpr const char* TokenKey = "SocialNetworkToken";
constexpr const char* UserKey = "SocialNetworkUser";

const std::vector<std::string> Tables = {R"(
  CREATE TABLE SocialPeople (Id TEXT PRIMARY KEY, Name TEXT NOT NULL, Face TEXT NOT NULL);
  CREATE TABLE SocialSessions (Token TEXT PRIMARY KEY, Person TEXT NOT NULL, Permissions TEXT NOT NULL);
  CREATE TABLE SocialRequests (
    Id TEXT PRIMARY KEY, Sender TEXT NOT NULL, Recipient TEXT NOT NULL, Message TEXT, Data TEXT,
    IsDeleted INTEGER NOT NULL DEFAULT 0);
  CREATE INDEX SocialRequestsOf ON SocialRequests (Recipient, IsDeleted);
  CREATE TABLE SocialShares (Person TEXT NOT NULL, Link TEXT NOT NULL);
)"};

std::string FirstWord(const std::string& name) {
  return name.substr(0, name.find(' '));
}

AnyValue DescribePerson(OnlineDatabase& data, const std::string& person) {
  const std::string name = data.Run("SELECT Name FROM SocialPeople WHERE Id = ?", person).at(0).Text("Name");
  return AnyValue::Map{
      {"id", person}, {"name", name}, {"short_name", FirstWord(name)}, {"first_name", FirstWord(name)}};
}

AnyValue ListPermissions(OnlineDatabase& data, const std::string& person) {
  AnyValue::List list;
  const auto rows =
      data.Run("SELECT Permissions FROM SocialSessions WHERE Person = ? ORDER BY rowid DESC LIMIT 1", person);
  const AnyValue permissions = ParseJson(rows.empty() ? "[]" : rows[0].Text("Permissions"));
  for (const AnyValue& permission : *permissions.As<AnyValue::List>()) {
    list.push_back(AnyValue::Map{{"permission", permission}, {"status", "granted"}});
  }
  return AnyValue::Map{{"data", list}};
}

/// People without an account of the game.
AnyValue ListInvitablePeople(OnlineDatabase& data, const std::string& person, const std::string& host) {
  AnyValue::List list;
  const bool haveAccounts = !data.Run("SELECT 1 FROM sqlite_master WHERE name = 'Accounts'").empty();
  const std::string players =
      haveAccounts ? "SELECT SocialId FROM Accounts WHERE SocialId IS NOT NULL" : "NULL";
  for (const OnlineRow& row : data.Run("SELECT * FROM SocialPeople WHERE Id <> ? AND (Id IN (" + players +
                                           ")) IS NOT TRUE ORDER BY Name LIMIT 100",
                                       person)) {
    const AnyValue::Map picture{{"url", host + "/" + row.Text("Id") + "/picture"}};
    list.push_back(AnyValue::Map{
        {"id", row.Text("Id")}, {"name", row.Text("Name")}, {"picture", AnyValue::Map{{"data", picture}}}});
  }
  return AnyValue::Map{{"data", list}};
}

/// Returns at most `MaxRequests` requests, oldest first. Further ones are returned once these are deleted.
/// Each sender gets the same share, so that nobody can crowd out the others. Requests without data are
/// selected last, because the game ignores them.
AnyValue ListRequests(OnlineDatabase& data, const std::string& person) {
  AnyValue::List list;
  for (const OnlineRow& row :
       data.Run("SELECT * FROM (SELECT r.rowid AS Number, r.Id, r.Sender, r.Message, r.Data,"
                "  substr(p.Name, 1, 100) AS Name,"
                "  row_number() OVER (PARTITION BY r.Sender ORDER BY r.rowid) AS Place"
                "  FROM SocialRequests r JOIN SocialPeople p ON p.Id = r.Sender"
                "  WHERE r.Recipient = ? AND NOT r.IsDeleted"
                "  AND length(r.Id) + ifnull(length(r.Message), 0) + ifnull(length(r.Data), 0) <= 2000"
                "  ORDER BY ifnull(r.Data, '') = '', Place, r.rowid LIMIT ?) ORDER BY Number",
                person, SocialNetwork::MaxRequests)) {
    AnyValue::Map request{{"id", row.Text("Id")},
                          {"from", AnyValue::Map{{"name", row.Text("Name")}, {"id", row.Text("Sender")}}},
                          {"message", row.Text("Message")}};
    if (!row.Text("Data").empty()) request.Set("data", row.Text("Data"));
    list.push_back(std::move(request));
  }
  return AnyValue::Map{{"data", list}};
}

/// Writes a temporary file and renames it, so that no reader sees a partial picture. A person's id comes from
/// the shared database and could lead out of the folder; such a person has no picture.
void SavePicture(const Image& picture, const std::filesystem::path& people, const std::string& person) {
  const auto folder = PathInside(people, person);
  if (!folder) return;
  std::error_code error;
  std::filesystem::create_directories(*folder, error);
  const std::filesystem::path made = *folder / ("picture-" + MakeGuid());
  if (picture.SavePng(made)) std::filesystem::rename(made, *folder / "picture", error);
}

}  // namespace

SocialNetwork::SocialNetwork(OnlineStore& store, Preferences& device)
    : OnlineClient(store, "SocialNetwork", Tables), _device(device) {
  ReadSession();
}

void SocialNetwork::ReadSession() {
  const SocialToken kept{_device.GetText(TokenKey), _device.GetText(UserKey)};
  if (!kept.Text.empty() && !kept.UserId.empty()) _token = kept;
}

void SocialNetwork::Initialize(std::function<void()> callback) {
  ReadSession();
  ThreadUtil::WaitForCount(1, [this, callback = std::move(callback)] {
    _isInitialized = true;
    SafeInvoke(callback);
  });
}

void SocialNetwork::Keep(std::optional<SocialToken> token) {
  _token = std::move(token);
  _device.SetText(TokenKey, _token ? _token->Text : "");
  _device.SetText(UserKey, _token ? _token->UserId : "");
  _device.Save();
}

void SocialNetwork::LogInWithReadPermissions(const std::vector<std::string>& permissions, Callback callback) {
  if (!RequestSocialLogin) {
    ThreadUtil::WaitForCount(1, [callback] { callback({.Error = "nobody can be asked who they are"}); });
    return;
  }
  _isAsking = true;
  RequestSocialLogin([this, permissions, callback](const std::optional<SocialLogin>& who) {
    _isAsking = false;
    if (!who) return callback({.IsCancelled = true});
    LogIn(*who, permissions, callback);
  });
}

void SocialNetwork::LogIn(const SocialLogin& who, const std::vector<std::string>& permissions,
                          Callback callback) {
  const auto people = std::filesystem::path(Store().Folder()) / PeopleFolder;
  Send<SocialToken>(
      "SocialLogIn",
      [who, people, permissions = WriteJson(permissions)](OnlineDatabase& data) {
        const auto known = data.Run("SELECT Id FROM SocialPeople WHERE Name = ? COLLATE NOCASE AND Face = ?",
                                    who.Name, who.Face);
        const SocialToken token{MakeGuid(), known.empty() ? MakeGuid() : known[0].Text("Id")};
        if (known.empty()) {
          data.Run("INSERT INTO SocialPeople VALUES (?, ?, ?)", token.UserId, who.Name, who.Face);
        }
        data.Run("INSERT INTO SocialSessions VALUES (?, ?, ?)", token.Text, token.UserId, permissions);
        SavePicture(who.Picture, people, token.UserId);
        return token;
      },
      [this, callback](const OnlineAnswer<SocialToken>& answer) {
        if (!answer) return callback({.Error = answer.Error});
        Keep(answer.Value);
        callback({});
      });
}

void SocialNetwork::LogOut() {
  if (!_token) return;
  Send<bool>(
      "SocialLogOut",
      [token = _token->Text](OnlineDatabase& data) {
        data.Run("DELETE FROM SocialSessions WHERE Token = ?", token);
        return true;
      },
      nullptr);
  Keep(std::nullopt);
}

void SocialNetwork::RefreshCurrentAccessToken(Callback callback) {
  Send<bool>(
      "SocialRefresh",
      [token = _token.value_or(SocialToken()).Text](OnlineDatabase& data) {
        return !data.Run("SELECT 1 FROM SocialSessions WHERE Token = ?", token).empty();
      },
      [this, callback](const OnlineAnswer<bool>& answer) {
        if (answer && !answer.Value) Keep(std::nullopt);
        callback({.Error = answer && !answer.Value ? "the session has ended" : answer.Error});
      });
}

void SocialNetwork::Ask(const std::string& name,
                        std::function<AnyValue(OnlineDatabase& data, const std::string& person)> run,
                        Callback callback) {
  Send<std::string>(
      name,
      [run = std::move(run), token = _token.value_or(SocialToken()).Text](OnlineDatabase& data) {
        const auto session = data.Run("SELECT Person FROM SocialSessions WHERE Token = ?", token);
        if (session.empty()) throw OnlineRefusal("the session has ended");
        return WriteJson(run(data, session[0].Text("Person")));
      },
      [callback](const OnlineAnswer<std::string>& answer) {
        SafeInvoke(callback, SocialResult{answer.Error, answer.Value, false});
      });
}

std::string SocialNetwork::Host() const {
  return FileAddress(Store().Folder() + "/" + PeopleFolder);
}

void SocialNetwork::Get(const std::string& path, Callback callback) {
  const size_t start = path.starts_with('/') ? 1 : 0;
  const std::string what = path.substr(start, path.find('?') - start);
  Ask(
      "SocialGet " + what,
      [what, host = Host()](OnlineDatabase& data, const std::string& person) {
        if (what == "me") return DescribePerson(data, person);
        if (what == "me/permissions") return ListPermissions(data, person);
        if (what == "me/invitable_friends") return ListInvitablePeople(data, person, host);
        if (what == "me/apprequests") return ListRequests(data, person);
        throw OnlineRefusal("there is no " + what);
      },
      std::move(callback));
}

void SocialNetwork::Delete(const std::string& path, Callback callback) {
  Ask(
      "SocialDelete",
      [id = path.substr(path.starts_with('/') ? 1 : 0)](OnlineDatabase& data, const std::string& person) {
        data.Run("UPDATE SocialRequests SET IsDeleted = 1 WHERE Id = ? AND Recipient = ?", id, person);
        return AnyValue::Map{{"success", true}};
      },
      std::move(callback));
}

void SocialNetwork::SendAppRequest(const SocialAppRequest& request, Callback callback) {
  Ask(
      "SocialRequest",
      [request](OnlineDatabase& data, const std::string& person) {
        AnyValue::List to;
        for (const std::string& recipient : request.To) {
          data.Run(
              "INSERT OR IGNORE INTO SocialRequests (Id, Sender, Recipient, Message, Data)"
              " VALUES (?, ?, ?, ?, ?)",
              request.Id + "_" + recipient, person, recipient, request.Message, request.Data);
          to.push_back(recipient);
        }
        return AnyValue::Map{{"request", request.Id}, {"to", to}};
      },
      std::move(callback));
}

void SocialNetwork::FeedShare(const std::string& link, Callback callback) {
  Ask(
      "SocialShare",
      [link](OnlineDatabase& data, const std::string& person) {
        data.Run("INSERT INTO SocialShares VALUES (?, ?)", person, link);
        return AnyValue::Map{};
      },
      std::move(callback));
}
