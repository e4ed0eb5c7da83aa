#include "ui/popups/level/PauseGamePopup.h"

#include "context/DeviceInfo.h"
#include "engine/resources/ObjectLink.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "presentation/popups/KQPopupAccessor.h"

namespace {

template <class T>
std::shared_ptr<T> FindInput() {
  const InputManager* inputs = InputManager::GetInstance();
  return inputs ? inputs->GetExtension<T>() : nullptr;
}

}  // namespace

void PauseGamePopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("HomeButton", HomeButton);
  fields("CheatWinButton", CheatWinButton);
  fields("CheatLoseButton", CheatLoseButton);
}

void PauseGamePopup::OnStart() {
  OnAnswer(HomeButton, [this] { GiveUp(); });
  SetupDebugButton(CheatWinButton, LevelCheatType::Win);
  SetupDebugButton(CheatLoseButton, LevelCheatType::Lose);
}

void PauseGamePopup::SetupDebugButton(const Handle<Button>& button, LevelCheatType type) {
  if (!button) return;
  if (!DeviceInfo::ShowDebug()) return button->Object().Destroy();
  button->Object().SetActive(true);
  OnAnswer(button, [this, type] { Cheat(type); });
}

void PauseGamePopup::GiveUp() {
  if (const auto quit = FindInput<QuitGameInputExtension>()) quit->RequestQuitGame();
  Close();
}

void PauseGamePopup::Cheat(LevelCheatType type) {
  if (!DeviceInfo::ShowDebug()) return;
  if (const auto cheat = FindInput<LevelCheatInputExtension>()) cheat->SendCheatInput(type);
  Close();
}

PauseGamePopup* KQPopupAccessor::OpenPausePopup() {
  return Open<PauseGamePopup>("PausePopup");
}
