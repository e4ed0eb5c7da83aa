/*
 * Keeps the debug button and the frame counter in step with the debug setting, and opens or closes
 * the debug menu by button or tools key. The setting is polled each frame and compared with the
 * last value seen, so the widgets are only touched when it changes. The same frame loop registers
 * the DebugManager.
 */
#include "debug/menu/PersistantDebugOverlay.h"

#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "debug/DebugManager.h"
#include "debug/menu/DebugPopup.h"
#include "engine/core/Engine.h"
#include "engine/platform/Input.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

void PersistantDebugOverlay::Describe(Fields& fields) {
  fields("DebugButton", DebugButton, FieldRule::Required);
  fields("FPSCounter", FPSCounter, FieldRule::Required);
  fields("Film", Film, FieldRule::Required);
  fields("Log", Log, FieldRule::Required);
}

void PersistantDebugOverlay::ShowCinematic() {
  CinematicVideoActivator::Show(Film->Object(), Film.Get(), nullptr);
}

void PersistantDebugOverlay::OnCreate() {
  DebugButton->Clicked.ListenForever([] { SwitchMenu(); });
}

void PersistantDebugOverlay::OnFirstFrame() {
  _lastDebug = DeviceInfo::ShowDebug();
  Refresh();
}

void PersistantDebugOverlay::OnFrame() {
  // Tried each frame, because the game may become ready long after this object was created. Once
  // registered, the manager is found and not made again.
  if (ApplicationContext::IsGameReady() && !Services::Get<DebugManager>())
    ApplicationContext::Instance()->Set(std::make_shared<DebugManager>());
  // Handled before the comparison below, so a change of the debug setting caused by the key shows
  // in the same frame.
  if (GetEngine().GetInput().IsToolsKeyPressed()) {
    // The menu also opens while debugging is forced off, since it contains the switch to undo that.
    DeviceInfo::AreDeveloperToolsOn = true;
    SwitchMenu();
  }
  if (_lastDebug == DeviceInfo::ShowDebug()) return;
  _lastDebug = DeviceInfo::ShowDebug();
  Refresh();
}

void PersistantDebugOverlay::Refresh() {
  FPSCounter->SetActive(_lastDebug);
  DebugButton->Object().SetActive(_lastDebug);
}

void PersistantDebugOverlay::SwitchMenu() {
  const KQPopupAccessor* popups = KQPopupAccessor::Instance();
  // Ignored while the game is loading or changes scenes.
  if (!popups || !ApplicationContext::IsGameReady() || BaseSceneTransitionController::IsTransitioning())
    return;
  // Closes the menu only if it is the active popup. With no popup or a different one active, the
  // cast gives null and the menu is opened.
  if (auto* open = dynamic_cast<DebugPopup*>(popups->GetActivePopup())) return open->Close();
  DebugPopup::OpenDebugPopup();
}
