#pragma once

#include <cstdint>
#include <string>

/// The log-in of a game. `Account` is empty without one.
struct ServiceSession {
  std::string Account = {};
  /// Number of the account's last password change at that time. A further change ends the session.
  int64_t PasswordChange = 0;
  /// `ServiceProtocol::DataVersion` of the game.
  int64_t DataVersion = 0;
};

/// Hashes, signatures and session tokens. All results are texts of letters, digits and ".-".
namespace Secrets {

/// SHA-256. Not for passwords.
std::string Hash(const std::string& text);
/// HMAC-SHA-256.
std::string Sign(const std::string& key, const std::string& text);
/// Slow on purpose (scrypt), and different for each salt.
std::string HashPassword(const std::string& password, const std::string& salt);
/// Takes the same time for all wrong texts of the right length, so that the time reveals nothing.
bool IsSame(const std::string& given, const std::string& right);

/// Returns a text that proves for a day that the game has logged in. Any server with the same key can verify
/// it without a query.
std::string SignSession(const std::string& key, const ServiceSession& session, int64_t now);
/// Returns the session of such a text, or an empty one if the text is invalid or too old.
ServiceSession ReadSession(const std::string& key, const std::string& text, int64_t now);

}  // namespace Secrets
