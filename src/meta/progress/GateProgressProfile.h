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
  void Describe(Fields& fields) override {
    NodeProgressProfile::Describe(fields);
    fields("NumberOfDefeatedLevels", NumberOfDefeatedLevels);
    fields("NumberOfSkippedLevels", NumberOfSkippedLevels);
    fields("LevelProgressInLocationOrder", LevelProgressInLocationOrder);
    // A file may hold fewer.
    LevelProgressInLocationOrder.resize(MaxNumberLevels);
  }
};
