#pragma once

#include "engine/core/EngineObject.h"

class AudioSource;
class VideoPlayer;

/// A film at the start of a scene, whose screen appears after it. Developers don't wait for it.
class VideoTrigger : public Component {
 public:
  static constexpr const char* ClassName = "VideoTrigger";
  Handle<VideoPlayer> Player;
  /// What is shown after the film.
  Handle<EngineObject> CanvasParent;
  /// The film's sound, for players who want music.
  Handle<AudioSource> Audio;

  void Describe(Fields& fields) override;

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  void Finish();
};
