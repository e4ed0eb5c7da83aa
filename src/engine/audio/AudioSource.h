#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/core/Component.h"

/// Plays a clip, and one-shot sounds in addition. Deactivating its object stops them. `Volume` and `IsMuted`
/// can be changed during playback.
class AudioSource : public Component {
 public:
  static constexpr const char* ClassName = "AudioSource";

  std::shared_ptr<AudioClip> Clip;
  float Volume = 1;
  bool IsLooping = false;
  bool IsMuted = false;
  /// Another looping source to synchronise with. If it is playing, this loop starts at the same position. If
  /// its clip is still being decoded, this loop waits for it.
  Handle<AudioSource> InStepWith;

  /// Starts the clip, or restarts it if it is playing.
  void Play();
  /// Plays the clip once, in addition to other sounds. IsPlaying ignores it.
  void PlayOneShot(std::shared_ptr<AudioClip> clip, float volume = 1);
  /// Stops the clip and the one-shot sounds.
  void Stop();
  bool IsPlaying() const;

  void Describe(Fields& fields) override;

 protected:
  void OnDisable() override { Stop(); }
};
