#pragma once

#include "meta/progress/LevelProgressProfile.h"

/// How far the player got through the boss levels of a gate.
class GateProgressProfile : public CopiedByValue<GateProgressProfile, NodeProgressProfile> {
 public:
  static constexpr const char* CLASS_ID = "progress_node_gate";
  static constexpr int MaxNumberLevels = 3;

  /// Won or skipped.
  int32_t NumberOfDefeatedLevels = 0;
  int32_t NumberOfSkippedLevels = 0;
  /// Always one slot for each level; null until the level is played.
  std::vector<std::shared_ptr<LevelProgressProfile>> LevelProgressInLocationOrder;

  GateProgressProfile() : CopiedByValue(CLASS_ID), LevelProgressInLocationOrder(MaxNumberLevels) {}
  /// The levels' own results don't count.
  bool HasSameValues(const GateProgressProfile& other) const {
    return NumberOfDefeatedLevels == other.NumberOfDefeatedLevels &&
           NumberOfSkippedLevels == other.NumberOfSkippedLevels;
  }
  void Describe(Fields& fields) override {
    NodeProgressProfile::Describe(fields);
    fields("NumberOfDefeatedLevels", NumberOfDefeatedLevels);
    fields("NumberOfSkippedLevels", NumberOfSkippedLevels);
    fields("LevelProgressInLocationOrder", LevelProgressInLocationOrder);
    // A file may hold fewer.
    LevelProgressInLocationOrder.resize(MaxNumberLevels);
  }

  bool RecordProgress(int indexOfLevelInNode, int stars, float score) override;
  bool DidComplete() const override { return NumberOfDefeatedLevels >= MaxNumberLevels; }
  bool DidPartiallyComplete() const override { return NumberOfDefeatedLevels > 0; }
  void ForceComplete() override { NumberOfDefeatedLevels = MaxNumberLevels; }
  /// The next level was paid for instead of won.
  void Skip() {
    ++NumberOfSkippedLevels;
    ++NumberOfDefeatedLevels;
  }
  int NumberOfWonLevels() const { return NumberOfDefeatedLevels - NumberOfSkippedLevels; }
  /// Counted from 1; null for any other number.
  std::shared_ptr<LevelProgressProfile> GetLevelProgress(int indexOfLevelInNode);
};
