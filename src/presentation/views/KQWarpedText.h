#pragma once

#include "engine/animation/Curve.h"
#include "engine/core/Component.h"

class Label;

/// Bends the text of its object's label along a curve, on every showing. Another text is bent the next time.
class KQWarpedText : public Component {
 public:
  static constexpr const char* ClassName = "KQWarpedText";
  /// The height over the line. The middle of the label lies at a third of the curve, its right end at two.
  Curve VertexCurve{{{0, 0, 0, 0}, {0.25f, 2, 0, 0}, {0.5f, 0, 0, 0}, {0.75f, 2, 0, 0}, {1, 0, 0, 0}}};
  /// In tens of units.
  float CurveScale = 1;

  void Describe(Fields& fields) override;

 protected:
  void OnFirstFrame() override { CurveScale *= 10; }
  void OnEnable() override { _isDue = true; }
  /// By then the label has the text of this showing.
  void OnLateFrame() override {
    if (std::exchange(_isDue, false)) Warp();
  }

 private:
  void Warp();
  bool _isDue = false;
};
