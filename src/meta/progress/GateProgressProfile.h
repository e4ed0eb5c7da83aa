#pragma once

#include "meta/progress/LevelProgressProfile.h"

/// The player's progress in the boss levels of a gate.
class GateProgressProfile : public CopiedByValue<GateProgressProfile, NodeProgressProfile> {
 public:
  static constexpr const char* CLASS_ID = "progress_node_gate";
  static constexpr int MaxNumberLevels = 3;

  /// Number of levels won or skipped.
  int32_t NumberOfDefeatedLevels = 0;
  int32_t NumberOfSkippedLevels = 0;
  /// Results by level. An entry is null until `GetLevelProgress` is first called for its level.
  std::vector<std::shared_ptr<LevelProgressProfile>> LevelProgressInLocationOrder;

  GateProgressProfile() : CopiedByValue(CLASS_ID), LevelProgressInLocationOrder(MaxNumberLevels) {}
  /// Ignores the results of single levels.
  bool HasSameValues(const GateProgressProfile& other) const {
    return NumberOfDefeatedLevels == other.NumberOfDefeatedLevels &&
           NumberOfSkippedLevels == other.NumberOfSkippedLevels;
  }
  void Describe(Fields& fields) override {
    NodeProgressProfile::Describe(fields);
    fields("NumberOfDefeatedLevels", NumberOfDefeatedLevels);
    fields("NumberOfSkippedLevels", NumberOfSkippedLevels);
    fields("LevelProgressInLocationOrder", LevelProgressInLocationOrder);
    // The file may contain fewer entries.
    LevelProgressInLocationOrder.resize(MaxNumberLevels);
  }

  bool RecordProgress(int indexOfLevelInNode, int stars, float score) override;
  bool DidComplete() const override { return NumberOfDefeatedLevels >= MaxNumberLevels; }
  bool DidPartiallyComplete() const override { return NumberOfDefeatedLevels > 0; }
  void ForceComplete() override { NumberOfDefeatedLevels = MaxNumberLevels; }
  /// Counts the next level as completed after a payment.
  void Skip() {
    ++NumberOfSkippedLevels;
    ++NumberOfDefeatedLevels;
  }
  int NumberOfWonLevels() const { return NumberOfDefeatedLevels - NumberOfSkippedLevels; }
  /// indexOfLevelInNode: 1 to `MaxNumberLevels`. Returns null for other numbers.
  std::shared_ptr<LevelProgressProfile> GetLevelProgress(int indexOfLevelInNode);
};
