#pragma once

#include <memory>
#include <string>

#include "engine/widgets/UiImage.h"
#include "framework/core/Signal.h"

class Engine;

/// A film without its sound: "videos/<name>.ivf", with VP9 pictures.
class VideoClip : public Resource {
 public:
  std::string Bytes;
};

/// Shows a film in its rectangle, from the start on every showing, and then keeps its last picture.
class VideoPlayer : public UiImage {
 public:
  static constexpr const char* ClassName = "VideoPlayer";
  std::shared_ptr<VideoClip> Film;
  /// Holds the picture that is shown.
  bool IsPaused = false;
  /// At the film's end; also when there is no film, or a broken one.
  Signal<> Finished;

  /// Teaches the engine films.
  static void Install(Engine& engine);

  void Describe(Fields& fields) override;
  VideoPlayer();
  ~VideoPlayer() override;

 protected:
  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;

 private:
  class Decoder;
  std::unique_ptr<Decoder> _decoder;
  double _time = 0;
  bool _hasFinished = false;
};
