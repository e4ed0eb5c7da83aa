#include "service/requests/SocialRequests.h"

#include <cstring>

#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/network/Base64.h"
#include "framework/storage/Disk.h"
#include "framework/storage/OutsideName.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"

namespace {

using DataMap = AnyValue::Map;

constexpr size_t MaxPictureLength = 2 << 20;
constexpr std::string_view PngStart = "\x89PNG\r\n\x1a\n";

const std::vector<std::string> SocialTables = {
    R"(
  CREATE TABLE SocialPeople (Id TEXT PRIMARY KEY, Name TEXT NOT NULL, Face TEXT NOT NULL);
  CREATE TABLE SocialSessions (Token TEXT PRIMARY KEY, Person TEXT NOT NULL, Permissions TEXT NOT NULL);
  CREATE TABLE SocialRequests (
    Id TEXT PRIMARY KEY, Sender TEXT NOT NULL, Recipient TEXT NOT NULL, Message TEXT, Data TEXT,
    IsDeleted INTEGER NOT NULL DEFAULT 0);
  CREATE INDEX SocialRequestsOf ON SocialRequests (Recipient, IsDeleted);
  CREATE TABLE SocialShares (Person TEXT NOT NULL, Link TEXT NOT NULL);
)",
    "ALTER TABLE SocialRequests ADD Time BIGINT NOT NULL DEFAULT 0"};

std::string FirstWord(const std::string& name) {
  return name.substr(0, name.find(' '));
}

DataMap DescribePerson(OnlineDatabase& data, const std::string& person) {
  const std::string name = data.Run("SELECT Name FROM SocialPeople WHERE Id = ?", person).at(0).Text("Name");
  return {{"id", person}, {"name", name}, {"short_name", FirstWord(name)}, {"first_name", FirstWord(name)}};
}

DataMap ListPermissions(OnlineDatabase& data, const std::string& token) {
  AnyValue::List list;
  const auto session = data.Run("SELECT Permissions FROM SocialSessions WHERE Token = ?", token);
  const AnyValue permissions = ParseJson(session.at(0).Text("Permissions"));
  if (const auto* given = permissions.As<AnyValue::List>()) {
    for (const AnyValue& permission : *given) {
      list.push_back(DataMap{{"permission", permission}, {"status", "granted"}});
    }
  }
  return {{"data", list}};
}

/// People without an account of the game.
DataMap ListInvitablePeople(OnlineDatabase& data, const std::string& person, const std::string& host) {
  AnyValue::List list;
  for (const OnlineRow& row :
       data.Run("SELECT * FROM SocialPeople WHERE Id <> ? AND NOT EXISTS"
                " (SELECT 1 FROM Accounts WHERE SocialId = SocialPeople.Id) ORDER BY Name LIMIT 100",
                person)) {
    const DataMap picture{{"url", host + "/" + row.Text("Id") + "/picture"}};
    list.push_back(
        DataMap{{"id", row.Text("Id")}, {"name", row.Text("Name")}, {"picture", DataMap{{"data", picture}}}});
  }
  return {{"data", list}};
}

/// Returns at most `MaxRequests` requests, oldest first. Further ones are returned once these are deleted.
/// Each sender gets the same share, so that nobody can crowd out the others. Requests without data are
/// selected last, because the game ignores them.
DataMap ListRequests(OnlineDatabase& data, const std::string& person) {
  AnyValue::List list;
  for (const OnlineRow& row : data.Run(
           "SELECT * FROM (SELECT r.Id, r.Time, r.Sender, r.Message, r.Data, substr(p.Name, 1, 100) AS Name,"
           "  row_number() OVER (PARTITION BY r.Sender ORDER BY r.Time, r.Id) AS Place"
           "  FROM SocialRequests r JOIN SocialPeople p ON p.Id = r.Sender"
           "  WHERE r.Recipient = ? AND r.IsDeleted = 0"
           "  AND length(r.Id) + coalesce(length(r.Message), 0) + coalesce(length(r.Data), 0) <= 2000"
           "  ORDER BY coalesce(r.Data, '') = '', Place, r.Time, r.Id LIMIT ?) AS Chosen ORDER BY Time, Id",
           person, SocialRequests::MaxRequests)) {
    DataMap request{{"id", row.Text("Id")},
                    {"from", DataMap{{"name", row.Text("Name")}, {"id", row.Text("Sender")}}},
                    {"message", row.Text("Message")}};
    if (!row.Text("Data").empty()) request.Set("data", row.Text("Data"));
    list.push_back(std::move(request));
  }
  return {{"data", list}};
}

/// Pictures come from other players' games. An id that leads out of the folder has no picture.
void SavePicture(const std::string& folder, const std::string& person, const std::string& base64) {
  if (base64.size() > MaxPictureLength) throw OnlineRefusal("the picture is too large");
  const Bytes picture = FromBase64(base64);
  if (picture.size() < PngStart.size() ||
      std::memcmp(picture.data(), PngStart.data(), PngStart.size()) != 0) {
    throw OnlineRefusal("the picture is no PNG file");
  }
  const std::string name = std::string(SocialRequests::PeopleFolder) + "/" + person + "/picture";
  if (const auto file = PathInside(folder, name)) Disk::Local()->Write(*file, picture);
}

DataMap LogInPerson(OnlineDatabase& data, const std::string& folder, const DataMap& said) {
  const std::string name = TextIn(said, "name"), face = TextIn(said, "face");
  const auto known =
      data.Run("SELECT Id FROM SocialPeople WHERE lower(Name) = lower(?) AND Face = ?", name, face);
  const std::string token = MakeGuid(), person = known.empty() ? MakeGuid() : known[0].Text("Id");
  if (known.empty()) data.Run("INSERT INTO SocialPeople VALUES (?, ?, ?)", person, name, face);
  data.Run("INSERT INTO SocialSessions VALUES (?, ?, ?)", token, person, TextIn(said, "permissions"));
  SavePicture(folder, person, TextIn(said, "picture"));
  return {{"token", token}, {"userId", person}};
}

DataMap GetFromNetwork(OnlineDatabase& data, const std::string& person, const DataMap& said) {
  const std::string path = TextIn(said, "path");
  if (path == "me") return DescribePerson(data, person);
  if (path == "me/permissions") return ListPermissions(data, TextIn(said, "token"));
  if (path == "me/invitable_friends") return ListInvitablePeople(data, person, TextIn(said, "host"));
  if (path == "me/apprequests") return ListRequests(data, person);
  throw OnlineRefusal("there is no " + path);
}

/// The id is chosen by the sender, so that a repeated request arrives only once.
DataMap SendToPeople(OnlineDatabase& data, const std::string& person, const DataMap& said) {
  AnyValue::List to;
  if (const auto* recipients = FindIn<AnyValue::List>(said, "to")) {
    for (const AnyValue& one : *recipients) {
      const std::string recipient = one.As<std::string>() ? *one.As<std::string>() : "";
      data.Run(
          "INSERT INTO SocialRequests (Id, Sender, Recipient, Message, Data, Time) VALUES (?, ?, ?, ?, ?, ?)"
          " ON CONFLICT DO NOTHING",
          TextIn(said, "id") + "_" + recipient, person, recipient, TextIn(said, "message"),
          TextIn(said, "data"), TimeUtils::Source.load()());
      to.push_back(recipient);
    }
  }
  return {{"request", TextIn(said, "id")}, {"to", to}};
}

DataMap DeleteRequest(OnlineDatabase& data, const std::string& person, const DataMap& said) {
  data.Run("UPDATE SocialRequests SET IsDeleted = 1 WHERE Id = ? AND Recipient = ?", TextIn(said, "id"),
           person);
  return {{"success", true}};
}

DataMap ShareLink(OnlineDatabase& data, const std::string& person, const DataMap& said) {
  data.Run("INSERT INTO SocialShares VALUES (?, ?)", person, TextIn(said, "link"));
  return {};
}

/// Wraps a request that needs a session of the social network.
OnlineRequests::Handler InSession(DataMap (*run)(OnlineDatabase&, const std::string& person,
                                                 const DataMap&)) {
  return [run](OnlineDatabase& data, const std::string&, const DataMap& said) {
    const auto session = data.Run("SELECT Person FROM SocialSessions WHERE Token = ?", TextIn(said, "token"));
    if (session.empty()) throw OnlineRefusal("the session has ended");
    return run(data, session[0].Text("Person"), said);
  };
}

}  // namespace

void SocialRequests::Add(OnlineRequests& requests, const std::string& folder) {
  requests.AddTables("SocialNetwork", SocialTables);
  requests.On("SocialLogIn", [folder](OnlineDatabase& data, const std::string&, const DataMap& said) {
    return LogInPerson(data, folder, said);
  });
  requests.On("SocialLogOut", [](OnlineDatabase& data, const std::string&, const DataMap& said) {
    data.Run("DELETE FROM SocialSessions WHERE Token = ?", TextIn(said, "token"));
    return DataMap();
  });
  requests.On("SocialRefresh", [](OnlineDatabase& data, const std::string&, const DataMap& said) {
    const auto session = data.Run("SELECT 1 FROM SocialSessions WHERE Token = ?", TextIn(said, "token"));
    return DataMap{{"isKnown", !session.empty()}};
  });
  requests.On("SocialGet", InSession(GetFromNetwork));
  requests.On("SocialRequest", InSession(SendToPeople));
  requests.On("SocialDelete", InSession(DeleteRequest));
  requests.On("SocialShare", InSession(ShareLink));
}
