#pragma once

#include "guidance/tutorials/TutorialTriggerExecutionData.h"

/// What must hold of the level before a tutorial starts there. It never starts in a level that was won.
class LevelTutorialConditions : public Describable {
 public:
  bool ShowOncePerLevel = false;
  std::string InGame_PlayerMustHaveBoosterId;
  /// Below 1: however often the player has lost.
  int32_t MinimumCountLevelFailuresAtWhichToTrigger = 0;
  /// Below 1: however many are left.
  int32_t NumberMovesLeftAtWhichToTrigger = 0;

  void Describe(Fields& fields) override;
  /// Null level data: outside levels.
  bool AreConditionsMetForTrigger(const std::string& idea,
                                  const LevelConditionalTriggerDeterminationData* level) const;
};

/// What must hold before a tutorial starts.
class ConditionalTutorialTriggerOptions : public Describable {
 public:
  bool ShowOnlyOnceEver = false;
  std::string PreGame_PlayerMustHaveBoosterId;
  std::optional<LevelTutorialConditions> OptionalLevelConditions;

  // For authors.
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
