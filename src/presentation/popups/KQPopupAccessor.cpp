#include "presentation/popups/KQPopupAccessor.h"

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

Popup* KQPopupAccessor::LoadPopup(const std::string& key) {
  KQPopupAccessor* layer = Instance();
  return layer ? layer->ShowPopup(layer->MakePopupPrefab(key), true) : nullptr;
}
