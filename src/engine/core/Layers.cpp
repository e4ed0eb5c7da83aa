/*
 * Numbers layer names in the order of their first use, starting with "Default" as 0; names are
 * only appended, so a number stays valid.
 */
#include "engine/core/Layers.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

namespace {
std::vector<std::string>& Names() {
  static std::vector<std::string> names{"Default"};
  return names;
}
}  // namespace

int Layers::Number(std::string_view name) {
  auto& names = Names();
  const auto found = std::find(names.begin(), names.end(), name);
  if (found != names.end()) return static_cast<int>(found - names.begin());
  // Each layer needs its own bit in the 32-bit mask.
  if (names.size() == 32) throw std::length_error("there are more than 32 collision layers");
  names.emplace_back(name);
  return static_cast<int>(names.size()) - 1;
}

std::string Layers::Name(int number) {
  return Names().at(number);
}

uint32_t Layers::Mask(std::initializer_list<std::string_view> names) {
  uint32_t mask = 0;
  // Unknown names are registered here too.
  for (std::string_view name : names) mask |= 1u << Number(name);
  return mask;
}
