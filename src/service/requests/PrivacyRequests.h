#pragma once

#include "service/OnlineRequests.h"

/// Consent, copies and deletion of the personal data of the account that asks. Pages for the player are
/// files: "privacy/check/<claim code>" in the service's folder.
class PrivacyRequests {
 public:
  static void Add(OnlineRequests& requests, const std::string& folder);
  /// Deletes the account and the person to whom it belongs. Call this in a transaction. The player may
  /// return, unless `AccountRequests::Forget` was called before.
  static void DeleteAccount(OnlineDatabase& data, const std::string& folder, const std::string& account);
  /// Deletes the person, but not their account.
  static void DeletePerson(OnlineDatabase& data, const std::string& folder, const std::string& person);
};
