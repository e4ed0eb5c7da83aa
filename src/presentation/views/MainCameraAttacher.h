#pragma once

#include <vector>

#include "engine/widgets/Canvas.h"

/// Places canvases before the main camera as soon as it shows the scene, so that the first frame's work finds
/// them there. By themselves they follow it only from the end of that frame.
class MainCameraAttacher : public Component {
 public:
  static constexpr const char* ClassName = "MainCameraAttacher";
  std::vector<Handle<Canvas>> Canvases;

  void Describe(Fields& fields) override { fields("Canvases", Canvases); }

 protected:
  /// At creation the scene's camera doesn't run yet.
  void OnEnable() override {
    for (const auto& canvas : Canvases) {
      if (canvas) canvas->Fit();
    }
  }
};
