#pragma once

#include <string>
#include <string_view>

/// Returns the reason why a drawing is rejected, such as "line 3: ...", or an empty text. Recursive or huge
/// drawings would block the SVG library forever, so only elements that the game's art uses are allowed, with
/// limited numbers.
std::string FindUnsupported(std::string_view drawing);
