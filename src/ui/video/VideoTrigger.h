#pragma once

#include "engine/core/EngineObject.h"

class AudioSource;
class VideoPlayer;

/// Hides a scene's canvas until the opening video has ended. Deactivated if the debug tools are on. Not used
/// by the shipped scenes.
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
