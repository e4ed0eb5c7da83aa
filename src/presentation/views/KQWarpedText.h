#pragma once

#include "engine/animation/Curve.h"
#include "engine/core/Component.h"

class Label;

/// Bends the text of the label on its object along a curve when the object is shown. Text that changes later
/// stays straight until the object is shown again.
class KQWarpedText : public Component {
 public:
  static constexpr const char* ClassName = "KQWarpedText";
  /// Height above the baseline. The label covers the curve from 0 to 2/3, with its centre at 1/3.
  Curve VertexCurve{{{0, 0, 0, 0}, {0.25f, 2, 0, 0}, {0.5f, 0, 0, 0}, {0.75f, 2, 0, 0}, {1, 0, 0, 0}}};
  /// Factor for the height of the curve. Templates store a tenth of it.
  float CurveScale = 1;

  void Describe(Fields& fields) override;

 protected:
  void OnFirstFrame() override { CurveScale *= 10; }
  void OnEnable() override { _isDue = true; }
  /// Runs in OnLateFrame, because the label's text is set when the object is shown.
  void OnLateFrame() override {
    if (std::exchange(_isDue, false)) Warp();
  }

 private:
  void Warp();
  bool _isDue = false;
};
