#include "ui/drawer/SettingsWindow.h"

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "services/online/GameSparksService.h"
#include "ui/scenes/KQSceneController.h"

namespace {

void SwitchDebug() {
  using Debugging = KQConstants::Debugging;
  Debugging::SetIsUsingPersistantOption(Debugging::ForceDebugOff,
                                        !Debugging::IsUsingPersistantOption(Debugging::ForceDebugOff));
  Engine::Current().GetPreferences().Save();
  if (auto* scene = dynamic_cast<KQSceneController*>(BaseSceneContentLoader::GetLoader()))
    scene->RefreshDebugSettings();
}

}  // namespace

void SettingsWindow::Describe(Fields& fields) {
  AudioSettings::Describe(fields);
  fields("HomeButton", HomeButton);
  fields("PlayerIDLabel", PlayerIDLabel);
  fields("VersionNumberLabel", VersionNumberLabel);
  fields("StatusView", StatusView);
  fields("DebugButton", DebugButton);
}

void SettingsWindow::OnCreate() {
  AudioSettings::OnCreate();
  if (HomeButton) {
    HomeButton->Clicked.ListenForever(
        [] { BaseSceneTransitionController::TransitionToScene(KQConstants::SplashSceneName, false); });
  }
  if (VersionNumberLabel) VersionNumberLabel->Text = DeviceInfo::GetVersion();
  if (DebugButton) DebugButton->Clicked.ListenForever(SwitchDebug);
}

void SettingsWindow::OnEnable() {
  AudioSettings::OnEnable();
  if (DebugButton) DebugButton->Object().SetActive(DeviceInfo::ShowDebug_IgnoreForceOff());
}

void SettingsWindow::OnFrame() {
  if (StatusView) StatusView->SetActive(!Services::Need<GameSparksService>().IsLoggedIn());
  if (!PlayerIDLabel) return;
  PlayerIDLabel->Text =
      TextLayout::Escape(Services::Need<PlayerManager>().PlayerData().QuillbayId.value_or(""));
}
