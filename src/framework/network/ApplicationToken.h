#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/core/Fields.h"
#include "framework/values/DateTime.h"

class CryptoUtils {
 public:
  /// Joins the parts with commas and returns their HMAC-SHA256 in Base64. Key and text are hashed as UTF-16.
  static std::string GenerateSignature(const std::string& hashKey, const std::vector<std::string>& content);
};

/// Identifies an application and its permissions. Signed with the server's secret.
struct ApplicationToken : Describable {
  int32_t TokenFormatVersion = 0;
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
  /// Throws for an unknown format.
  std::string GenerateSignature(const std::string& serverSecret) const;
  bool SignatureIsValid(const std::string& serverSecret) const;

  std::string ToString() const;
  /// Throws if the text can't be read. Doesn't check the signature.
  static ApplicationToken FromString(const std::string& serializedToken);
};
