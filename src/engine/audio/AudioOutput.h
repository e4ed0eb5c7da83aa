#pragma once

#include <atomic>
#include <chrono>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/audio/Limiter.h"
#include "engine/core/EngineService.h"
#include "engine/core/Handle.h"
#include "framework/core/Signal.h"

class BackgroundThreadRunner;
class Engine;
struct Mix_Chunk;

/// Plays the voices of all sources on the sound card. Durations are measured in engine time, so the game
/// behaves the same without a sound card, or when it runs faster than real time.
class AudioOutput : public EngineService {
 public:
  /// Adds sound to the engine: this service, clips and sources.
  static AudioOutput& Install(Engine& engine);

  explicit AudioOutput(Engine& engine);
  ~AudioOutput() override;

  /// Decodes a long sound in advance, so that it starts without delay within the next 20 seconds.
  void Prepare(const AudioClip& clip);
  void Play(AudioSource& source, std::shared_ptr<AudioClip> clip, float volume, bool isOneShot);
  void Stop(const AudioSource& source, bool withOneShots = true);
  bool IsPlaying(const AudioSource& source) const;

  void OnDraw() override;
  void OnPause(bool isPaused) override;
  /// Less than 1 while the limiter reduces the volume.
  float GetLimiterLevel() const { return _limiter.GetLevel(); }

 private:
  /// State of a voice's channel, shared with the audio thread.
  struct Playback {
    std::atomic<float> Volume = 0;
    /// Approaches `Volume`, since a sudden change is audible as a click. Updated on the audio thread.
    std::atomic<float> CurrentVolume = 0;
    /// Playback position of a loop in bytes, including completed repetitions. Updated on the audio thread.
    std::atomic<size_t> Played = 0;
  };
  struct Voice {
    /// Null after the source was stopped or destroyed: the voice fades out.
    Handle<AudioSource> Source;
    std::shared_ptr<AudioClip> Clip;
    std::shared_ptr<const AudioClip::Sound> Sound;
    float Volume = 1;
    bool IsOneShot = false, IsLoop = false;
    double Start = 0;
    int Channel = -1;  // -1: not audible
    /// False while the sound is being decoded, or while the loop that it follows hasn't started.
    bool HasStarted = false;
    std::unique_ptr<Playback> State = std::make_unique<Playback>();
    /// The samples of a voice that doesn't start at the beginning of its sound. Otherwise null.
    std::shared_ptr<Mix_Chunk> Excerpt = {};
  };
  struct PreparedSound {
    std::shared_ptr<const AudioClip::Sound> Sound;
    double End;
  };
  std::shared_ptr<AudioClip> Load(const std::string& name);
  void SetUpMixer();
  void OpenAgain();
  void Start(Voice& voice);
  void StartInStep(Voice& voice, const Voice& leader);
  /// Plays the rest of a long sound, such as a piece of a level's music, after the device was opened again.
  void Continue(Voice& voice);
  /// Plays the samples on a free channel. Returns false if all 32 channels are busy.
  bool PlaySamples(Voice& voice, Mix_Chunk* samples);
  static void Process(int channel, void* samples, int size, void* playback);
  /// Returns the voice with which this one is synchronised, or null.
  const Voice* LeaderOf(const Voice& voice) const;
  bool HasEnded(const Voice& voice) const;
  void ApplyVolume(const Voice& voice) const;

  Engine& _engine;
  /// Decodes effects in advance. Null if the game started without audible sound.
  std::unique_ptr<BackgroundThreadRunner> _decoder;
  bool _isOpen = false;
  bool _isAudible = false;
  /// SDL's name of the audible driver. Empty until there is one.
  std::string _driver;
  /// The sound device was removed, or there may be a first one. Set by SDL on any thread.
  std::atomic<bool> _isLost = false;
  std::chrono::steady_clock::time_point _nextAttempt;
  /// Runs on the audio thread.
  Limiter _limiter;
  std::atomic<size_t> _mixedParts = 0;
  Subscription _sceneChange;
  std::vector<Voice> _voices;
  std::vector<PreparedSound> _prepared;
  /// Keeps the futures until decoding is complete: destroying one earlier would block.
  std::vector<std::shared_ptr<const AudioClip::Sound>> _decoding;
};
