#pragma once

#include "service/OnlineRequests.h"

/// Accounts, their player documents, and reports about them. Documents are sent as JSON text. Each change
/// names the document's next revision. If another device has already changed the document, the request is
/// refused with `OutdatedError`, unless it is a forced update.
class AccountRequests {
 public:
  static void Add(OnlineRequests& requests);

  /// Key from which passwords are derived, so that any server can check them without a query.
  static std::string Secret(OnlineDatabase& data);
  static std::string Password(const std::string& secret, const std::string& account);
  /// Prevents other devices from uploading deleted players again. Call this in the transaction that deletes
  /// them, before their accounts are gone. Stores only hashes of ids.
  static void Forget(OnlineDatabase& data, const std::vector<std::string>& accounts,
                     const std::string& claimCode);
};
