#pragma once

#include "presentation/popups/PopupController.h"

class LevelErrorPopup;
class ProblemOkPopup;

/// The main layer of popups, and the one place that opens them by what they are for. There is one at a time;
/// without one nothing opens.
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
  /// At once, in front of what is shown. Null when there is no such popup.
  static Popup* LoadPopup(const std::string& key);
  static Popup* OpenPausePopup() { return LoadPopup("PausePopup"); }
  static ProblemOkPopup* OpenProblemOkPopup(const std::string& titleKey, const std::string& messageKey,
                                            const std::string& buttonTextKey,
                                            std::function<void(ProblemOkPopup&)> okAction);
  static LevelErrorPopup* OpenLevelErrorPopup(const std::string& message, const std::string& stackTrace);

 protected:
  void OnCreate() override;
  void OnFirstFrame() override;

 private:
  static inline Handle<KQPopupAccessor> _instance;
};
