/*
 * Popup that builds the debug window inside itself and passes it the requested page. It can be
 * opened from code or with a DebugPageButton, and closes itself as soon as the active scene
 * changes.
 */
#include "debug/menu/DebugPopup.h"

#include "context/DeviceInfo.h"
#include "debug/menu/DebugContentWindow.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/PopupOpenings.h"

void DebugPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("Container", Container, FieldRule::Required);
  fields("WindowPrefab", WindowPrefab, FieldRule::Required);
}

void DebugPopup::Initialize(const std::string& page) {
  EngineObject& window = HelperEngine::MakeFromPrefab(*WindowPrefab, Container.Get(), true);
  // If the window's OnCreate runs after this, it finds a page active and skips the default one. If
  // it ran before, the default page goes into the history.
  if (!page.empty()) window.GetComponent<DebugContentWindow>()->GoToPanel(page);
  _sceneChanges = GetEngine().GetScenes().ActiveChanged.Listen([this](const auto&, const auto&) { Close(); });
}

DebugPopup* DebugPopup::OpenDebugPopup(const std::string& page) {
  return PopupOpenings::Open<DebugPopup>("DebugPopup", &DebugPopup::Initialize, page);
}

void DebugPageButton::OnFirstFrame() {
  // Decided once, on the first frame; a later change of the debug setting doesn't affect this
  // button.
  Object().SetActive(DeviceInfo::ShowDebug());
  GetComponent<Button>()->Clicked.ListenForever([this] { DebugPopup::OpenDebugPopup(Page); });
}

void DebugPopup::CloseAll() {
  KQPopupAccessor::CloseAllPopupsOfType<DebugPopup>();
}
