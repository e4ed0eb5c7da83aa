#pragma once

#include <functional>
#include <string>
#include <utility>

#include "presentation/popups/Popup.h"

class SimpleInfoPopup;

/// What those share who open popups by what they are for: each area of the game has a small class of its own,
/// `LevelPopups`, `StorePopups` and so on, so that a new popup concerns only its area. All of it happens on
/// the layer of `KQPopupAccessor`; without one nothing opens.
class PopupOpenings {
 public:
  using Action = std::function<void()>;

  /// Makes the popup of a key, to be shown later, and fills it when told how:
  /// `Make<PausePopup>("PausePopup")`, `Make<WonPopup>("WonPopup", &WonPopup::Populate, score)`.
  /// Null, with a line in the log, when the key has no such popup.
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
  /// The same, shown at once in front of what is there. Null also for a popup that closed while it was
  /// filled.
  template <class T, class... Args>
  static T* Open(const std::string& key, Args&&... args) {
    T* popup = Make<T>(key, std::forward<Args>(args)...);
    return Show(popup) ? popup : nullptr;
  }
  static Popup* Show(Popup* popup, bool immediate = true);
  /// For what is opened by its key alone. Defined beside the popup.
  static SimpleInfoPopup* OpenSimplePopup(const std::string& key);

 private:
  static Popup* MakeOrReport(const std::string& key);
  static void ReportClass(const std::string& key, const char* wanted);
};
