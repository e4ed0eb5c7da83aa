#pragma once

#include "guidance/narrative/NarrativeViewManager.h"
#include "guidance/tutorials/ITutorialViewManager.h"
#include "guidance/tutorials/TutorialOverlayController.h"
#include "guidance/tutorials/TutorialSequence.h"

/// Starts tutorials on request and plays them, one at a time.
class TutorialViewManager : public NarrativeViewManager<ITutorialViewManager> {
 public:
  static constexpr const char* ClassName = "TutorialViewManager";
  /// Suffix of a concept's key in `PlayerData::TutorialProgress`.
  static constexpr const char* TUTORIAL_COMPLETED_MAP_KEY = "Map-Scene-Tutorial";

  Handle<::TutorialOverlayController> TutorialOverlayController;

  void Describe(Fields& fields) override;

  /// Returns null in scenes without tutorials.
  static TutorialViewManager* Instance() { return _instance.Get(); }
  static bool WillTriggerTutorial(const std::string& triggerPoint, const std::string& idea,
                                  const LevelConditionalTriggerDeterminationData* level = nullptr);
  /// Returns false if no tutorial was started; the caller then continues normally. Never interrupts a running
  /// tutorial.
  static bool AttemptToTriggerTutorial(TutorialTriggerExecutionData request);
  static bool AttemptToTriggerTutorial(const std::shared_ptr<LevelTutorialTriggerExecutionData>& request);
  static bool IsActive();
  /// Ends the running tutorial and restores everything that it had disabled.
  static void ForceQuitTutorial();

  static bool HasSeenLimitedToOneTimeTutorial(const std::string& idea);
  static void MarkSeeOnlyOnceTutorialAsComplete(const std::string& idea);
  // level: an exported `LevelLocation`.
  static bool HasSeenOncePerLevelTutorial(const std::string& idea, const std::string& level);
  static void MarkOncePerLevelTutorialAsComplete(const std::string& idea, const std::string& level);

  /// Returns null if no tutorial is active.
  std::shared_ptr<TutorialStep> GetActiveStep() const;
  std::shared_ptr<TutorialSequence> GetActiveTutorialSequence() const;

  ::TutorialOverlayController* GetOverlayController() const override;
  ITutorialLevelInteraction* GetLevelInteractions() const override { return _level.Get(); }
  std::string GetActiveConcept() const override;
  IEmphasisComponentDisplay* GetEmphasisComponentDisplay() const override;
  void WaitOnUpdatePackageType(const std::string& className, Action action) override;
  TutorialDirectivePopup* ShowDirectivePopup(const ChatViewData& chat, Action onOpened,
                                             const AdvancePlacement& placement) override;
  void CloseTutorialDirectivePopup() override;
  void EnsureTutorialOverlayRelationToPopups(bool isInFront) override;
  void MarkActiveSeeOnlyOnceTutorialAsComplete() override;
  Button* ShowExitConditionButton(Action onPress, const LocalizedText& text,
                                  const AdvancePlacement& placement) override;
  void CloseExitConditionButton() override;
  void RespondToSequenceIsDone(const ActiveSequencePtr& sequence) override;
  void CleanUpFromSequence(const ActiveSequencePtr& sequence) override;

 protected:
  void OnCreate() override;

 private:
  static bool Attempt(const std::shared_ptr<TutorialTriggerExecutionData>& request);
  void AttachLevelHud(const TutorialTriggerExecutionData& request);
  void RunTutorialSequence(std::shared_ptr<TutorialSequence> sequence,
                           std::shared_ptr<TutorialTriggerExecutionData> request);

  static inline Handle<TutorialViewManager> _instance;
  /// Level of the running tutorial.
  Handle<ITutorialLevelInteraction> _level;
  // Arguments of a call to `WaitOnUpdatePackageType` that is postponed until a level is attached.
  std::string _pendingUpdatePackageType;
  Action _pendingUpdatePackageAction;
};
