#pragma once

#include <functional>
#include <string>
#include <utility>

#include "presentation/popups/Popup.h"

class SimpleInfoPopup;

/// Common base of the classes that open popups. Each area of the game has a small class, such as
/// `LevelPopups` and `StorePopups`, so that a new popup only affects its area. All of them use the layer of
/// `KQPopupAccessor`, and open nothing without it.
class PopupOpenings {
 public:
  using Action = std::function<void()>;

  /// Creates a popup to be shown later, and optionally fills it:
  /// `Make<Popup>("VideoPlayingPopup")`,
  /// `Make<SimpleInfoPopup>("VideoSuccessPopup", &SimpleInfoPopup::ShowRewards, rewards)`.
  /// Logs an error and returns null if there is no such popup.
  template <class T>
  static T* Make(const std::string& key) {
    Popup* made = MakeOrReport(key);
    T* popup = dynamic_cast<T*>(made);
    if (made && !popup) ReportClass(key, T::ClassName);
    return popup;
  }
  template <class T, class Fill, class... Args>
  static T* Make(const std::string& key, Fill fill, Args&&... args) {
    T* popup = Make<T>(key);
    if (popup) std::invoke(fill, *popup, std::forward<Args>(args)...);
    return popup;
  }
  /// Like Make, but also shows the popup: immediately in front of others, or later if the layer is blocked.
  /// Also returns null if the popup closed while it was being filled.
  template <class T, class... Args>
  static T* Open(const std::string& key, Args&&... args) {
    T* popup = Make<T>(key, std::forward<Args>(args)...);
    return Show(popup) ? popup : nullptr;
  }
  static Popup* Show(Popup* popup, bool immediate = true);
  /// Opens a popup that needs no data except its key. Implemented in `SimpleInfoPopup.cpp`.
  static SimpleInfoPopup* OpenSimplePopup(const std::string& key);

 private:
  static Popup* MakeOrReport(const std::string& key);
  static void ReportClass(const std::string& key, const char* wanted);
};
