/*
 * Links window settings and button parts to named fields and fills a button from a window's
 * settings. Populate ends with the virtual RefreshNotification, so a subclass's own rule already
 * decides the first state of the marker.
 */
#include "ui/drawer/NavigationButton.h"

#include "engine/resources/ObjectLink.h"

void AvailableWindow::Describe(Fields& fields) {
  fields("Key", Key);
  fields("Title", Title);
  fields("DefaultIcon", DefaultIcon);
  fields("ButtonPrefab", ButtonPrefab);
  fields("WindowPrefab", WindowPrefab);
  fields("IsDebug", IsDebug);
}

void NavigationButton::Describe(Fields& fields) {
  fields("Container", Container, FieldRule::Required);
  fields("Btn", Btn, FieldRule::Required);
  fields("Icon", Icon, FieldRule::Required);
  fields("Background", Background, FieldRule::Required);
  fields("RedNotification", RedNotification);
}

void NavigationButton::Populate(const AvailableWindow& windowOption, std::function<void()> onClickAction) {
  WindowId = windowOption.Key;
  Icon->Sprite = windowOption.DefaultIcon;
  OnClickAction = std::move(onClickAction);
  // Reads OnClickAction at the time of the click. Each call of Populate adds a listener, so call
  // it once per button.
  Btn->Clicked.ListenForever([this] {
    if (OnClickAction) OnClickAction();
  });
  RefreshNotification();
}

void NavigationButton::RefreshNotification() {
  if (RedNotification) RedNotification->SetActive(false);
}
