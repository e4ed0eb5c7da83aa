#pragma once

#include "service/OnlineRequests.h"

/// Conversations between players and the support team. Each is a subfolder of "support" in the service's
/// folder, named by the player's account, with one text file per letter, in the order of their names. The
/// team answers by adding files whose names end with "-team.txt". "about.json" contains what the game reports
/// about the player.
class SupportRequests {
 public:
  static void Add(OnlineRequests& requests, const std::string& folder);
  /// The folder of the account's conversation.
  static std::string FolderOf(const std::string& folder, const std::string& account) {
    return folder + "/support/" + account;
  }
  /// Returns the texts of all files of the account's conversation.
  static std::vector<std::string> ReadTexts(const std::string& folder, const std::string& account);
};
