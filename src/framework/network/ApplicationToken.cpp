/*
 * Creates, reads and verifies signed tokens. The constructor signs the fields it receives, and
 * ToString packs the token as JSON, in UTF-16, in Base64. FromString undoes this packing, after
 * which the reader must call SignatureIsValid before relying on the fields. That method computes
 * the signature again from the token's fields, so the parts and their order must be the same on
 * both sides.
 */
#include "framework/network/ApplicationToken.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <stdexcept>

#include "framework/core/Json.h"
#include "framework/network/Base64.h"
#include "framework/storage/Utf16.h"

namespace {

std::string Join(const std::vector<std::string>& parts) {
  std::string text;
  // Compares addresses instead of texts to recognise the first part, so a later part with the same
  // text still gets its comma.
  for (const std::string& part : parts) text += (&part == parts.data() ? "" : ",") + part;
  return text;
}

/// Normalised, because both sides must sign the same text.
std::string InSmallLetters(std::string id) {
  for (char& c : id) {
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
  }
  return id;
}

}  // namespace

std::string CryptoUtils::GenerateSignature(const std::string& hashKey,
                                           const std::vector<std::string>& content) {
  const Bytes key = Utf16FromText(hashKey), text = Utf16FromText(Join(content));
  // Has room for the longest digest. HMAC reports the size used, 32 bytes for SHA-256, and the
  // rest must be cut off before encoding.
  Bytes signature(EVP_MAX_MD_SIZE);
  unsigned size = 0;
  if (!HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), text.data(), text.size(),
            signature.data(), &size)) {
    throw std::runtime_error("the signature can't be made");
  }
  signature.resize(size);
  return ToBase64(signature);
}

ApplicationToken::ApplicationToken(std::string applicationId, std::optional<std::string> gameId,
                                   std::string semanticVersion, DateTime expiresAt,
                                   const std::string& serverSecret, std::vector<std::string> roles)
    : TokenFormatVersion(2),
      ApplicationId(std::move(applicationId)),
      GameId(std::move(gameId)),
      SemanticVersion(std::move(semanticVersion)),
      ExpiresAt(expiresAt),
      Roles(std::move(roles)) {
  // Needs the other members, so it runs after their initialisation. A later change to a signed
  // field such as Roles requires a new signature.
  Signature = GenerateSignature(serverSecret);
}

void ApplicationToken::Describe(Fields& fields) {
  fields("TokenFormatVersion", TokenFormatVersion);
  fields("ApplicationId", ApplicationId);
  fields("GameId", GameId);
  fields("SemanticVersion", SemanticVersion);
  // The expiry travels as ISO 8601 text. When writing, the local string already holds the value;
  // when reading, the visit replaces it and the line after next converts it back.
  std::string expiry = ExpiresAt.ToIso8601();
  fields("ExpiresAt", expiry);
  if (fields.IsReading()) ExpiresAt = DateTime::FromIso8601(expiry);
  fields("Roles", Roles);
  fields("Signature", Signature);
}

std::string ApplicationToken::GenerateSignature(const std::string& serverSecret) const {
  // A token from FromString can carry any number here, so SignatureIsValid also throws for an
  // unknown version instead of returning false.
  if (TokenFormatVersion != 1 && TokenFormatVersion != 2) {
    throw std::logic_error("Cannot generate signature for ApplicationTokenfor format version " +
                           std::to_string(TokenFormatVersion) +
                           "because it is not a recognised or valid format.");
  }
  // The order is part of the format. Version 2 with the ids "App" and "Game", version "1.0" and
  // the roles a and b signs "2,app,1.0,TICKS,game,a,b", where TICKS is the expiry as a number.
  std::vector<std::string> content = {std::to_string(TokenFormatVersion), InSmallLetters(ApplicationId),
                                      SemanticVersion, std::to_string(ExpiresAt.Ticks)};
  // A missing GameId still takes its place as an empty part, which leaves two commas in a row.
  if (TokenFormatVersion == 2) content.push_back(InSmallLetters(GameId.value_or("")));
  content.push_back(Join(Roles));
  return CryptoUtils::GenerateSignature(serverSecret, content);
}

bool ApplicationToken::SignatureIsValid(const std::string& serverSecret) const {
  return GenerateSignature(serverSecret) == Signature;
}

std::string ApplicationToken::ToString() const {
  return ToBase64(Utf16FromText(WriteJson(*this)));
}

ApplicationToken ApplicationToken::FromString(const std::string& serializedToken) {
  const AnyValue value = ParseJson(TextFromUtf16(FromBase64(serializedToken)));
  ApplicationToken token;
  JsonReader(value).Visit(token);
  return token;
}
