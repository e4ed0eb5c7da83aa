#pragma once

#include <optional>
#include <string>
#include <string_view>

/// The text as it may stand in an address: "%20" and the like for all but letters, digits, "-._~" and what is
/// to be kept.
std::string EscapeForAddress(std::string_view text, std::string_view kept = "");
/// Of a file or folder on this machine.
std::string FileAddress(std::string_view path);
/// The path that such an address stands for; nothing for an address of another kind.
std::optional<std::string> PathOfFileAddress(std::string_view address);
