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

/// Carries the voices of all sources to the sound card. How long something plays follows the engine's time,
/// so that a game without a sound card, or one that runs faster than real time, behaves the same but for the
/// silence.
class AudioOutput : public EngineService {
 public:
  /// Gives the engine its sound: this service, the clips and the source.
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
    int Channel = -1;  // -1: unheard
    /// Not before its clip is decoded.
    bool HasStarted = false;
    /// How far a loop has come, in bytes. The sound card's thread counts.
    std::unique_ptr<std::atomic<size_t>> Played = {};
    /// What it plays when that doesn't begin with its clip's beginning.
    std::shared_ptr<void> Turned = {};
  };
  std::shared_ptr<AudioClip> Load(const std::string& name);
  void SetUpMixer();
  void OpenAgain();
  void Start(Voice& voice);
  void StartLoop(Voice& voice, const Voice* leader);
  /// Null for a voice that follows none.
  const Voice* LeaderOf(const Voice& voice) const;
  bool HasEnded(const Voice& voice) const;
  void ApplyVolume(const Voice& voice) const;
  void End(Voice& voice);

  Engine& _engine;
  /// Makes effects ready before they are played. Only where they are heard.
  std::unique_ptr<BackgroundThreadRunner> _decoder;
  bool _isOpen = false;
  bool _isHeard = false;
  /// SDL's name of the driver that is heard.
  std::string _driver;
  /// The device has gone. Set by SDL, on any thread.
  std::atomic<bool> _isLost = false;
  std::chrono::steady_clock::time_point _nextAttempt;
  /// The sound card's thread runs it.
  Limiter _limiter;
  std::atomic<size_t> _mixedParts = 0;
  std::vector<Voice> _voices;
  /// Held until they are decoded: letting go of one earlier would wait for it.
  std::vector<std::shared_ptr<const AudioClip::Sound>> _decoding;
};
