#pragma once

#include "presentation/popups/PopupController.h"

/// The main popup layer. There is at most one. The subclasses of `PopupOpenings` open their popups in it.
class KQPopupAccessor : public PopupController {
 public:
  static constexpr const char* ClassName = "KQPopupAccessor";
  static KQPopupAccessor* Instance() { return _instance.Get(); }

  static void CloseActivePopup();
  static void CloseAnyPopup(Popup* popup);
  template <class T>
  static void CloseAllPopupsOfType() {
    if (KQPopupAccessor* layer = Instance()) layer->InstanceCloseAllPopupsOfType<T>();
  }

 protected:
  void OnCreate() override;
  void OnFirstFrame() override;
  const char* GetClassName() const override { return ClassName; }

 private:
  static inline Handle<KQPopupAccessor> _instance;
};
