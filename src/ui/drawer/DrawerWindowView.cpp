/*
 * Shows a window inside the container, creating it from its prefab on the first load and
 * reactivating that same instance later.
 */
#include "ui/drawer/DrawerWindowView.h"

#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/localization/LocalizationManager.h"

void DrawerWindowView::Describe(Fields& fields) {
  fields("TitleLbl", TitleLbl, FieldRule::Required);
  fields("Container", Container, FieldRule::Required);
}

void DrawerWindowView::LoadWindow(AvailableWindow& window) {
  TitleLbl->Text = LocalizationManager::Instance->Localize(window.Title);
  if (window.WindowInstance) {
    window.WindowInstance->SetActive(true);
  } else if (window.WindowPrefab) {
    window.WindowInstance = &window.WindowPrefab->InstantiateInPlace(&Container->Object());
  }
  // This replaces the reference without hiding the previous content, so a caller that switches
  // windows must call UnloadWindow first.
  _windowContent = window.WindowInstance;
}

void DrawerWindowView::UnloadWindow() {
  if (!_windowContent) return;
  TitleLbl->Text.clear();
  _windowContent->SetActive(false);
}
