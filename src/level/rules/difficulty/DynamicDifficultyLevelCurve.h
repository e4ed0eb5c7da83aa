#pragma once

#include <vector>

#include "framework/core/Fields.h"
#include "framework/core/OrderedMap.h"

/// Values by the fraction of the moves played, from 0 to 1. Keys that nearly agree mean the same point.
class CurvePointMap : public OrderedMap<float, float> {
 public:
  using OrderedMap::OrderedMap;

  void AddOrModifyPoint(float fraction, float value);
  /// The key itself, else the first one nearer than the tolerance, else -1.
  float SearchForSimilarKey(float fraction, float tolerance) const;
  bool RemovePoint(float fraction);
  std::vector<float> GetKeysAsList() const { return Keys(); }
};

/// An object whose keys are the fractions as text.
void VisitField(Fields& fields, CurvePointMap& points);

/// How strongly the choice of new pieces is helped along in the course of a level.
class DynamicDifficultyLevelCurve : public Describable {
 public:
  DynamicDifficultyLevelCurve() : DynamicDifficultyLevelCurve(DefaultCurve()) {}
  explicit DynamicDifficultyLevelCurve(::CurvePointMap points) : CurvePointMap(std::move(points)) {}
  /// Helps most at the very start and the very end, and not at all in between.
  static ::CurvePointMap DefaultCurve();
  void Describe(Fields& fields) override { fields("CurvePointMap", CurvePointMap); }

  /// Between two points on the straight line; 0 without any.
  float GetCurveValueForProgressFraction(float progress) const;
  std::vector<float> GetAllProgressFractionsInOrder() const;
  ::CurvePointMap& GetCurvePointMapForEditorModification() { return CurvePointMap; }
  void OverrideMap(::CurvePointMap points) { CurvePointMap = std::move(points); }

  ::CurvePointMap CurvePointMap;
};
