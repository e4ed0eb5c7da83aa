#pragma once

#include <span>
#include <string>

/// Returns the reason why `Image::Decode` can't read a file. Empty for complete PNG files of a valid size.
std::string FindPngFault(std::span<const char> bytes);
