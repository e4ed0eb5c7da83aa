#pragma once

#include <string>

/// Returns a new globally unique id, for example "123e4567-e89b-42d3-a456-426614174000".
std::string MakeGuid();
/// Returns a hash of the text with 8 hexadecimal digits, for ids that must be equal on several devices.
std::string HashToId(const std::string& text);
