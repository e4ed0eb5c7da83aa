#pragma once

#include <string>
#include <string_view>

#include "framework/storage/IDataStore.h"

/// Converts UTF-8 to little-endian UTF-16 without a byte order mark. Both functions throw for invalid text.
Bytes Utf16FromText(std::string_view text);
std::string TextFromUtf16(const Bytes& bytes);
