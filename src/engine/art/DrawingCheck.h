#pragma once

#include <string>
#include <string_view>

/// Returns the reason why a drawing is rejected, such as "line 3: ...", or an empty text. Recursive or huge
/// drawings could block the SVG library, so only the elements that the game's art uses are allowed, and their
/// number and size are limited.
std::string FindUnsupported(std::string_view drawing);
