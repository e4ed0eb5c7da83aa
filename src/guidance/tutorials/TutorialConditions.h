#pragma once

#include "guidance/tutorials/TutorialTriggerExecutionData.h"

/// Conditions for tutorials in a level. A tutorial with such conditions never starts in a level that was
/// already won.
class LevelTutorialConditions : public Describable {
 public:
  bool ShowOncePerLevel = false;
  std::string InGame_PlayerMustHaveBoosterId;
  /// Below 1: no condition.
  int32_t MinimumCountLevelFailuresAtWhichToTrigger = 0;
  /// Below 1: no condition.
  int32_t NumberMovesLeftAtWhichToTrigger = 0;

  void Describe(Fields& fields) override;
  /// level is null outside levels.
  bool AreConditionsMetForTrigger(const std::string& idea,
                                  const LevelConditionalTriggerDeterminationData* level) const;
};

/// Conditions for starting a tutorial.
class ConditionalTutorialTriggerOptions : public Describable {
 public:
  bool ShowOnlyOnceEver = false;
  std::string PreGame_PlayerMustHaveBoosterId;
  std::optional<LevelTutorialConditions> OptionalLevelConditions;

  // For editors.
  void SetToAlwaysShow() { SetHowOften(false, false); }
  void SetShowOnlyOnceEver() { SetHowOften(true, false); }
  void SetShowOncePerLevel() { SetHowOften(false, true); }

  void Describe(Fields& fields) override;
  bool AreConditionsMetForTrigger(const std::string& idea,
                                  const LevelConditionalTriggerDeterminationData* level) const;

 private:
  void SetHowOften(bool onceEver, bool oncePerLevel) {
    ShowOnlyOnceEver = onceEver;
    if (oncePerLevel && !OptionalLevelConditions) OptionalLevelConditions.emplace();
    if (OptionalLevelConditions) OptionalLevelConditions->ShowOncePerLevel = oncePerLevel;
  }
};
