/*
 * Connects the settings controls to stored device settings, audio and analytics. The listeners are
 * attached once in OnCreate, while OnEnable reloads the stored values each time the window
 * appears. A switch by the player is saved first, then applied to the audio, then reported. The
 * log-in status and player id are polled every frame.
 */
#include "ui/drawer/SettingsWindow.h"

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "engine/resources/ObjectLink.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"
#include "meta/account/DeviceGameSettings.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "services/online/GameSparksService.h"
#include "ui/scenes/KQSceneController.h"

namespace {

DeviceGameSettings& Settings() {
  return Services::Need<DeviceGameSettings>();
}

void SendSwitch(const char* event, bool isOn) {
  AnalyticsEventService::Send(event, {{BaseAnalytics::Parameters::Value, isOn ? "On" : "Off"}});
}

// Flips the stored force-off option, so a second click restores the previous state.
void SwitchDebug() {
  using Debugging = KQConstants::Debugging;
  Debugging::SetIsUsingPersistantOption(Debugging::ForceDebugOff,
                                        !Debugging::IsUsingPersistantOption(Debugging::ForceDebugOff));
  Engine::Current().GetPreferences().Save();
  // If the current loader is another kind of scene, the option is still saved but no scene is
  // refreshed here.
  if (auto* scene = dynamic_cast<KQSceneController*>(BaseSceneContentLoader::GetLoader()))
    scene->RefreshDebugSettings();
}

}  // namespace

void SettingsWindow::Describe(Fields& fields) {
  fields("SoundFXToggle", SoundFXToggle, FieldRule::Required);
  fields("MusicToggle", MusicToggle, FieldRule::Required);
  fields("HomeButton", HomeButton);
  fields("PlayerIDLabel", PlayerIDLabel);
  fields("VersionNumberLabel", VersionNumberLabel);
  fields("StatusView", StatusView);
  fields("DebugButton", DebugButton);
}

void SettingsWindow::OnCreate() {
  SoundFXToggle->Changed.ListenForever([this](bool isOn) { ToggleSoundFX(isOn); });
  MusicToggle->Changed.ListenForever([this](bool isOn) { ToggleMusic(isOn); });
  if (HomeButton) {
    HomeButton->Clicked.ListenForever(
        [] { BaseSceneTransitionController::TransitionToScene(KQConstants::SplashSceneName, false); });
  }
  if (VersionNumberLabel) VersionNumberLabel->Text = DeviceInfo::GetVersion();
  if (DebugButton) DebugButton->Clicked.ListenForever(SwitchDebug);
}

void SettingsWindow::OnEnable() {
  // If SetOn raises Changed, ToggleSoundFX finds the value already stored and returns, so showing
  // the window sends no analytics event. The same holds for the music.
  SoundFXToggle->SetOn(Settings().LoadPlayerSFXSetting());
  MusicToggle->SetOn(Settings().LoadPlayerMusicSetting());
  // Uses the check that ignores the force-off option; otherwise the button would disappear once it
  // had switched debugging off, with no way back.
  if (DebugButton) DebugButton->Object().SetActive(DeviceInfo::ShowDebug_IgnoreForceOff());
}

void SettingsWindow::OnFrame() {
  if (StatusView) StatusView->SetActive(!Services::Need<GameSparksService>().IsLoggedIn());
  if (!PlayerIDLabel) return;
  // Escaped so that the id is shown as plain text and not read as markup. Without an id the label
  // is empty.
  PlayerIDLabel->Text =
      TextLayout::Escape(Services::Need<PlayerManager>().PlayerData().QuillbayId.value_or(""));
}

void SettingsWindow::ToggleSoundFX(bool isOn) {
  if (isOn == Settings().LoadPlayerSFXSetting()) return;
  Settings().SavePlayerSFXSetting(isOn);
  // Must follow the save, because the audio is aligned with the stored setting.
  AudioManager::EnsureSoundFxAlignWithSetting();
  SendSwitch(KQAnalyticsEventOptions::SettingsSFX, isOn);
}

void SettingsWindow::ToggleMusic(bool isOn) {
  if (isOn == Settings().LoadPlayerMusicSetting()) return;
  Settings().SavePlayerMusicSetting(isOn);
  AudioManager::EnsureMusicAlignsWithSetting();
  SendSwitch(KQAnalyticsEventOptions::SettingsMusic, isOn);
}
