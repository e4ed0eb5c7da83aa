/*
 * Forms audio ids from a prefix and the theme's name and requests them from the audio manager.
 */
#include "presentation/audio/AmbientPlayer.h"

#include "framework/values/GlobalRandomManager.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"

void AmbientPlayer::Play() {
  if (!BaseAudioManager::Instance() || ThemeName.empty()) return;
  // Tried again at each call until `PlayAudio` reports success.
  if (!HasStartedAmbiance)
    HasStartedAmbiance = BaseAudioManager::PlayAudio(AudioConstants::AMB_MAP_LOOP_PER + ThemeName);
  // On average every ten seconds at 60 frames per second.
  if (GlobalRandomManager::RandNumber(0, 600) == 0)
    BaseAudioManager::PlayAudio(AudioConstants::AMB_MAP_ONE_PER + ThemeName);
}

void AmbientPlayer::SwitchToNewTheme(const std::string& themeName) {
  if (themeName.empty()) return;
  ThemeName = themeName;
  // Without this reset, `Play` would take the old loop for the new theme's.
  HasStartedAmbiance = false;
  Play();
}
