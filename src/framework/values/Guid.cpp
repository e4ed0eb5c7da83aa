#include "framework/values/Guid.h"

#include <random>

#include <spdlog/fmt/fmt.h>

std::string MakeGuid() {
  // Not the game's seeded generator, which could produce the same sequence on several devices.
  std::random_device random;
  std::string id = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
  for (char& sign : id) {
    if (sign == 'x') sign = "0123456789abcdef"[random() % 16];
    if (sign == 'y') sign = "89ab"[random() % 4];
  }
  return id;
}

std::string HashToId(const std::string& text) {
  uint32_t hash = 2166136261u;
  for (const char sign : text) hash = (hash ^ static_cast<unsigned char>(sign)) * 16777619u;
  return fmt::format("{:08x}", hash);
}
