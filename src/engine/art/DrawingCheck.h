#pragma once

#include <string>
#include <string_view>

/// Why a drawing must not be drawn, as "line 3: ..."; empty when it may. The library behind us would draw for
/// ever on what uses itself or is huge, so a drawing has just the elements that this game's art needs, with
/// sensible numbers.
std::string FindForbidden(std::string_view drawing);
