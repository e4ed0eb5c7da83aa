#include "engine/graphics/DesktopScale.h"

#include <SDL.h>

#include <algorithm>
#include <cstring>
#include <string_view>

namespace {

/// The functions needed from the X11 library. SDL loads it at run time, too.
class X11 {
 public:
  using Id = unsigned long;

  X11() {
    void* library = SDL_LoadObject("libX11.so.6");
    const auto load = [library](auto& function, const char* name) {
      if (library)
        function = reinterpret_cast<std::decay_t<decltype(function)>>(SDL_LoadFunction(library, name));
      return library && function;
    };
    const bool isLoaded = load(_open, "XOpenDisplay") && load(_close, "XCloseDisplay") &&
                          load(_getDefault, "XGetDefault") && load(_findAtom, "XInternAtom") &&
                          load(_getOwner, "XGetSelectionOwner") && load(_getProperty, "XGetWindowProperty") &&
                          load(_free, "XFree");
    if (isLoaded) _display = _open(nullptr);
  }
  ~X11() {
    if (_display) _close(_display);
  }
  X11(const X11&) = delete;
  X11& operator=(const X11&) = delete;

  /// Returns the scale according to the font resolution in the X resources, which is 96 at 100 %.
  double FontScale() const {
    const char* resolution = _display ? _getDefault(_display, "Xft", "dpi") : nullptr;
    return resolution ? SDL_atof(resolution) / 96 : 1;
  }

  /// Returns the window scale from the XSETTINGS of the desktop. Some desktops set only this value.
  int WindowScale() const {
    if (!_display) return 1;
    const Id settings = _findAtom(_display, "_XSETTINGS_SETTINGS", 0);
    const Id owner = _getOwner(_display, _findAtom(_display, "_XSETTINGS_S0", 0));
    Id type = 0, size = 0, left = 0;
    int format = 0;
    unsigned char* bytes = nullptr;
    constexpr long maxWords = 100'000;
    if (!owner ||
        _getProperty(_display, owner, settings, 0, maxWords, 0, settings, &type, &format, &size, &left,
                     &bytes) != 0 ||
        !bytes) {
      return 1;
    }
    // The name is padded to four bytes; the setting's serial number and its value follow.
    constexpr std::string_view name = "Gdk/WindowScalingFactor";
    const std::string_view all(reinterpret_cast<const char*>(bytes), size);
    const size_t at = all.find(name);
    int32_t scale = 1;
    if (at != all.npos && at + name.size() + 9 <= size) {
      std::memcpy(&scale, bytes + at + name.size() + 5, sizeof scale);
    }
    _free(bytes);
    return scale;
  }

 private:
  void* (*_open)(const char* name) = nullptr;
  int (*_close)(void* display) = nullptr;
  char* (*_getDefault)(void* display, const char* program, const char* option) = nullptr;
  Id (*_findAtom)(void* display, const char* name, int onlyIfExists) = nullptr;
  Id (*_getOwner)(void* display, Id selection) = nullptr;
  int (*_getProperty)(void* display, Id window, Id property, long offset, long length, int shallDelete,
                      Id wantedType, Id* type, int* format, Id* size, Id* left,
                      unsigned char** bytes) = nullptr;
  int (*_free)(void* bytes) = nullptr;
  void* _display = nullptr;
};

}  // namespace

float DesktopScale() {
  if (std::string_view(SDL_GetCurrentVideoDriver()) != "x11") return 1;
  const X11 x11;
  const double scale = std::max(x11.FontScale(), static_cast<double>(x11.WindowScale()));
  return static_cast<float>(std::clamp(scale, 1.0, 4.0));
}
