#include "presentation/popups/KQPopupAccessor.h"

#include "framework/core/Log.h"

namespace {
const Logger logger("KQPopupAccessor");
}

void KQPopupAccessor::OnCreate() {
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

Popup* KQPopupAccessor::Show(Popup* popup, bool immediate) {
  KQPopupAccessor* layer = Instance();
  return layer ? layer->ShowPopup(popup, immediate) : nullptr;
}

Popup* KQPopupAccessor::MakeOrReport(const std::string& key) {
  KQPopupAccessor* layer = Instance();
  if (!layer) return nullptr;
  Popup* popup = layer->MakePopupPrefab(key);
  if (!popup) logger.Error("There is no popup \"{}\"", key);
  return popup;
}

void KQPopupAccessor::ReportClass(const std::string& key, const char* wanted) {
  logger.Error("The popup \"{}\" is no {}", key, wanted);
}
