#pragma once

#include <utility>
#include <vector>

class Fields;

/// A curve through keys with tangents. Constant before the first and after the last key. In data it is a list
/// of keys: [time, value] or [time, value, tangent in, tangent out].
class Curve {
 public:
  struct Key {
    float Time = 0, Value = 0, InTangent = 0, OutTangent = 0;
  };
  std::vector<Key> Keys;

  Curve() = default;
  explicit Curve(std::vector<Key> keys) : Keys(std::move(keys)) {}
  static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);
  static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
  float Evaluate(float time) const;
  bool IsEmpty() const { return Keys.empty(); }
};

void VisitField(Fields& fields, Curve& curve);
