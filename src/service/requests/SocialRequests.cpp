#include "service/requests/SocialRequests.h"

#include <endian.h>

#include <algorithm>
#include <array>
#include <cstring>

#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/core/Text.h"
#include "framework/network/Base64.h"
#include "framework/storage/Disk.h"
#include "framework/storage/OutsideName.h"
#include "framework/storage/Utf16.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "service/Secrets.h"
#include "service/ServiceProtocol.h"
#include "service/requests/AccountRequests.h"

namespace {

using DataMap = AnyValue::Map;

constexpr size_t MaxPictureLength = 2 << 20, MaxNameLength = 64, MaxTextLength = 500;
/// Width and height, since friends' games keep the pictures uncompressed in memory.
constexpr uint32_t MaxPictureSize = 512;
/// The sessions that are kept for each person, those used last. Games use theirs at each start and once a
/// day.
constexpr int MaxSessions = 30;
constexpr int64_t ReadRequestLifetime = 30 * TimeUtils::MILLISECONDS_IN_A_DAY;
/// The latest requests of each kind that are kept for two friends. Games send one gift and one wish a day,
/// also to players who never return.
constexpr int MaxRequestsOfFriend = 30;
/// Shorter than a day, since the clocks of games differ.
constexpr int64_t TimeBetweenGifts = 23 * 60 * TimeUtils::MILLISECONDS_IN_A_MIN;

// Values of the column `Kind`.
constexpr const char *Gift = "gift", *AnsweringGift = "answering gift", *Wish = "wish",
                     *AnsweredWish = "answered wish", *Invitation = "invitation";
/// Followed by width and height, with the highest byte first.
constexpr std::string_view PngStart("\x89PNG\r\n\x1a\n\0\0\0\rIHDR", 16);

/// Time: of sessions, the last use.
/// Place: the number of unread requests of this kind that the recipient had from the sender before. Null once
/// the request is read; it is kept for a while, since the sender may repeat it.
const std::vector<std::string> SocialTables = {R"(
  CREATE TABLE SocialPeople (
    Id TEXT PRIMARY KEY, Name TEXT NOT NULL, Circle TEXT NOT NULL, Password TEXT);
  CREATE INDEX SocialCircles ON SocialPeople (Circle);
  CREATE TABLE SocialNames (Name TEXT PRIMARY KEY, Person TEXT NOT NULL);
  CREATE INDEX NamesOfPeople ON SocialNames (Person);
  CREATE TABLE SocialSessions (
    Token TEXT PRIMARY KEY, Person TEXT NOT NULL, Permissions TEXT NOT NULL, Time BIGINT NOT NULL);
  CREATE INDEX SocialSessionsOf ON SocialSessions (Person, Time);
  CREATE TABLE SocialRequests (
    Id TEXT PRIMARY KEY, Sender TEXT NOT NULL, Recipient TEXT NOT NULL, Message TEXT, Data TEXT,
    Kind TEXT NOT NULL, Time BIGINT NOT NULL, Place INTEGER);
  CREATE INDEX SocialRequestsOf ON SocialRequests (Recipient, Place, Time);
  CREATE INDEX SocialRequestsBetween ON SocialRequests (Sender, Recipient, Kind, Time);
)"};

OnlineRow FindPerson(OnlineDatabase& data, const std::string& person) {
  const auto rows = data.Run("SELECT * FROM SocialPeople WHERE Id = ?", person);
  if (rows.empty()) throw OnlineRefusal("there is no such person");
  return rows[0];
}

DataMap DescribePerson(OnlineDatabase& data, const std::string& person) {
  const OnlineRow found = FindPerson(data, person);
  const std::string name = found.Text("Name");
  return {{"id", person},
          {"name", name},
          {"short_name", SocialRequests::GetShortName(name)},
          {"first_name", SocialRequests::GetShortName(name)},
          {"circle", found.Text("Circle")}};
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

/// People of the circle without an account of the game.
DataMap ListInvitablePeople(OnlineDatabase& data, const std::string& person, const std::string& host) {
  AnyValue::List list;
  for (const OnlineRow& row :
       data.Run("SELECT * FROM SocialPeople WHERE Circle = ? AND Id <> ? AND NOT EXISTS"
                " (SELECT 1 FROM Accounts WHERE SocialId = SocialPeople.Id) ORDER BY Name LIMIT 100",
                FindPerson(data, person).Text("Circle"), person)) {
    const DataMap picture{{"url", host + "/" + row.Text("Id") + "/picture"}};
    list.push_back(
        DataMap{{"id", row.Text("Id")}, {"name", row.Text("Name")}, {"picture", DataMap{{"data", picture}}}});
  }
  return {{"data", list}};
}

/// Returns at most `MaxRequests` requests, oldest first. Further ones are returned once these are deleted.
/// Selects the first request of each sender, then the second ones, so that nobody can crowd out the others.
DataMap ListRequests(OnlineDatabase& data, const std::string& person) {
  AnyValue::List list;
  for (const OnlineRow& row : data.Run(
           "SELECT r.Id, r.Sender, r.Message, r.Data, p.Name FROM"
           " (SELECT * FROM SocialRequests WHERE Recipient = ? AND Place >= 0 ORDER BY Place, Time LIMIT ?)"
           " AS r JOIN SocialPeople p ON p.Id = r.Sender ORDER BY r.Time, r.Id",
           person, SocialRequests::MaxRequests)) {
    DataMap request{{"id", row.Text("Id")},
                    {"from", DataMap{{"name", row.Text("Name")}, {"id", row.Text("Sender")}}},
                    {"message", row.Text("Message")}};
    if (!row.Text("Data").empty()) request.Set("data", row.Text("Data"));
    list.push_back(std::move(request));
  }
  return {{"data", list}};
}

Bytes ReadPicture(const std::string& base64) {
  try {
    return FromBase64(base64);
  } catch (const std::invalid_argument& error) {
    throw OnlineRefusal(error.what());
  }
}

/// Pictures come from other players' games. An id that leads out of the folder has no picture. People keep
/// their first picture.
void SavePicture(const std::string& folder, const std::string& person, const std::string& base64) {
  if (base64.size() > MaxPictureLength) throw OnlineRefusal("the picture is too large");
  const Bytes picture = ReadPicture(base64);
  std::array<uint32_t, 2> size;
  if (picture.size() < PngStart.size() + sizeof(size) ||
      std::memcmp(picture.data(), PngStart.data(), PngStart.size()) != 0) {
    throw OnlineRefusal("the picture is no PNG file");
  }
  std::memcpy(size.data(), &picture[PngStart.size()], sizeof(size));
  if (be32toh(size[0]) > MaxPictureSize || be32toh(size[1]) > MaxPictureSize)
    throw OnlineRefusal("the picture is too large");
  const std::string name = std::string(SocialRequests::PeopleFolder) + "/" + person + "/picture";
  const auto file = PathInside(folder, name);
  if (file && !std::filesystem::exists(*file)) Disk::Local()->Write(*file, picture);
}

/// Converts the capital letters of western European languages.
std::string ToLowerCase(std::string name) {
  for (size_t i = 0; i < name.size(); ++i) {
    const auto letter = static_cast<unsigned char>(name[i]);
    const bool isAfterC3 = i > 0 && name[i - 1] == '\xc3';
    const bool isCapital =
        isAfterC3 ? letter >= 0x80 && letter <= 0x9e && letter != 0x97 : letter >= 'A' && letter <= 'Z';
    if (isCapital) name[i] = static_cast<char>(letter + 0x20);
  }
  return name;
}

/// Returns the circle with this code, or a new one if the code is empty. Codes are too long to be guessed.
std::string FindCircle(OnlineDatabase& data, const std::string& code) {
  constexpr size_t length = 8;
  if (code.empty()) return MakeGuid().substr(0, length) + MakeGuid().substr(0, length);
  if (data.Run("SELECT 1 FROM SocialPeople WHERE Circle = ? LIMIT 1", code).empty()) {
    throw OnlineRefusal(ServiceProtocol::UnknownCircleError);
  }
  return code;
}

void JoinCircle(OnlineDatabase& data, const std::string& person, const std::string& code) {
  if (code.empty() || FindPerson(data, person).Text("Circle") == code) return;
  // The games of all friends then request their friends again. Enough for a school class.
  data.CountTry("changes of circles of " + data.CallerAddress(), 100, std::chrono::hours(1));
  const std::string circle = FindCircle(data, code);
  SocialRequests::NotifyFriends(data, person);
  data.Run("UPDATE SocialPeople SET Circle = ? WHERE Id = ?", circle, person);
  SocialRequests::NotifyFriends(data, person);
}

std::string MakePerson(OnlineDatabase& data, const DataMap& said, const std::string& circle,
                       const OnlineValue& password) {
  const std::string person = MakeGuid(), name = TextIn(said, "name");
  data.Run("INSERT INTO SocialPeople (Id, Name, Circle, Password) VALUES (?, ?, ?, ?)", person, name, circle,
           password);
  data.Run("INSERT INTO SocialNames VALUES (?, ?)", ToLowerCase(name), person);
  return person;
}

/// Finds a person of this device, or creates one.
std::string ChoosePerson(OnlineDatabase& data, const DataMap& said) {
  const std::string known = SocialRequests::Find(data, TextIn(said, "name"));
  return known.empty() ? MakePerson(data, said, "", nullptr) : known;
}

/// The people of this device, by name.
DataMap ListPeople(OnlineDatabase& data, const std::string&, const DataMap&) {
  AnyValue::List people;
  for (const OnlineRow& row : data.Run(
           "SELECT p.Id, p.Name FROM SocialPeople p JOIN SocialNames n ON n.Person = p.Id ORDER BY n.Name")) {
    people.push_back(DataMap{{"id", row.Text("Id")}, {"name", row.Text("Name")}});
  }
  return {{"people", std::move(people)}};
}

/// Returns whether the name has invisible characters or spaces, with which it could look like another one.
bool LooksLikeOthers(const std::string& name) {
  // Control and format characters, and other spaces than the usual one, in UTF-16.
  constexpr std::pair<int, int> invisible[] = {
      {0, 0x1f},        {0x7f, 0xa0},     {0xad, 0xad},     {0x34f, 0x34f},   {0x61c, 0x61c},
      {0x115f, 0x1160}, {0x180b, 0x180e}, {0x2000, 0x200f}, {0x2028, 0x202f}, {0x205f, 0x206f},
      {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164}, {0xdb40, 0xdb43}, {0xfe00, 0xfe0f},
      {0xfeff, 0xfeff}, {0xffa0, 0xffa0}, {0xfff0, 0xfffb}};
  const Bytes text = Utf16FromText(name);
  for (size_t i = 0; i < text.size(); i += 2) {
    const int unit = text[i] | text[i + 1] << 8;
    if (std::ranges::any_of(invisible,
                            [&](auto range) { return range.first <= unit && unit <= range.second; }))
      return true;
  }
  return (" " + name + " ").find("  ") != name.npos;
}

/// Returns the text to store for a password: its salt and its hash.
std::string ProtectPassword(const std::string& password) {
  const std::string salt = MakeGuid();
  return salt + " " + Secrets::HashPassword(password, salt);
}

/// problem: error for a wrong password.
std::string CheckPerson(OnlineDatabase& data, const DataMap& said, const char* problem) {
  const std::string name = ToLowerCase(TextIn(said, "name"));
  // Enough for a school class that logs in at once, with mistakes. Nobody can use up the attempts of others
  // from a single address.
  data.CountTry("passwords of " + data.CallerAddress(), 150, std::chrono::hours(1));
  data.CountTry("passwords of " + data.CallerAddress() + " for " + name, 100, std::chrono::hours(24));
  data.CountTry("passwords for " + name, 1000, std::chrono::hours(24));
  const std::string person = SocialRequests::Find(data, name);
  // For unknown names, hash the password, too, so that the time doesn't reveal which names exist.
  const std::string right = person.empty() ? "" : FindPerson(data, person).Text("Password");
  const std::string salt = right.substr(0, right.find(' '));
  if (!Secrets::IsSame(salt + " " + Secrets::HashPassword(TextIn(said, "password"), salt), right)) {
    throw OnlineRefusal(problem);
  }
  JoinCircle(data, person, TextIn(said, "circle"));
  return person;
}

std::string RegisterPerson(OnlineDatabase& data, const DataMap& said) {
  const std::string name = ToLowerCase(TextIn(said, "name")), password = TextIn(said, "password");
  if (password.size() < ServiceProtocol::MinPasswordLength) throw OnlineRefusal("the password is too short");
  // The game registers the person again if the answer was lost.
  if (!SocialRequests::Find(data, name).empty())
    return CheckPerson(data, said, ServiceProtocol::NameTakenError);
  if (LooksLikeOthers(name)) throw OnlineRefusal("invalid name");
  data.CountTry("new people of " + data.CallerAddress(), 100, std::chrono::hours(1));
  return MakePerson(data, said, FindCircle(data, TextIn(said, "circle")), ProtectPassword(password));
}

DataMap LogInPerson(OnlineDatabase& data, const std::string& folder, bool isServer, const DataMap& said) {
  const std::string name = TextIn(said, "name");
  if (name.empty() || name.size() > MaxNameLength) {
    throw OnlineRefusal("invalid name");
  }
  const bool* isNew = FindIn<bool>(said, "isNew");
  const std::string token = MakeGuid();
  const std::string person = !isServer         ? ChoosePerson(data, said)
                             : isNew && *isNew ? RegisterPerson(data, said)
                                               : CheckPerson(data, said, ServiceProtocol::WrongPasswordError);
  data.Run("INSERT INTO SocialSessions VALUES (?, ?, ?, ?)", token, person,
           TextIn(said, "permissions").substr(0, MaxTextLength), TimeUtils::Source.load()());
  data.Run(
      "DELETE FROM SocialSessions WHERE Person = ? AND Token NOT IN"
      " (SELECT Token FROM SocialSessions WHERE Person = ? ORDER BY Token = ? DESC, Time DESC LIMIT ?)",
      person, person, token, MaxSessions);
  if (said.Contains("picture")) SavePicture(folder, person, TextIn(said, "picture"));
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

/// Returns the kind of a request from its data, as the game writes it.
std::string KindOf(const std::string& text) {
  if (text.empty()) return Invitation;
  const AnyValue read = ParseJson(text);
  const auto* gift = read.As<DataMap>();
  const std::string type = gift ? TextIn(*gift, "type") : "";
  if (type == "Lives") return Gift;
  if (type == "AskForLives") return Wish;
  throw OnlineRefusal("unknown request");
}

/// Deletes the oldest requests of this kind, so that there is room for another one.
void MakeRoom(OnlineDatabase& data, const std::string& sender, const std::string& recipient,
              const std::string& kind) {
  data.Run(
      "DELETE FROM SocialRequests WHERE Sender = ? AND Recipient = ? AND Kind = ? AND Time <="
      " (SELECT Time FROM SocialRequests WHERE Sender = ? AND Recipient = ? AND Kind = ?"
      "  ORDER BY Time DESC LIMIT 1 OFFSET ?)",
      sender, recipient, kind, sender, recipient, kind, MaxRequestsOfFriend - 1);
}

/// A friend may get one life a day, and one for each wish. Returns the kind of gift, or null if the friend
/// has already got one today.
const char* AllowGift(OnlineDatabase& data, const std::string& person, const std::string& recipient) {
  const auto wish = data.Run(
      "SELECT Id FROM SocialRequests WHERE Sender = ? AND Recipient = ? AND Kind = ? ORDER BY Time LIMIT 1",
      recipient, person, Wish);
  if (!wish.empty()) {
    MakeRoom(data, recipient, person, AnsweredWish);
    data.Run("UPDATE SocialRequests SET Kind = ? WHERE Id = ?", AnsweredWish, wish[0].Text("Id"));
    return AnsweringGift;
  }
  // A gift in the future means that the server's clock was ahead.
  const int64_t now = TimeUtils::Source.load()();
  const auto latest = data.Run(
      "SELECT 1 FROM SocialRequests WHERE Sender = ? AND Recipient = ? AND Kind = ? AND Time BETWEEN ? AND ?",
      person, recipient, Gift, now - TimeBetweenGifts, now);
  return latest.empty() ? Gift : nullptr;
}

void StoreRequest(OnlineDatabase& data, const std::string& id, const std::string& person,
                  const std::string& recipient, const std::string& kind, const DataMap& said) {
  const int64_t now = TimeUtils::Source.load()();
  data.Run("DELETE FROM SocialRequests WHERE Recipient = ? AND Place IS NULL AND Time < ?", recipient,
           now - ReadRequestLifetime);
  MakeRoom(data, person, recipient, kind);
  const auto unread = data.Run(
      "SELECT count(Place) AS Count FROM SocialRequests WHERE Sender = ? AND Recipient = ? AND Kind = ?",
      person, recipient, kind);
  // Games ignore invitations, and never delete them.
  const int64_t place = unread[0].Number("Count") + (kind == Invitation ? MaxRequestsOfFriend : 0);
  data.Run("INSERT INTO SocialRequests VALUES (?, ?, ?, ?, ?, ?, ?, ?)", id, person, recipient,
           TextIn(said, "message"), TextIn(said, "data"), kind, now, place);
}

/// Returns false if the friend may get no further life today.
bool SendToPerson(OnlineDatabase& data, const std::string& person, const std::string& recipient,
                  const DataMap& said) {
  // With the sender, since friends know the ids of earlier gifts and could use the next one first. Short,
  // since the recipient's document keeps it.
  const std::string id = Secrets::Hash(TextIn(said, "id") + "_" + recipient + "_" + person).substr(0, 20);
  // The sender has repeated the request, because the answer was lost.
  if (!data.Run("SELECT 1 FROM SocialRequests WHERE Id = ?", id).empty()) return true;
  // The friend has left the circle, or was deleted. An error would keep the sender's game trying.
  if (data.Run("SELECT 1 FROM SocialPeople WHERE Id = ? AND Circle = ?", recipient,
               FindPerson(data, person).Text("Circle"))
          .empty()) {
    return true;
  }
  const std::string kind = KindOf(TextIn(said, "data"));
  const char* const allowed = kind == Gift ? AllowGift(data, person, recipient) : kind.c_str();
  if (allowed) StoreRequest(data, id, person, recipient, allowed, said);
  return allowed;
}

/// Refused only if nobody gets it: the player's other device may already have sent a life to some friends.
DataMap SendToPeople(OnlineDatabase& data, const std::string& person, const DataMap& said) {
  const auto* recipients = FindIn<AnyValue::List>(said, "to");
  if (!recipients || recipients->empty() || recipients->size() > SocialRequests::MaxFriends)
    throw OnlineRefusal("invalid recipients");
  if (TextIn(said, "message").size() > MaxTextLength || TextIn(said, "data").size() > MaxTextLength ||
      TextIn(said, "id").size() > MaxTextLength) {
    throw OnlineRefusal("the request is too long");
  }
  // Others wait while a deletion or a copy of the recipient's data reads so many. A player with a thousand
  // friends sends three thousand a day.
  data.CountTry("gifts and wishes of " + data.CallerAddress(), 30 * SocialRequests::MaxFriends,
                std::chrono::hours(24), std::ssize(*recipients));
  // In PostgreSQL, transactions that run at once don't see each other's gifts. If they come from devices of
  // the same player, they collide here, and one is repeated.
  data.Run("UPDATE SocialPeople SET Name = Name WHERE Id = ?", person);
  bool isSent = false;
  for (const AnyValue& one : *recipients) isSent |= SendToPerson(data, person, TextOf(one), said);
  if (!isSent) throw OnlineRefusal("these friends have already got a life today");
  return {{"request", TextIn(said, "id")}, {"to", *recipients}};
}

DataMap DeleteRequest(OnlineDatabase& data, const std::string& person, const DataMap& said) {
  data.Run(
      "UPDATE SocialRequests SET Place = NULL, Message = NULL, Data = NULL WHERE Id = ? AND Recipient = ?",
      TextIn(said, "id"), person);
  return {{"success", true}};
}

DataMap JoinFriends(OnlineDatabase& data, const std::string& person, const DataMap& said) {
  JoinCircle(data, person, TextIn(said, "circle"));
  return {};
}

/// Wraps a request that needs a session of the social network.
OnlineRequests::Handler InSession(DataMap (*run)(OnlineDatabase&, const std::string& person,
                                                 const DataMap&)) {
  return [run](OnlineDatabase& data, const std::string&, const DataMap& said) {
    const auto session = data.Run("SELECT Person FROM SocialSessions WHERE Token = ?", TextIn(said, "token"));
    if (session.empty()) throw OnlineRefusal(ServiceProtocol::SessionEndedError);
    return run(data, session[0].Text("Person"), said);
  };
}

std::string FindByName(OnlineDatabase& data, const std::string& name) {
  const std::string person = SocialRequests::Find(data, name);
  if (person.empty()) throw OnlineRefusal("nobody is called " + name);
  return person;
}

}  // namespace

void SocialRequests::Add(OnlineRequests& requests, const std::string& folder, bool isServer) {
  requests.AddTables("SocialNetwork", SocialTables);
  requests.OnAnybody(
      "SocialLogIn",
      [folder, isServer](OnlineDatabase& data, const std::string&, const DataMap& said) {
        return LogInPerson(data, folder, isServer, said);
      },
      MaxPictureLength + OnlineRequests::UsualMaxLength);
  // On a server, nobody may read the names of others.
  if (!isServer) requests.OnAnybody("SocialPeople", ListPeople);
  requests.OnAnybody("SocialLogOut", [](OnlineDatabase& data, const std::string&, const DataMap& said) {
    data.Run("DELETE FROM SocialSessions WHERE Token = ?", TextIn(said, "token"));
    return DataMap();
  });
  requests.OnAnybody("SocialRefresh", [](OnlineDatabase& data, const std::string&, const DataMap& said) {
    return DataMap{{"isKnown", !SocialRequests::UseSession(data, TextIn(said, "token")).empty()}};
  });
  // Short, since an answer repeats the server's address for each person.
  requests.OnAnybody("SocialGet", InSession(GetFromNetwork), 2'000);
  requests.OnAnybody("SocialRequest", InSession(SendToPeople));
  requests.OnAnybody("SocialDelete", InSession(DeleteRequest));
  requests.OnAnybody("SocialJoin", InSession(JoinFriends));
}

std::string SocialRequests::UseSession(OnlineDatabase& data, const std::string& token) {
  const auto session = data.Run("SELECT Person FROM SocialSessions WHERE Token = ?", token);
  if (session.empty()) return "";
  data.Run("UPDATE SocialSessions SET Time = ? WHERE Token = ?", TimeUtils::Source.load()(), token);
  return session[0].Text("Person");
}

std::string SocialRequests::Find(OnlineDatabase& data, const std::string& name) {
  const auto known = data.Run("SELECT Person FROM SocialNames WHERE Name = ?", ToLowerCase(name));
  return known.empty() ? "" : known[0].Text("Person");
}

void SocialRequests::NotifyFriends(OnlineDatabase& data, const std::string& person) {
  const auto account = data.Run("SELECT Id FROM Accounts WHERE SocialId = ?", person);
  if (account.empty()) return;
  for (const OnlineRow& row :
       data.Run("SELECT a.Id FROM Accounts a JOIN SocialPeople p ON p.Id = a.SocialId"
                " WHERE p.Circle = (SELECT Circle FROM SocialPeople WHERE Id = ?) AND p.Id <> ?"
                " ORDER BY a.Id LIMIT ?",
                person, person, MaxFriends)) {
    data.Notify(row.Text("Id"), ServiceProtocol::FriendUpdatedMessage, account[0].Text("Id"));
  }
}

std::string SocialRequests::ResetPassword(OnlineDatabase& data, const std::string& name) {
  const std::string person = FindByName(data, name), password = MakeGuid().substr(0, 8);
  data.Run("UPDATE SocialPeople SET Password = ? WHERE Id = ?", ProtectPassword(password), person);
  LogOutDevices(data, name);
  return password;
}

void SocialRequests::LogOutDevices(OnlineDatabase& data, const std::string& name) {
  const std::string person = FindByName(data, name);
  data.Run("DELETE FROM SocialSessions WHERE Person = ?", person);
  const auto account = data.Run("SELECT Id FROM Accounts WHERE SocialId = ?", person);
  if (!account.empty()) AccountRequests::ChangePassword(data, account[0].Text("Id"));
}

void SocialRequests::RemoveFriend(OnlineDatabase& data, const std::string& name) {
  const std::string person = FindByName(data, name), circle = FindPerson(data, person).Text("Circle");
  // The others get a new code, too, since the removed person knows the old one.
  data.Run("UPDATE SocialPeople SET Circle = ? WHERE Circle = ?", FindCircle(data, ""), circle);
  data.Run("UPDATE SocialPeople SET Circle = ? WHERE Id = ?", FindCircle(data, ""), person);
}
