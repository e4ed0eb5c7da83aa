/*
 * Ties a list of actions to a list of buttons by position. Each button remembers only its index,
 * and Okay looks up the action when the button is tapped.
 */
#include "ui/popups/general/MultiActionPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"

namespace {
const Logger logger("MultiActionPopup");
}

void MultiActionPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("ActionButtons", ActionButtons);
  fields("Body", Body);
}

void MultiActionPopup::Populate(std::vector<Action> actions) {
  OnOkayActions = std::move(actions);
  // With 3 actions and 2 buttons, for example, no button is tied and the popup closes.
  if (OnOkayActions.size() != ActionButtons.size()) {
    logger.Warn("Trying to populate MultiActionPopup with {0} actions and {1} buttons", OnOkayActions.size(),
                ActionButtons.size());
    return Close();
  }
  for (size_t i = 0; i < ActionButtons.size(); ++i) {
    OnTap(ActionButtons[i], [this, i] { Okay(i); });
  }
}

void MultiActionPopup::Okay(size_t index) {
  // The list may have become shorter since the button was tied.
  if (index >= OnOkayActions.size()) return;
  // A copy, because the action may refill the popup.
  const Action action = OnOkayActions[index];
  SafeInvoke(action);
}
