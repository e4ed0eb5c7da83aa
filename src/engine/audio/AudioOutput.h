#pragma once

#include <atomic>
#include <chrono>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/audio/Limiter.h"
#include "engine/core/EngineService.h"
#include "engine/core/Handle.h"

class BackgroundThreadRunner;
class Engine;

/// Plays the voices of all sources on the sound card. Durations are measured in engine time, so the game
/// behaves the same without a sound card, or when it runs faster than real time.
class AudioOutput : public EngineService {
 public:
  /// Adds sound to the engine: this service, clips and sources.
  static AudioOutput& Install(Engine& engine);

  explicit AudioOutput(Engine& engine);
  ~AudioOutput() override;

  void Play(AudioSource& source, std::shared_ptr<AudioClip> clip, float volume, bool isOneShot);
  void Stop(const AudioSource& source, bool withOneShots = true);
  bool IsPlaying(const AudioSource& source) const;

  void OnDraw() override;
  void OnPause(bool isPaused) override;

 private:
  struct Voice {
    Handle<AudioSource> Source;
    std::shared_ptr<AudioClip> Clip;
    std::shared_ptr<const AudioClip::Sound> Sound;
    float Volume = 1;
    bool IsOneShot = false;
    double Start = 0;
    int Channel = -1;  // -1: not audible
    /// False while the sound is being decoded, or while the loop that it follows hasn't started.
    bool HasStarted = false;
    /// Playback position of a loop in bytes, including completed repetitions. Updated on the audio thread.
    std::unique_ptr<std::atomic<size_t>> Played = {};
    /// Copy of the voice's samples, rotated to the playback position of the loop it is synchronised with.
    /// Otherwise null.
    std::shared_ptr<void> Turned = {};
  };
  std::shared_ptr<AudioClip> Load(const std::string& name);
  void SetUpMixer();
  void OpenAgain();
  void Start(Voice& voice);
  void StartLoop(Voice& voice, const Voice* leader);
  /// Returns the voice with which this one is synchronised, or null.
  const Voice* LeaderOf(const Voice& voice) const;
  bool HasEnded(const Voice& voice) const;
  void ApplyVolume(const Voice& voice) const;
  void End(Voice& voice);

  Engine& _engine;
  /// Decodes effects in advance. Null if the game started without audible sound.
  std::unique_ptr<BackgroundThreadRunner> _decoder;
  bool _isOpen = false;
  bool _isAudible = false;
  /// SDL's name of the audible driver.
  std::string _driver;
  /// The sound device was removed. Set by SDL on any thread.
  std::atomic<bool> _isLost = false;
  std::chrono::steady_clock::time_point _nextAttempt;
  /// Runs on the audio thread.
  Limiter _limiter;
  std::atomic<size_t> _mixedParts = 0;
  std::vector<Voice> _voices;
  /// Keeps the futures until decoding is complete: destroying one earlier would block.
  std::vector<std::shared_ptr<const AudioClip::Sound>> _decoding;
};
