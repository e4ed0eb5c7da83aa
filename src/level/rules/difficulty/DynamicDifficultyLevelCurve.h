#pragma once

#include <vector>

#include "framework/core/Fields.h"
#include "framework/core/OrderedMap.h"

/// Values by fraction of the moves played, from 0 to 1. AddOrModifyPoint and RemovePoint treat nearly equal
/// keys as the same point.
class CurvePointMap : public OrderedMap<float, float> {
 public:
  using OrderedMap::OrderedMap;

  void AddOrModifyPoint(float fraction, float value);
  /// Returns the exact key, or else the first one within the tolerance, or else -1.
  float SearchForSimilarKey(float fraction, float tolerance) const;
  bool RemovePoint(float fraction);
  std::vector<float> GetKeysAsList() const { return Keys(); }
};

/// Stored as a JSON object: {"<progress fraction>": <strength>}.
void VisitField(Fields& fields, CurvePointMap& points);

/// Strength of the difficulty adjustment during a level.
class DynamicDifficultyLevelCurve : public Describable {
 public:
  DynamicDifficultyLevelCurve() : DynamicDifficultyLevelCurve(DefaultCurve()) {}
  explicit DynamicDifficultyLevelCurve(::CurvePointMap points) : CurvePointMap(std::move(points)) {}
  /// High at the start and the end, zero in the middle.
  static ::CurvePointMap DefaultCurve();
  void Describe(Fields& fields) override { fields("CurvePointMap", CurvePointMap); }

  /// Interpolates linearly between the points. Returns 0 if there are none, and at 0 and 1 also if there is
  /// no point exactly there.
  float GetCurveValueForProgressFraction(float progress) const;
  std::vector<float> GetAllProgressFractionsInOrder() const;
  ::CurvePointMap& GetCurvePointMapForEditorModification() { return CurvePointMap; }
  void OverrideMap(::CurvePointMap points) { CurvePointMap = std::move(points); }

  ::CurvePointMap CurvePointMap;
};
