#include <cstdlib>
#include <initializer_list>

namespace {

/// Tests neither show notifications on the developer's desktop nor start a message bus for it.
const bool hasNoDesktop = [] {
  for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "DBUS_SESSION_BUS_ADDRESS", "XDG_RUNTIME_DIR"})
    unsetenv(name);
  return true;
}();

}  // namespace
