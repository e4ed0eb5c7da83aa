/*
 * Connects the pause menu to the running level. Quitting and cheating are sent as requests to
 * extensions of the `InputManager`, so the popup never handles the level itself, and it closes
 * afterwards.
 */
#include "ui/popups/PauseGamePopup.h"

#include "context/DeviceInfo.h"
#include "engine/resources/ObjectLink.h"
#include "level/view/input/LevelCommandInputExtension.h"

namespace {

template <class T>
std::shared_ptr<T> FindInput() {
  // Without an input manager the result is null; callers then skip the request and just close.
  const InputManager* inputs = InputManager::GetInstance();
  return inputs ? inputs->GetExtension<T>() : nullptr;
}

}  // namespace

void PauseGamePopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("CloseBtn", CloseBtn, FieldRule::Required);
  fields("HomeButton", HomeButton);
  fields("CheatWinButton", CheatWinButton);
  fields("CheatLoseButton", CheatLoseButton);
}

void PauseGamePopup::OnStart() {
  if (CloseBtn) CloseBtn->Clicked.ListenForever([this] { Close(); });
  if (HomeButton) HomeButton->Clicked.ListenForever([this] { GiveUp(); });
  SetupDebugButton(CheatWinButton.Get(), LevelCheatType::Win);
  SetupDebugButton(CheatLoseButton.Get(), LevelCheatType::Lose);
}

void PauseGamePopup::SetupDebugButton(Button* button, LevelCheatType type) {
  if (!button) return;
  // Outside debug mode the button is destroyed rather than hidden, so nothing can activate it
  // later.
  if (!DeviceInfo::ShowDebug()) return button->Object().Destroy();
  button->Object().SetActive(true);
  button->Clicked.ListenForever([this, type] { Cheat(type); });
}

void PauseGamePopup::GiveUp() {
  if (const auto quit = FindInput<QuitGameInputExtension>()) quit->RequestQuitGame();
  Close();
}

void PauseGamePopup::Cheat(LevelCheatType type) {
  // Debug mode is checked again at the tap. If it has been switched off since `OnStart`, nothing
  // happens and the popup stays open.
  if (!DeviceInfo::ShowDebug()) return;
  if (const auto cheat = FindInput<LevelCheatInputExtension>()) cheat->SendCheatInput(type);
  Close();
}
