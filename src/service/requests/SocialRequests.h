#pragma once

#include "service/OnlineRequests.h"

/// The social network: its people, their sessions, and the requests that they send to each other.
class SocialRequests {
 public:
  /// folder: the pictures are stored below it, as "people/<id>/picture".
  static void Add(OnlineRequests& requests, const std::string& folder);

  static constexpr const char* PeopleFolder = "people";
  /// Maximum number of requests returned for "me/apprequests".
  static constexpr int MaxRequests = 200;
};
