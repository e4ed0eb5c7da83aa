/*
 * Keeps the two audio switches in step with the settings stored on the device. Enabling the
 * component copies the stored values into the toggles, and a change of a toggle is stored, applied
 * to the audio and reported to analytics.
 */
#include "ui/drawer/AudioSettings.h"

#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"
#include "meta/account/DeviceGameSettings.h"
#include "presentation/audio/AudioManager.h"

namespace {

DeviceGameSettings& Settings() {
  return Services::Need<DeviceGameSettings>();
}

void SendSwitch(const char* event, bool isOn) {
  AnalyticsEventService::Send(event, {{BaseAnalytics::Parameters::Value, isOn ? "On" : "Off"}});
}

}  // namespace

void AudioSettings::Describe(Fields& fields) {
  fields("SoundFXToggle", SoundFXToggle, FieldRule::Required);
  fields("MusicToggle", MusicToggle, FieldRule::Required);
}

void AudioSettings::OnCreate() {
  // The handlers are static and use no member, so a listener that is never removed doesn't refer
  // to this component.
  SoundFXToggle->Changed.ListenForever(ToggleSoundFX);
  MusicToggle->Changed.ListenForever(ToggleMusic);
}

void AudioSettings::OnEnable() {
  SoundFXToggle->SetOn(Settings().LoadPlayerSFXSetting());
  MusicToggle->SetOn(Settings().LoadPlayerMusicSetting());
}

void AudioSettings::ToggleSoundFX(bool isOn) {
  // Ends here when nothing differs from the stored value, so a change that merely repeats it isn't
  // reported.
  if (isOn == Settings().LoadPlayerSFXSetting()) return;
  Settings().SavePlayerSFXSetting(isOn);
  AudioManager::EnsureSoundFxAlignWithSetting();
  SendSwitch(KQAnalyticsEventOptions::SettingsSFX, isOn);
}

void AudioSettings::ToggleMusic(bool isOn) {
  if (isOn == Settings().LoadPlayerMusicSetting()) return;
  // Stored first, because the audio manager gets no value and has to go by the setting.
  Settings().SavePlayerMusicSetting(isOn);
  AudioManager::EnsureMusicAlignsWithSetting();
  SendSwitch(KQAnalyticsEventOptions::SettingsMusic, isOn);
}
