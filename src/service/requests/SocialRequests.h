#pragma once

#include "service/OnlineRequests.h"

/// The social network: its people, their sessions, and the requests that they send to each other. Friends are
/// people of the same circle. New people start a circle or join one by its code.
class SocialRequests {
 public:
  /// folder: the pictures are stored below it, as "people/<id>/picture".
  /// isServer: people have passwords. Otherwise everybody uses the same device: a name is enough, and there
  /// is only one circle.
  static void Add(OnlineRequests& requests, const std::string& folder, bool isServer);

  /// Returns the person of a session, or an empty text if it has ended. Remembers that the session is still
  /// used.
  static std::string UseSession(OnlineDatabase& data, const std::string& token);
  /// Returns the id of the person with this name, or an empty text.
  static std::string Find(OnlineDatabase& data, const std::string& name);
  /// Makes the running games of the person's friends load this person again.
  static void NotifyFriends(OnlineDatabase& data, const std::string& person);
  /// Returns the person's first name.
  static std::string GetShortName(const std::string& name) { return name.substr(0, name.find(' ')); }
  /// Gives the person a new password and returns it. Devices that used the old one must log in again. Call
  /// this in a transaction. Throws OnlineRefusal if nobody has this name.
  static std::string ResetPassword(OnlineDatabase& data, const std::string& name);
  /// Ends the log-ins of all devices that play in the person's account. They must use the person's password
  /// again. Otherwise like `ResetPassword`.
  static void LogOutDevices(OnlineDatabase& data, const std::string& name);
  /// Gives the person a circle of their own, and the others a new code. Otherwise like `ResetPassword`.
  static void RemoveFriend(OnlineDatabase& data, const std::string& name);

  static constexpr const char* PeopleFolder = "people";
  /// The most friends that a game gets, and to whom it can send a request at once.
  static constexpr int MaxFriends = 1'000;
  /// Maximum number of requests returned for "me/apprequests".
  static constexpr int MaxRequests = 200;
};
