#pragma once

#include <functional>

/// Short notes over the map about missions that are done. Without missions there are none.
class ToastOverlayController {
 public:
  ToastOverlayController() { _instance = this; }
  virtual ~ToastOverlayController() { _instance = nullptr; }
  ToastOverlayController(const ToastOverlayController&) = delete;
  static ToastOverlayController* Instance() { return _instance; }

  /// Shows the first one that waits; the action runs when it closes. False: none is shown.
  virtual bool CheckCanShowToast(std::function<void()> onClosed) = 0;
  virtual void ClearToastQueue() = 0;

 private:
  static inline ToastOverlayController* _instance = nullptr;
};
