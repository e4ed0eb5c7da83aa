#pragma once

#include <string>
#include <string_view>

/// The text as it may stand in an address: "%20" and the like for all but letters, digits, "-._~" and what is
/// to be kept.
std::string EscapeForAddress(std::string_view text, std::string_view kept = "");
