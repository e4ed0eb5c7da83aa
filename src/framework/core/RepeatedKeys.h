#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Returns the place of each JSON key that its object already contains, such as "/Extensions/0/Type".
/// `ParseJson` only keeps the last value of such a key. Empty for invalid text.
std::vector<std::string> FindRepeatedKeys(std::string_view text);
