#pragma once

#include <string>

class SocialNetwork;

/// Lets developers put back the social network's session, which the game loses with the player's account.
/// Kept in a file that only they can read.
class DevToken {
 public:
  explicit DevToken(SocialNetwork& network);

  bool Exists() const;
  /// The session of now.
  void Save() const;
  /// Nothing happens without a file.
  void Load() const;
  void Delete() const;

 private:
  SocialNetwork& _network;
  std::string _file;
};
