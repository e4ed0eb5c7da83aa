#pragma once

#include <functional>

#include "app/constants/DeviceInfo.h"
#include "presentation/audio/BaseAudioManager.h"

/// The game's sound: effects over each other, music and ambience in loops.
class AudioManager : public BaseAudioManager {
 public:
  static constexpr const char* ClassName = "AudioManager";
  static constexpr const char* AmbiancePlayerName = "amb";
  static constexpr const char* SFXPlayerTypePrefix = "sfx";

  /// Answered by who keeps the player's settings; until then all is on.
  static inline std::function<bool()> IsMusicOn, AreSoundEffectsOn;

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
  bool GetMusicSetting() const override { return !IsMusicOn || IsMusicOn(); }
  bool GetSoundFxSetting() const override { return !AreSoundEffectsOn || AreSoundEffectsOn(); }

 protected:
  bool WillLoadAsync() const override { return DeviceInfo::AllowAsyncLoading(); }
  bool WillUnloadAssets() const override { return DeviceInfo::AllowUnloading(); }
  const char* GetClassName() const override { return ClassName; }
};
