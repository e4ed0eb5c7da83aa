#pragma once

#include <string>
#include <string_view>

#include "framework/storage/IDataStore.h"

/// UTF-8 text as UTF-16, little-endian, without a mark in front. Both directions throw on broken text.
Bytes Utf16FromText(std::string_view text);
std::string TextFromUtf16(const Bytes& bytes);
