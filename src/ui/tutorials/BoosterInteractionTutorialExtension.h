/*
 * Declares a tutorial step that highlights a booster and can have the player select it. The public
 * fields are its settings, and Start picks the handler that applies them.
 */
#pragma once

#include "guidance/tutorials/TutorialExtension.h"

/// Lets the player select a booster, before or during a level.
class BoosterInteractionTutorialExtension
    : public CopiedByValue<BoosterInteractionTutorialExtension, PointerInteractiveTutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "BoosterInteractionTutorialExtension";

  // One booster id, from either the pre-game or the mid-game list.
  std::string InGameBoostersActive;
  /// If false, the booster is only highlighted.
  bool DoesAllowSelection = true;
  bool OverrideToShowcaseAllInGameBoosters = false;
  // Used only when a single mid-game booster is highlighted.
  float BoosterShowCasePadding = 1.2f;

  BoosterInteractionTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Booster Interactions"; }
  void Describe(Fields& fields) override;
  bool IsMidGameBooster() const { return _isMidGameBooster; }

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;

 private:
  void HandlePreGameBooster(TutorialTriggerExecutionData& request, Action done);
  void HandleMidGameBooster(Action done);

  // Set by Start, and false before that.
  bool _isMidGameBooster = false;
};
