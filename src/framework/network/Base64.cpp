/*
 * Converts bytes to Base64 and back with OpenSSL's block functions, and corrects the sizes these
 * work with.
 */
#include "framework/network/Base64.h"

#include <openssl/evp.h>

#include <algorithm>
#include <stdexcept>

std::string ToBase64(const Bytes& bytes) {
  // Each started group of three bytes takes four characters, and EVP_EncodeBlock adds a zero at
  // the end: 4 bytes need 8 + 1. The resize removes the zero.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  text.resize(static_cast<size_t>(EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), bytes.data(),
                                                  static_cast<int>(bytes.size()))));
  return text;
}

Bytes FromBase64(const std::string& text) {
  const size_t end = text.find_last_not_of('=') + 1;
  // "TQ==" has two padding characters: three bytes are decoded and the last two dropped, which
  // leaves "M".
  const size_t padding = text.size() - end;
  Bytes bytes(text.size() / 4 * 3);
  const int count = text.size() % 4 != 0 || padding > 2
                        ? -1
                        : EVP_DecodeBlock(bytes.data(), reinterpret_cast<const uint8_t*>(text.data()),
                                          static_cast<int>(text.size()));
  if (count != static_cast<int>(bytes.size())) throw std::invalid_argument("this is no Base64 text");
  // The library includes the padding in the size.
  bytes.resize(bytes.size() - padding);
  return bytes;
}
