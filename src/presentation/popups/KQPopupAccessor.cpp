/*
 * Registers the one popup layer and forwards the static calls of `KQPopupAccessor` and
 * `PopupOpenings` to it. Without a layer, closing does nothing, and showing or making a popup
 * returns null.
 */
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/PopupOpenings.h"

#include "framework/core/Log.h"

namespace {
const Logger logger("KQPopupAccessor");
}

void KQPopupAccessor::OnCreate() {
  // The first layer stays registered; a later one removes itself before it touches its dimmer.
  if (_instance) return Object().Destroy();
  _instance = this;
  LoadAtAwake();
}

void KQPopupAccessor::OnFirstFrame() {
  if (_instance == this) PopupController::OnFirstFrame();
}

void KQPopupAccessor::CloseActivePopup() {
  if (KQPopupAccessor* layer = Instance()) layer->ClosePopup();
}

void KQPopupAccessor::CloseAnyPopup(Popup* popup) {
  if (KQPopupAccessor* layer = Instance()) layer->ClosePopup(popup);
}

Popup* PopupOpenings::Show(Popup* popup, bool immediate) {
  KQPopupAccessor* layer = KQPopupAccessor::Instance();
  return layer ? layer->ShowPopup(popup, immediate) : nullptr;
}

Popup* PopupOpenings::MakeOrReport(const std::string& key) {
  KQPopupAccessor* layer = KQPopupAccessor::Instance();
  if (!layer) return nullptr;
  // Null for an unknown key, and also if the object made has no `Popup` component.
  Popup* popup = layer->MakePopupPrefab(key);
  if (!popup) logger.Error("There is no popup \"{}\"", key);
  return popup;
}

void PopupOpenings::ReportClass(const std::string& key, const char* wanted) {
  logger.Error("The popup \"{}\" is no {}", key, wanted);
}
