#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/core/Fields.h"
#include "framework/values/DateTime.h"

class CryptoUtils {
 public:
  /// Base64 of the HMAC-SHA256 of the parts, joined with commas.
  static std::string GenerateSignature(const std::string& hashKey, const std::vector<std::string>& content);
};

/// Says which application is asking and what it may do, signed with a secret that only the server and the
/// token's maker know. Travels as one text.
struct ApplicationToken : Describable {
  int32_t TokenFormatVersion = 0;
  /// Ids have 36 signs.
  std::string ApplicationId;
  std::optional<std::string> GameId;
  std::string SemanticVersion;
  DateTime ExpiresAt;
  std::vector<std::string> Roles;
  std::string Signature;

  ApplicationToken() = default;
  ApplicationToken(std::string applicationId, std::optional<std::string> gameId, std::string semanticVersion,
                   DateTime expiresAt, const std::string& serverSecret, std::vector<std::string> roles);

  void Describe(Fields& fields) override;
  /// Throws for a format that isn't known.
  std::string GenerateSignature(const std::string& serverSecret) const;
  bool SignatureIsValid(const std::string& serverSecret) const;

  std::string ToString() const;
  /// Throws when the text is no token.
  static ApplicationToken FromString(const std::string& serializedToken);
};
