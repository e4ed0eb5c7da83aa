/*
 * Holds the best score and stars of one level, where a single star means completed. A new field
 * must be added to both `HasSameValues` and `Describe`, or changes to it would go unnoticed or
 * unsaved.
 */
#pragma once

#include "meta/progress/NodeProgressProfile.h"

/// Best results in a level.
class LevelProgressProfile : public CopiedByValue<LevelProgressProfile, NodeProgressProfile> {
 public:
  static constexpr const char* CLASS_ID = "progress_node_level";

  /// 0 until the first win.
  int32_t Score = 0;
  int32_t NumberOfStars = 0;

  LevelProgressProfile() : CopiedByValue(CLASS_ID) {}
  bool HasSameValues(const LevelProgressProfile& other) const {
    return Score == other.Score && NumberOfStars == other.NumberOfStars;
  }
  void Describe(Fields& fields) override {
    NodeProgressProfile::Describe(fields);
    fields("Score", Score);
    fields("NumberOfStars", NumberOfStars);
  }

  bool RecordProgress(int indexOfLevelInNode, int stars, float score) override;
  bool DidComplete() const override { return NumberOfStars > 0; }
  void ForceComplete() override {
    // Not 0, which would mean that the level was never won.
    Score = 1;
    NumberOfStars = 3;
  }
  // Removing the stars also makes `DidComplete` return false again.
  void ClearProgress() { Score = NumberOfStars = 0; }
};
