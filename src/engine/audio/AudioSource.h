#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/core/Component.h"

/// Plays sounds: one clip of its own, and any number of one-shots over it. Silent while its object is
/// inactive; ends with it. The fields may change while it plays.
class AudioSource : public Component {
 public:
  static constexpr const char* ClassName = "AudioSource";

  std::shared_ptr<AudioClip> Clip;
  float Volume = 1;
  bool IsLooping = false;
  bool IsMuted = false;
  /// A loop that this one fits: it begins with that one, or in the midst of it where the two belong together.
  Handle<AudioSource> InStepWith;

  /// The clip from its start.
  void Play();
  /// Once, over whatever plays. Does not count as playing.
  void PlayOneShot(std::shared_ptr<AudioClip> clip, float volume = 1);
  /// The clip and the one-shots.
  void Stop();
  bool IsPlaying() const;

  void Describe(Fields& fields) override;

 protected:
  void OnDisable() override { Stop(); }
};
