#pragma once

#include <vector>

#include "engine/widgets/Canvas.h"

/// Aligns canvases with the main camera when this component is enabled. Not used by the game.
class MainCameraAttacher : public Component {
 public:
  static constexpr const char* ClassName = "MainCameraAttacher";
  std::vector<Handle<Canvas>> Canvases;

  void Describe(Fields& fields) override { fields("Canvases", Canvases); }

 protected:
  void OnEnable() override {
    for (const auto& canvas : Canvases) {
      if (canvas) canvas->Fit();
    }
  }
};
