#pragma once

/// Scale at which the program has to draw its window itself. Only X11 needs it: there the desktop just
/// publishes its scale, while other systems scale all windows. Requires SDL's video system.
float DesktopScale();
