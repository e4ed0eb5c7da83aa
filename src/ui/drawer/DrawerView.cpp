/*
 * Turns presses on the navigation buttons into a drawer that opens, swaps its window or closes,
 * tracked by _isOpen and _isClosing. OnFirstFrame fills both the navigation and _windowData, and
 * ChangeWindowViewState looks keys up in the latter, so a key has no effect before that. Close
 * just starts the animation; the panel is hidden and the flags are cleared once the animator
 * reports that it left Drawer_Close.
 */
#include "ui/drawer/DrawerView.h"

#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"

void DrawerView::Describe(Fields& fields) {
  fields("Animate", Animate, FieldRule::Required);
  fields("Nav", Nav, FieldRule::Required);
  fields("Window", Window, FieldRule::Required);
  fields("Dimmer", Dimmer);
  fields("DrawerDisplayOrderByKey", DrawerDisplayOrderByKey);
  fields("WindowChoices", WindowChoices);
}

void DrawerView::OnCreate() {
  Nav->OnSelectNavigationAction = [this](const std::string& key) { ChangeWindowViewState(key); };
  if (Dimmer) Dimmer->Clicked.ListenForever([this] { Close(); });
}

void DrawerView::OnFirstFrame() {
  Nav->Initialize();
  for (const std::string& key : DrawerDisplayOrderByKey) {
    const auto found = std::find_if(WindowChoices.begin(), WindowChoices.end(),
                                    [&](const auto& window) { return window && window->Key == key; });
    // A key without a match, or one of a debug window while debug is off, gets neither a button
    // nor an entry in _windowData, so ChangeWindowViewState ignores it too.
    if (found == WindowChoices.end() || ((*found)->IsDebug && !DeviceInfo::ShowDebug())) continue;
    Nav->AddNavigation(**found);
    _windowData.Set(key, *found);
  }
}

void DrawerView::OnEnable() {
  _exits = Animate->StateExit.Listen([this](int state) { HandleStateExit(state); });
  _isClosing = false;
  // _isOpen survives disabling, so an open drawer reappears open without playing its opening
  // animation again.
  Animate->Play(_isOpen ? "Drawer_IdleOpen" : "Drawer_Idle");
}

void DrawerView::ChangeWindowViewState(const std::string& windowKey) {
  // HandleStateExit would hide a window that was loaded during the closing animation, so requests
  // are dropped until it ends.
  if (_isClosing) return;
  if (IsShowing(windowKey)) return Close();
  const auto window = _windowData.Get(windowKey);
  if (!window) return;
  Nav->SelectNavigationToWindow(windowKey);
  SendOpenWindowAnalytics(windowKey);
  if (_isOpen) {
    // The old window must be hidden before LoadWindow replaces the reference to it.
    Window->UnloadWindow();
  } else {
    Window->Object().SetActive(true);
    BaseAudioManager::PlayAudio(AudioConstants::DRAWER_OPEN);
    Animate->Play("Drawer_Open");
    _isOpen = true;
  }
  _currentWindowId = windowKey;
  Window->LoadWindow(*window);
}

void DrawerView::Close() {
  if (_isClosing || !_isOpen) return;
  Nav->SelectNavigationToWindow("");
  _isClosing = true;
  BaseAudioManager::PlayAudio(AudioConstants::DRAWER_CLOSE);
  Animate->Play("Drawer_Close");
}

void DrawerView::HandleStateExit(int state) {
  // Other animation states report their exit here as well, and those must not hide the panel.
  if (state != Animator::Hash("Drawer_Close") || !_isClosing) return;
  Window->UnloadWindow();
  Window->Object().SetActive(false);
  _isOpen = _isClosing = false;
}

const Transform* DrawerView::GetIconOf(const std::string& windowKey) const {
  const NavigationButton* button = Nav->GetButtonForOption(windowKey);
  return button && button->Icon ? &button->Icon->GetTransform() : nullptr;
}

void DrawerView::SendOpenWindowAnalytics(const std::string& windowKey) {
  using Events = KQAnalyticsEventOptions;
  static const OrderedMap<std::string, std::vector<const char*>> events{
      {NavigatorViewOptionKeys::Settings, {Events::SettingsOpened, Events::SettingsOpenedFromDrawer}},
      {NavigatorViewOptionKeys::Inbox, {Events::InboxOpened}},
      {NavigatorViewOptionKeys::Map, {Events::WorldNavigatorOpened}},
      {NavigatorViewOptionKeys::Deliveries, {Events::DeliveriesOpened}},
      {NavigatorViewOptionKeys::Inventory, {Events::InventoryOpened}}};
  // A key outside the map counts as a debug window. Settings sends two events, Inbox one.
  if (!events.Contains(windowKey)) return AnalyticsEventService::Send(Events::DebugOpened);
  for (const char* event : events.Get(windowKey)) AnalyticsEventService::Send(event);
}
