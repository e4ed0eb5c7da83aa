#pragma once

#include <memory>
#include <string>

#include "engine/widgets/UiImage.h"
#include "framework/core/Signal.h"

class Engine;
class VideoDecoder;

/// A video without sound: "videos/<name>.ivf", encoded with VP9.
class VideoClip : public Resource {
 public:
  /// Opens the file and decodes the first frame in the background, so that the next player starts without
  /// delay.
  void Prepare();

 private:
  friend class VideoPlayer;
  std::string _file;
  std::shared_ptr<VideoDecoder> _prepared;
};

/// Plays a video in its rectangle, from the start each time it is shown. Keeps the last frame at the end.
class VideoPlayer : public UiImage {
 public:
  static constexpr const char* ClassName = "VideoPlayer";
  std::shared_ptr<VideoClip> Film;
  /// Keeps the current frame.
  bool IsPaused = false;
  /// Sent at the end, and also if the video is missing or invalid.
  Signal<> Finished;

  /// Adds video support to the engine.
  static void Install(Engine& engine);

  void Describe(Fields& fields) override;

 protected:
  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;

 private:
  /// Returns false after the end.
  bool ShowFrame();

  std::shared_ptr<VideoDecoder> _decoder;
  double _time = 0;
  bool _hasFinished = false;
};
