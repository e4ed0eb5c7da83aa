#pragma once

/// Returns the scale that the program has to apply to its window itself. Only above 1 on X11, where the
/// desktop doesn't scale windows. Requires SDL's video system.
float DesktopScale();
