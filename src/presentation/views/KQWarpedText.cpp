/*
 * Moves and turns each visible letter as a rigid shape, so that it stands on the curve and follows
 * its slope.
 */
#include "presentation/views/KQWarpedText.h"

#include <cmath>

#include "engine/core/EngineObject.h"
#include "engine/widgets/Label.h"

namespace {
constexpr float StepForSlope = 0.0001f;
}

void KQWarpedText::Describe(Fields& fields) {
  fields("VertexCurve", VertexCurve);
  fields("CurveScale", CurveScale);
}

void KQWarpedText::Warp() {
  auto* label = GetComponent<Label>();
  if (!label) return;
  const float width = GetRect()->Size().X, left = -width / 2, range = width * 1.5f;
  // A width of zero would make the division by range below invalid.
  if (width <= 0) return;
  for (TextLayout::Letter& letter : label->Letters()) {
    if (!letter.IsVisible) continue;
    const Vec2 foot{(letter.Corners[0].X + letter.Corners[2].X) / 2, letter.Baseline};
    // With a width of 300, range is 450: a letter at x = 0 gives 150 / 450 = 1/3.
    const float place = (foot.X - left) / range;
    const float height = VertexCurve.Evaluate(place) * CurveScale;
    const float next = VertexCurve.Evaluate(place + StepForSlope) * CurveScale;
    // Slope from two close points on the curve; the step is converted to the label's units to
    // match the heights.
    const float angle = std::atan2(next - height, range * StepForSlope);
    const float cos = std::cos(angle), sin = std::sin(angle);
    for (Vec2& corner : letter.Corners) {
      const Vec2 from = corner - foot;
      // Rotates the corner about the letter's foot on the baseline, then lifts it.
      corner = foot + Vec2{from.X * cos - from.Y * sin, from.X * sin + from.Y * cos + height};
    }
  }
}
