#pragma once

#include "engine/core/EngineObject.h"

class AudioSource;
class VideoPlayer;

/// Plays a video when a scene starts, then shows the scene's canvas. Skipped while debug tools are on.
class VideoTrigger : public Component {
 public:
  static constexpr const char* ClassName = "VideoTrigger";
  Handle<VideoPlayer> Player;
  /// Shown after the video.
  Handle<EngineObject> CanvasParent;
  /// Sound of the video, for players with music enabled.
  Handle<AudioSource> Audio;

  void Describe(Fields& fields) override;

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  void Finish();
};
