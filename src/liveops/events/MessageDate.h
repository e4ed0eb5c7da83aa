#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// Parses dates such as "12-31-2030 18:00 Z" or with an offset such as "+02:00". The default is UTC. Returns
/// Unix milliseconds, or nothing for invalid text.
std::optional<int64_t> ReadMessageDate(const std::string& text);
