/*
 * Builds the drawer's buttons from window settings and keeps their visibility and highlight
 * current. A click only passes the window's id to OnSelectNavigationAction; the highlight moves
 * when SelectNavigationToWindow is called. Until Initialize has run, neither player changes nor
 * the timer refresh the buttons.
 */
#include "ui/drawer/NavigatorView.h"

#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Services.h"
#include "meta/player/PlayerManager.h"

void NavigatorView::Describe(Fields& fields) {
  fields("SelectedImg", SelectedImg);
  fields("DeselectedImg", DeselectedImg);
  fields("ExtendedButtonPercentage", ExtendedButtonPercentage);
  fields("Content", Content, FieldRule::Required);
}

void NavigatorView::Initialize() {
  _playerChanges = Services::Need<PlayerManager>().SomethingAboutThePlayerChangedListeners.Listen(
      [this] { RefreshButtons(); });
  _everySecond.emplace(1.0f, [this] { RefreshButtons(); });
}

NavigationButton* NavigatorView::AddNavigation(const AvailableWindow& window) {
  if (!window.ButtonPrefab) return nullptr;
  auto* button = HelperEngine::MakeFromPrefab(*window.ButtonPrefab, &Content->Object(), true)
                     .GetComponentInChildren<NavigationButton>(true);
  if (!button) return nullptr;
  button->Object().SetActive(button->ShouldDisplay());
  // The id is captured by value because the click comes after this call, when the settings may be
  // gone.
  button->Populate(window, [this, id = window.Key] {
    if (OnSelectNavigationAction) OnSelectNavigationAction(id);
  });
  _buttons.Set(window.Key, button);
  return button;
}

void NavigatorView::RefreshButtons() {
  for (const auto& button : _buttons.Values()) {
    if (button) button->Object().SetActive(button->ShouldDisplay());
  }
}

void NavigatorView::SelectNavigationToWindow(const std::string& windowId) {
  for (const auto& [id, button] : _buttons) {
    if (!button) continue;
    const bool isSelected = id == windowId;
    button->Background->Sprite = isSelected ? SelectedImg : DeselectedImg;
    RectTransform& container = *button->Container;
    // With a width of 200 and a percentage of 0.1, the selected button goes to X = -20 and the
    // others return to 0. Y keeps its value.
    container.SetAnchoredPosition(
        {isSelected ? -container.Size().X * ExtendedButtonPercentage : 0, container.AnchoredPosition().Y});
  }
}
