/*
 * Lets the player leave a running level from the pause menu, or end it by a cheat in debug mode.
 * Both ways send a request to the level's input if it is found, quit any tutorial and close the
 * popup; GiveUp may put a warning in between.
 */
#include "ui/popups/level/PauseGamePopup.h"

#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/KQAnalyticsEventsResponder.h"
#include "presentation/popups/LevelPopups.h"

void PauseGamePopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("HomeButton", HomeButton);
  fields("CheatWinButton", CheatWinButton);
  fields("CheatLoseButton", CheatLoseButton);
  fields("LifeCost", LifeCost);
}

void PauseGamePopup::Populate(bool hasMoved) {
  _hasMoved = hasMoved;
  // Sets LifeCost at once instead of with the next frame.
  OnFrame();
}

void PauseGamePopup::OnFrame() {
  // Unlimited lives may end while the game is paused.
  const bool isFree = Services::Need<PlayerManager>().TimedRewardInventoryModule.IsUnlimitedLivesActive();
  if (LifeCost) LifeCost->SetActive(_hasMoved && !isFree);
}

void PauseGamePopup::OnStart() {
  OnAnswer(HomeButton, [this] { GiveUp(); });
  SetupDebugButton(CheatWinButton, LevelCheatType::Win);
  SetupDebugButton(CheatLoseButton, LevelCheatType::Lose);
}

void PauseGamePopup::SetupDebugButton(const Handle<Button>& button, LevelCheatType type) {
  if (!button) return;
  // Without debug mode the button is destroyed rather than hidden.
  if (!DeviceInfo::ShowDebug()) return button->Object().Destroy();
  button->Object().SetActive(true);
  OnAnswer(button, [this, type] { Cheat(type); });
}

// The warning is opened only at a count of exactly 1; with 0 or 2 the second operand isn't
// evaluated and the level is left at once. The same happens if opening the warning returns null.
void PauseGamePopup::GiveUp() {
  // Warns if the player would lose the first win in a shop.
  const bool isWarned = Services::Need<ClientSessionData>().CurrentShopDefeatedLevels == 1 &&
                        LevelPopups::OpenWarnLoseAllShopProgressPopup(
                            [self = Handle(this)] {
                              if (self) self->LeaveLevel();
                            },
                            nullptr);
  // This popup stays open during the warning, so its button must work again if the player returns.
  isWarned ? AskAgain() : LeaveLevel();
}

void PauseGamePopup::LeaveLevel() {
  if (const auto quit = InputManager::Find<QuitGameInputExtension>()) quit->RequestQuitGame();
  TutorialViewManager::ForceQuitTutorial();
  Close();
}

void PauseGamePopup::Cheat(LevelCheatType type) {
  // Checked again because this method is public and can be called without the button.
  if (!DeviceInfo::ShowDebug()) return;
  if (const auto cheat = InputManager::Find<LevelCheatInputExtension>()) cheat->SendCheatInput(type);
  TutorialViewManager::ForceQuitTutorial();
  Close();
}

PauseGamePopup* LevelPopups::OpenPausePopup(bool hasMoved) {
  KQAnalyticsEventsResponder::ReportPause();
  AnalyticsEventService::Send(KQAnalyticsEventOptions::SettingsOpened);
  return Open<PauseGamePopup>(PausePopup, &PauseGamePopup::Populate, hasMoved);
}
