#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// Reads a date as messages carry it, "12-31-2030 18:00 Z" or with an offset such as "+02:00"; without either
/// it is universal time. In milliseconds since 1970; nothing for any other text.
std::optional<int64_t> ReadMessageDate(const std::string& text);
