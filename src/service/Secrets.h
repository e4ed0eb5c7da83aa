#pragma once

#include <cstdint>
#include <string>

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

/// Proves for a day that the game has logged in to the account. Any server with the same key accepts it
/// without a query.
std::string MakeSession(const std::string& key, const std::string& account, int64_t now);
/// Returns the session's account, or an empty text if the session is invalid or has ended.
std::string ReadSession(const std::string& key, const std::string& session, int64_t now);

}  // namespace Secrets
