#pragma once

#include <vector>

#include "framework/core/Fields.h"

/// A value over time through keys with tangents. Before the first and after the last key it stays.
class Curve : public Describable {
 public:
  struct Key : Describable {
    float Time = 0, Value = 0, InTangent = 0, OutTangent = 0;
    Key() = default;
    Key(float time, float value, float in = 0, float out = 0)
        : Time(time), Value(value), InTangent(in), OutTangent(out) {}
    void Describe(Fields& fields) override;
  };
  std::vector<Key> Keys;

  Curve() = default;
  explicit Curve(std::vector<Key> keys) : Keys(std::move(keys)) {}
  static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);
  static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
  float Evaluate(float time) const;
  void Describe(Fields& fields) override;
};
