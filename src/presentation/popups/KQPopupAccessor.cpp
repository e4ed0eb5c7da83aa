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

ProblemOkPopup* KQPopupAccessor::OpenProblemOkPopup(const std::string& titleKey,
                                                    const std::string& messageKey,
                                                    const std::string& buttonTextKey,
                                                    ProblemOkPopup::OkAction okAction) {
  auto* popup = dynamic_cast<ProblemOkPopup*>(LoadPopup("ProblemOkPopup"));
  if (popup) popup->Initialize(titleKey, messageKey, buttonTextKey, std::move(okAction));
  return popup;
}

LevelErrorPopup* KQPopupAccessor::OpenLevelErrorPopup(const std::string& message,
                                                      const std::string& stackTrace) {
  auto* popup = dynamic_cast<LevelErrorPopup*>(LoadPopup("LevelErrorPopup"));
  if (popup) popup->Initialize(message, stackTrace);
  return popup;
}
