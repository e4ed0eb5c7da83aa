#pragma once

#include <vector>

#include "engine/widgets/Canvas.h"

/// Aligns canvases with the main camera as soon as it is active, so that they are in place during the first
/// frame. Otherwise they would follow the camera only from the end of that frame.
class MainCameraAttacher : public Component {
 public:
  static constexpr const char* ClassName = "MainCameraAttacher";
  std::vector<Handle<Canvas>> Canvases;

  void Describe(Fields& fields) override { fields("Canvases", Canvases); }

 protected:
  /// Runs in OnEnable, because the scene's camera isn't active yet in OnCreate.
  void OnEnable() override {
    for (const auto& canvas : Canvases) {
      if (canvas) canvas->Fit();
    }
  }
};
