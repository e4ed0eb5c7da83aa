#pragma once

#include <string>

/// A friend from the social network.
struct FacebookFriend {
  std::string name;
  std::string facebookId;
  std::string gameSparksId;
  std::string profilePictureUrl;
};
