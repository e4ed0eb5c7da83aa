#pragma once

#include <string>

/// A friend as the social network knows them.
struct FacebookFriend {
  std::string name;
  std::string facebookId;
  std::string gameSparksId;
  std::string profilePictureUrl;
};
