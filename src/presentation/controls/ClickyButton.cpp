/*
 * Adds sounds to buttons and toggles. Buttons play theirs before the base class handles the input,
 * toggles afterwards, because their sound depends on the resulting state. Sounds are played only
 * while the control can be pressed.
 */
#include "presentation/controls/ClickyButton.h"

#include "presentation/audio/BaseAudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

// `PlayClick` flips the flag before asking. Starting from false, the first click sees true and
// gets the first id, the second click sees false and gets the secondary id.
std::string ClickyButton::GetAudioId() const {
  if (OptionalAudioTrigger.empty()) return BaseAudioConstants::UI_CLICK;
  const bool isFirst = OptionalSecondaryAudioTrigger.empty() || IsOptionalButtonStateUp;
  return isFirst ? OptionalAudioTrigger : OptionalSecondaryAudioTrigger;
}

void ClickyButton::PlayClick() {
  IsOptionalButtonStateUp = !IsOptionalButtonStateUp;
  if (CanPress()) BaseAudioManager::PlayAudio(GetAudioId());
}

void ClickyButton::HandleClick() {
  PlayClick();
  Button::HandleClick();
}

void ClickyButton::HandleSubmit() {
  PlayClick();
  Button::HandleSubmit();
  BaseSceneTransitionController::BlockUi(0.5f);
}

void ClickyButton::Describe(Fields& fields) {
  Button::Describe(fields);
  fields("OptionalAudioTrigger", OptionalAudioTrigger);
  fields("OptionalSecondaryAudioTrigger", OptionalSecondaryAudioTrigger);
}

// The secondary id counts only when off; without it, the first id serves both states, then the
// standard sounds.
std::string ClickyToggle::GetAudioId() const {
  if (!IsOn() && !OptionalSecondaryAudioTrigger.empty()) return OptionalSecondaryAudioTrigger;
  if (!OptionalAudioTrigger.empty()) return OptionalAudioTrigger;
  return IsOn() ? BaseAudioConstants::UI_TOGGLE_ON : BaseAudioConstants::UI_TOGGLE_OFF;
}

void ClickyToggle::AfterFlip(bool wasOn) {
  BaseSceneTransitionController::BlockUi(0.25f);
  if (!CanPress()) return;
  // If a listener has reverted the toggle, the standard click is played.
  BaseAudioManager::PlayAudio(IsOn() == wasOn ? BaseAudioConstants::UI_CLICK : GetAudioId());
}

void ClickyToggle::HandleClick() {
  // Remembered before the base class flips the toggle and listeners can change it back.
  const bool wasOn = IsOn();
  Toggle::HandleClick();
  AfterFlip(wasOn);
}

void ClickyToggle::HandleSubmit() {
  const bool wasOn = IsOn();
  Toggle::HandleSubmit();
  AfterFlip(wasOn);
}

void ClickyToggle::Describe(Fields& fields) {
  Toggle::Describe(fields);
  fields("OptionalAudioTrigger", OptionalAudioTrigger);
  fields("OptionalSecondaryAudioTrigger", OptionalSecondaryAudioTrigger);
}
