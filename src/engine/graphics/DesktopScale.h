#pragma once

/// How much larger than at 100 % a program has to draw by itself. 1 except under X11: there the desktop only
/// publishes its scale, while others enlarge every window. Needs SDL's video.
float DesktopScale();
