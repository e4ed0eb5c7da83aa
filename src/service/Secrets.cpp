/*
 * Makes hashes and signatures as hexadecimal text, and session tokens from them. A token consists
 * of four parts with dots between them and a signature, which is verified before the parts are
 * used.
 */
#include "service/Secrets.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <spdlog/fmt/fmt.h>

#include "framework/core/Text.h"
#include "framework/values/TimeUtils.h"

namespace {

constexpr int64_t SessionLifetime = TimeUtils::MILLISECONDS_IN_A_DAY;

std::string ToHex(const unsigned char* bytes, size_t length) {
  std::string text;
  for (size_t i = 0; i < length; ++i) {
    text += "0123456789abcdef"[bytes[i] >> 4];
    text += "0123456789abcdef"[bytes[i] & 15];
  }
  return text;
}

}  // namespace

std::string Secrets::Hash(const std::string& text) {
  unsigned char hash[EVP_MAX_MD_SIZE];
  unsigned int length = 0;
  EVP_Digest(text.data(), text.size(), hash, &length, EVP_sha256(), nullptr);
  return ToHex(hash, length);
}

std::string Secrets::Sign(const std::string& key, const std::string& text) {
  unsigned char code[EVP_MAX_MD_SIZE];
  unsigned int length = 0;
  HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()),
       reinterpret_cast<const unsigned char*>(text.data()), text.size(), code, &length);
  return ToHex(code, length);
}

std::string Secrets::HashPassword(const std::string& password, const std::string& salt) {
  // scrypt needs 128 * 8 * 16384 bytes, or 16 MiB, which is below the maximum of 64 MiB. Another
  // cost, block size or parallelism gives other hashes, so that earlier ones don't match any more.
  constexpr uint64_t cost = 1 << 14, blockSize = 8, parallel = 1, maxMemory = 64 << 20;
  unsigned char hash[32];
  if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                     salt.size(), cost, blockSize, parallel, maxMemory, hash, sizeof(hash)) != 1) {
    throw std::runtime_error("the password can't be hashed");
  }
  return ToHex(hash, sizeof(hash));
}

bool Secrets::IsSame(const std::string& given, const std::string& right) {
  if (given.size() != right.size()) return false;
  int difference = 0;
  // Collects the differences of all characters instead of stopping at the first.
  for (size_t i = 0; i < right.size(); ++i) difference |= given[i] ^ right[i];
  return difference == 0;
}

std::string Secrets::SignSession(const std::string& key, const ServiceSession& session, int64_t now) {
  // The account must not contain a dot, since `ReadSession` splits the text there. `now` is in
  // milliseconds.
  const std::string signedPart = fmt::format("{}.{}.{}.{}", session.Account, session.PasswordChange,
                                             session.DataVersion, now + SessionLifetime);
  // Thanks to the prefix, a signature that the same key made for another kind of text doesn't pass
  // as a session.
  return signedPart + "." + Sign(key, "session " + signedPart);
}

ServiceSession Secrets::ReadSession(const std::string& key, const std::string& text, int64_t now) {
  // The signature contains no dots, so the last one separates it.
  const size_t end = text.rfind('.');
  const std::string signedPart = text.substr(0, end);
  if (end == text.npos || !IsSame(text.substr(end + 1), Sign(key, "session " + signedPart))) return {};
  const std::vector<std::string> parts = Split(signedPart, '.');
  // The valid signature shows that `SignSession` made the text, so it has all four parts.
  if (std::atoll(parts.at(3).c_str()) < now) return {};
  return {parts[0], std::atoll(parts[1].c_str()), std::atoll(parts[2].c_str())};
}
