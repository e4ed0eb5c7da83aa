#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Percent-encodes all characters except letters, digits, "-._~" and those in `kept`.
std::string EscapeForAddress(std::string_view text, std::string_view kept = "");
/// Returns the `file:` URL of a local path.
std::string FileAddress(std::string_view path);
/// Returns the path of a `file:` URL, or nothing for other URLs.
std::optional<std::string> PathOfFileAddress(std::string_view address);
