#pragma once

#include <functional>

#include "context/DeviceInfo.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"

/// The game's sound: overlapping effects, looped music and ambience.
class AudioManager : public BaseAudioManager {
 public:
  static constexpr const char* ClassName = "AudioManager";
  static constexpr const char* AmbiancePlayerName = "amb";
  static constexpr const char* SFXPlayerTypePrefix = "sfx";

  /// Return the player's settings. If these functions aren't set, everything is on.
  static inline std::function<bool()> IsMusicOn, AreSoundEffectsOn;
  /// Returns whether content for these states is needed. If this function isn't set, all states count as
  /// active.
  static inline std::function<bool(const std::vector<std::string>& states)> AreStatesActive;

  /// setupId: id of the level's setup.
  static void PlayLevelMusic(const std::string& setupId) {
    PlayAudio(setupId == "profile_level_boss" ? AudioConstants::MUSIC_BOSS_LEVEL
                                              : AudioConstants::MUS_LEVEL_LOOP);
  }

  /// Stops the celebration music if it is a loop, and plays the popup's stinger and then nextMapMusic, if
  /// any. delayer runs an action after a number of seconds.
  template <class Delayer>
  static void StartYouWinPopupMusic(const std::string& nextMapMusic, float delay, Delayer&& delayer) {
    StopMusic(AudioConstants::MUSIC_LEVEL_WIN_LOOP);
    delayer([] { PlayAudio(AudioConstants::SFX_GAME_WIN_POPUP_PELL); }, 1);
    if (!nextMapMusic.empty()) delayer([nextMapMusic] { PlayAudio(nextMapMusic); }, delay);
  }

  /// Fades out the ambience, unless it is still fading in. Can be called repeatedly.
  static void ClearAmbiance() {
    if (BaseAudioManager* manager = Instance()) manager->FadeOutPlayers(AmbiancePlayerName);
  }

  std::vector<std::string> GetRequiredAudioSources() const override {
    return {DefaultPlayerName, MusicPlayerName, AmbiancePlayerName};
  }
  bool IsAudioSourceLooping(const std::string& key) const override {
    return key.find(MusicPlayerName) != key.npos || key == AmbiancePlayerName;
  }
  bool DoesSourcePlayOneShots(const std::string& sourceType) const override {
    return sourceType.find(SFXPlayerTypePrefix) != sourceType.npos ||
           BaseAudioManager::DoesSourcePlayOneShots(sourceType);
  }
  bool IsStateActive(const std::vector<std::string>& states) const override {
    return !AreStatesActive || AreStatesActive(states);
  }
  bool GetMusicSetting() const override { return !IsMusicOn || IsMusicOn(); }
  bool GetSoundFxSetting() const override { return !AreSoundEffectsOn || AreSoundEffectsOn(); }

 protected:
  bool WillLoadAsync() const override { return DeviceInfo::AllowAsyncLoading(); }
  bool WillUnloadAssets() const override { return DeviceInfo::AllowUnloading(); }
  const char* GetClassName() const override { return ClassName; }
};
