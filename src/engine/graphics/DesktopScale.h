#pragma once

/// Returns the scale that the game must apply to its window itself. Always 1 except on X11, where the desktop
/// doesn't scale windows. Requires SDL's video system.
float DesktopScale();
