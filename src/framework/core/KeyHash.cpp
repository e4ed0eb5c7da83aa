/*
 * Hashes texts in blocks of eight bytes, each mixed in by a multiplication with a random factor
 * that is drawn once per process.
 */
#include "framework/core/KeyHash.h"

#include <cstdint>
#include <cstring>
#include <random>

namespace {

struct Secret {
  uint64_t Start, Factor;
};

Secret MakeSecret() {
  std::random_device chance;
  const auto make = [&] { return uint64_t{chance()} << 32 | chance(); };
  // Setting the lowest bit keeps the factor from being zero, which would make all hashes equal.
  return {make(), make() | 1};
}

/// Returns both halves of the product, combined.
uint64_t Multiply(uint64_t one, uint64_t other) {
  __extension__ using Product = unsigned __int128;
  const Product product = Product{one} * other;
  return static_cast<uint64_t>(product) ^ static_cast<uint64_t>(product >> 64);
}

}  // namespace

size_t KeyHash<std::string_view>::operator()(std::string_view key) const {
  // Not a global constant, because maps are also filled before those are initialised.
  static const Secret secret = MakeSecret();
  uint64_t hash = secret.Start ^ key.size(), block = 0;
  while (key.size() >= sizeof block) {
    std::memcpy(&block, key.data(), sizeof block);
    hash = Multiply(hash ^ block, secret.Factor);
    key.remove_prefix(sizeof block);
  }
  block = 0;
  // Packs the last 0 to 7 bytes: "ab" gives 0x6162. Leading zero bytes vanish here, but the size
  // in the start value still counts them.
  for (const char letter : key) block = block << 8 | static_cast<unsigned char>(letter);
  hash = Multiply(hash ^ block, secret.Factor);
  return hash;
}
