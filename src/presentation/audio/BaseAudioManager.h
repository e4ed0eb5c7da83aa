#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/utilities/SerializedDictionary.h"
#include "presentation/audio/AudioPiece.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

/// Plays sounds and music by audio id, through the packs that designers fill. One lives at a time, across the
/// scenes; without one nothing sounds. All is muted until the first `Ensure...` calls.
///
/// Sources are known by a key: the source type of what they play, or that type, "_" and a caller's tag.
class BaseAudioManager : public Component {
 public:
  static constexpr const char* DefaultPlayerName = "default";
  static constexpr const char* MusicPlayerName = "music";
  static constexpr const char* OptionalTagSeparator = "_";
  /// An id sounds once on a source in this time.
  static constexpr float MixBufferClearDelay = 0.05f;

  DynamicPrefabLoader::PackList AvailablePacks;
  /// Objects with an `AudioSource`, by source type.
  SerializedPrefabDictionary AudioSourcePrefabs;
  std::unique_ptr<DynamicPrefabLoader> Loader;

  void Describe(Fields& fields) override;

  static BaseAudioManager* Instance() { return _instance.Get(); }
  /// False when nothing sounds by that id. The number chooses from a series.
  static bool PlayAudio(const std::string& audioID, const std::string& optionalTag = "",
                        std::optional<int> options = {});
  static bool PlayAudioOnOutsideSource(const std::string& audioID, AudioSource& source,
                                       std::optional<int> options = {});
  static void StopMusic(const std::string& audioID);
  /// It is the music that has come last.
  static bool IsMusicOfTheMoment(const std::string& audioID);
  /// But for these source keys.
  static void StopAllMusic(const std::vector<std::string>& exceptions = {});
  static void ClosePlayerWithUniqueTag(const std::string& tag);
  // Follow the player's settings.
  static void EnsureSoundFxAlignWithSetting();
  static void EnsureMusicAlignsWithSetting();
  static void MuteAnyGameSoundForVideoAdDisplay();
  static void UnMuteAnyGameSoundForVideoAdDisplay();
  static bool GetMuteSettingForType(const std::string& type);
  static void Debug_ReloadAll();

  AudioPiece* GetAudioPiece(const std::string& audioID) const;
  /// Made at its first use.
  AudioSource& GetPlayer(const std::string& key);
  /// Brings in the new clip and fades out all other music; without a clip all music.
  void StartMusicCrossFade(const std::shared_ptr<AudioClip>& nextClip, const std::string& key);
  /// After that many seconds of game time, at once for 0.
  void StartDelayPlayOfClip(AudioSource& source, const std::string& sourceType,
                            const std::shared_ptr<AudioClip>& clip, float delay);
  void CloseAudioSource(const std::string& key);
  /// Every source whose key has this part; may be called again while they fade.
  void FadeOutPlayers(const std::string& keyPart);
  const OrderedMap<std::string, Handle<AudioSource>>& GetPlayers() const { return _players; }

  // The rules of the game.
  virtual std::vector<std::string> GetRequiredAudioSources() const {
    return {DefaultPlayerName, MusicPlayerName};
  }
  virtual bool IsAudioSourceLooping(const std::string& key) const { return key == MusicPlayerName; }
  /// They sound over each other in place of cutting each other off.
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
  /// A running change of a source's volume. A later one for the same source takes its place.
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
  /// What plays and fades return to.
  OrderedMap<std::string, float> _defaultMaxVolume;
  std::vector<Fade> _fades;
  /// How much of its volume music has, and for how long something big drowns it.
  float _musicShare = 1, _duckSeconds = 0;
  bool _musicOnSetting = false, _soundFxOnSetting = false, _temporaryGameMute = false;
  float _mixBufferAge = 0;
  /// Counts the changes of music.
  int _tempId = 0;
};
