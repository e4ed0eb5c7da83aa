#pragma once

#include "service/OnlineRequests.h"

/// Consent, copies and deletion of the personal data of the account that asks. Pages for the player are
/// files: "privacy/check/<claim code>" in the service's folder.
class PrivacyRequests {
 public:
  static void Add(OnlineRequests& requests, const std::string& folder);
};
