#pragma once

#include "meta/progress/Prerequisite.h"

/// The player is connected to the social network. With `Negative` the condition is never met.
class FBConnectedPrereq : public CopiedByValue<FBConnectedPrereq, NegateablePrerequisite> {
 public:
  static constexpr const char* CLASS_ID = "FBConnectedPrereq";
  explicit FBConnectedPrereq(bool negative = false) : CopiedByValue(CLASS_ID, negative) {}
  bool Evaluate() const override;
};

/// The selected level is within a range. World and node are compared separately.
class IsInLevelPrereq : public CopiedByValue<IsInLevelPrereq, Prerequisite> {
 public:
  static constexpr const char* CLASS_ID = "IsInLevelPrereq";
  /// Exported `LevelLocation`, for example "main_3_12_1".
  std::string LevelIdMin;
  /// Empty: the same as LevelIdMin.
  std::string LevelIdMax;

  explicit IsInLevelPrereq(std::string min = "", std::string max = "")
      : CopiedByValue(CLASS_ID), LevelIdMin(std::move(min)), LevelIdMax(std::move(max)) {}
  std::string LocalizedDescriptionKey() const override { return "IS_IN_LEVEL_RANGE"; }
  bool Evaluate() const override;
  void Describe(Fields& fields) override;
};

/// The selected level has this mode.
class LevelModePrereq : public CopiedByValue<LevelModePrereq, Prerequisite> {
 public:
  static constexpr const char* CLASS_ID = "LevelModePrereq";
  std::string LevelMode;

  explicit LevelModePrereq(std::string mode = "") : CopiedByValue(CLASS_ID), LevelMode(std::move(mode)) {}
  bool Evaluate() const override;
  void Describe(Fields& fields) override;
};
