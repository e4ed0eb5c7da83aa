#pragma once

#include <string>

class SocialNetwork;

/// Stores the social network's session in a file, to restore it later. The file is only readable by its
/// owner.
class DevToken {
 public:
  explicit DevToken(SocialNetwork& network);

  bool Exists() const;
  /// Stores the current session.
  void Save() const;
  /// Does nothing without a file.
  void Load() const;
  void Delete() const;

 private:
  SocialNetwork& _network;
  std::string _file;
};
