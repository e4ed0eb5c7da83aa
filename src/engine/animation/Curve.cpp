/*
 * Evaluates curves as cubic Hermite segments between neighbouring keys, and converts the keys to
 * and from lists of numbers.
 */
#include "engine/animation/Curve.h"

#include <algorithm>

#include "framework/core/Fields.h"

// The tangents default to 0, so the curve is flat at both ends.
Curve Curve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue) {
  return Curve({{fromTime, fromValue}, {toTime, toValue}});
}

Curve Curve::Linear(float fromTime, float fromValue, float toTime, float toValue) {
  const float slope = toTime == fromTime ? 0 : (toValue - fromValue) / (toTime - fromTime);
  return Curve({{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}});
}

float Curve::Evaluate(float time) const {
  if (Keys.empty()) return 0;
  if (time <= Keys.front().Time) return Keys.front().Value;
  // The next key is strictly later than `time`, so `span` can't be 0. Of several keys at the same
  // time the last one becomes `a`, which makes a step.
  const auto next = std::find_if(Keys.begin(), Keys.end(), [&](const Key& key) { return key.Time > time; });
  if (next == Keys.end()) return Keys.back().Value;
  const Key& a = *(next - 1);
  const Key& b = *next;
  const float span = b.Time - a.Time;
  const float t = (time - a.Time) / span, t2 = t * t, t3 = t2 * t;
  // Tangents are slopes per unit of time, hence the factor `span`. From 0 to 1 with flat tangents,
  // t = 0.25 gives 0.15625.
  return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * span * a.OutTangent +
         (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * span * b.InTangent;
}

void VisitField(Fields& fields, Curve& curve) {
  std::vector<std::vector<float>> keys;
  if (fields.IsReading()) {
    fields.Visit(keys);
    curve.Keys.clear();
    for (std::vector<float>& key : keys) {
      // Missing tangents become 0: [1, 5] is read as 1, 5, 0, 0.
      key.resize(4);
      curve.Keys.push_back({key[0], key[1], key[2], key[3]});
    }
    // Evaluate needs ascending times. Stable, so that steps keep their direction.
    std::stable_sort(curve.Keys.begin(), curve.Keys.end(),
                     [](const Curve::Key& a, const Curve::Key& b) { return a.Time < b.Time; });
  } else {
    for (const Curve::Key& key : curve.Keys)
      keys.push_back({key.Time, key.Value, key.InTangent, key.OutTangent});
    fields.Visit(keys);
  }
}
