#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/utilities/SerializedDictionary.h"
#include "presentation/audio/AudioPiece.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

/// Plays sounds and music by audio id with the packs defined by designers. There is one instance for all
/// scenes; without it no audio id is played. Music and effects are muted until the first call of their
/// `Ensure...` function.
/// Sources are identified by a key: the source type, optionally followed by "_" and the caller's tag.
class BaseAudioManager : public Component {
 public:
  static constexpr const char* DefaultPlayerName = "default";
  static constexpr const char* MusicPlayerName = "music";
  static constexpr const char* OptionalTagSeparator = "_";
  /// Seconds between clearings of the buffers that prevent duplicate sounds.
  static constexpr float MixBufferClearDelay = 0.05f;

  DynamicPrefabLoader::PackList AvailablePacks;
  /// Templates of the sources' objects, by source type.
  SerializedPrefabDictionary AudioSourcePrefabs;
  std::unique_ptr<DynamicPrefabLoader> Loader;

  void Describe(Fields& fields) override;

  static BaseAudioManager* Instance() { return _instance.Get(); }
  /// Returns false if there is no sound with this id. options: index of the sound, for
  /// `AudioType::PickOneByNumber`.
  static bool PlayAudio(const std::string& audioID, const std::string& optionalTag = "",
                        std::optional<int> options = {});
  static bool PlayAudioOnOutsideSource(const std::string& audioID, AudioSource& source,
                                       std::optional<int> options = {});
  static void StopMusic(const std::string& audioID);
  /// Returns whether this music is the current one. For a series, only true during its first clip.
  static bool IsMusicOfTheMoment(const std::string& audioID);
  /// exceptions: keys of sources that keep playing.
  static void StopAllMusic(const std::vector<std::string>& exceptions = {});
  static void ClosePlayerWithUniqueTag(const std::string& tag);
  // The Ensure functions apply the player's settings.
  static void EnsureSoundFxAlignWithSetting();
  static void EnsureMusicAlignsWithSetting();
  static void MuteAnyGameSoundForVideoAdDisplay();
  static void UnMuteAnyGameSoundForVideoAdDisplay();
  static bool GetMuteSettingForType(const std::string& type);
  static void Debug_ReloadAll();

  AudioPiece* GetAudioPiece(const std::string& audioID) const;
  /// Creates the source on first use.
  AudioSource& GetPlayer(const std::string& key);
  /// Fades in the new clip and fades out the previous clip of this source. For a music source, the manager's
  /// other music sources are faded out, too. Without a clip, nothing is faded in.
  void StartMusicCrossFade(const std::shared_ptr<AudioClip>& nextClip, const std::string& key);
  /// delay: seconds of game time. 0 starts the clip immediately.
  void StartDelayPlayOfClip(AudioSource& source, const std::string& sourceType,
                            const std::shared_ptr<AudioClip>& clip, float delay);
  void CloseAudioSource(const std::string& key);
  /// Fades out all sources whose key contains this part, except those that are still fading in. Can be called
  /// repeatedly.
  void FadeOutPlayers(const std::string& keyPart);
  const OrderedMap<std::string, Handle<AudioSource>>& GetPlayers() const { return _players; }

  // Overridden by the game.
  virtual std::vector<std::string> GetRequiredAudioSources() const {
    return {DefaultPlayerName, MusicPlayerName};
  }
  virtual bool IsAudioSourceLooping(const std::string& key) const { return key == MusicPlayerName; }
  /// Returns whether sounds overlap instead of interrupting each other.
  virtual bool DoesSourcePlayOneShots(const std::string& sourceType) const {
    return sourceType.find(DefaultPlayerName) != sourceType.npos;
  }
  virtual bool IsStateActive(const std::vector<std::string>& states) const { return true; }
  virtual bool GetMusicSetting() const { return true; }
  virtual bool GetSoundFxSetting() const { return true; }

 protected:
  virtual bool WillLoadAsync() const { return true; }
  virtual bool WillUnloadAssets() const { return true; }
  virtual const char* GetClassName() const { return "BaseAudioManager"; }
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  /// A running change of a source's volume. Replaced by a later one for the same source.
  struct Fade {
    Handle<AudioSource> Source;
    float From = 0, To = 0;
    float Elapsed = 0;
  };

  void CreateLoader();
  AudioSource& AddPlayer(const std::string& key);
  AudioSource& AddLoopPlayer(const std::string& key);
  AudioSource& MakeAudioSource(const std::string& key);
  void PlayPiece(AudioPiece& piece, const std::string& key, AudioSource& source, std::optional<int> options);
  void FadeTo(AudioSource& source, float volume);
  void FadeOut(AudioSource& source);
  bool IsFading(const AudioSource& source) const;
  void StepFades();
  void StepDuck();
  void EndFade(const Fade& fade);
  void AlignMute(bool isMusic);

  static inline Handle<BaseAudioManager> _instance;
  OrderedMap<std::string, Handle<AudioSource>> _players;
  OrderedMap<std::string, AudioPiece::Buffer> _mixBuffer;
  /// Normal volumes, used for playback and fades.
  OrderedMap<std::string, float> _defaultMaxVolume;
  std::vector<Fade> _fades;
  /// Current factor for the music's volume, and the remaining time at a reduced volume.
  float _musicShare = 1, _duckSeconds = 0;
  bool _musicOnSetting = false, _soundFxOnSetting = false, _temporaryGameMute = false;
  float _mixBufferAge = 0;
  /// Counter for unique temporary keys of sources that are fading out.
  int _tempId = 0;
};
