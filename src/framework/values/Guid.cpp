#include "framework/values/Guid.h"

#include <random>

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
