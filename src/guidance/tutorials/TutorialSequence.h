#pragma once

#include "guidance/narrative/NarrativeSequenceRunner.h"
#include "guidance/tutorials/TutorialConditions.h"

class ITutorialViewManager;
class TutorialExtension;
class TutorialOverlayController;

/// A step that can wait for the level, show the popup that the tutorial has intercepted, and dim everything
/// except its subject.
class TutorialStep : public CopiedByValue<TutorialStep, NarrativeStep> {
 public:
  static constexpr const char* CLASS_ID = "TutorialStep";
  struct StartTutorialStepData : StartStepData {
    std::shared_ptr<TutorialTriggerExecutionData> TriggerData;
  };

  /// In addition to `DelaySecondsUntilAppear`.
  float DelaySecondsUntilVignetteAndFirstStepStart = 0;
  bool DisableVignette = false;
  bool ShowInterceptedPopup = false;
  /// Class name of the package to wait for.
  std::string WaitOnUpdatePackageName;

  TutorialStep() : CopiedByValue(CLASS_ID) {}
  void Describe(Fields& fields) override;
  void StartStep(const StartStepData& data) override;
  void Cleanup(bool isAnimated) override;
  bool IsDoneWaitingOnUpdatePackage() const { return _isDoneWaitingOnUpdatePackage; }
  std::vector<std::shared_ptr<TutorialExtension>> TutorialExtensions() const;

 protected:
  void SetStepData(const StartStepData& data) override;
  void PrepareStepForStart() override;
  void DelayedStartStep() override;
  std::unique_ptr<NarrativeExtension::StartExtensionData> MakeStartExtensionData(
      NarrativeExtension& extension) override;

 private:
  void ShowVignette() const;

  bool _isDoneWaitingOnUpdatePackage = false;
  std::shared_ptr<TutorialTriggerExecutionData> _trigger;
  ITutorialViewManager* _tutorialView = nullptr;
};

/// Explains a concept.
class TutorialSequence : public CopiedByValue<TutorialSequence, NarrativeSequence> {
 public:
  static constexpr const char* CLASS_ID = "TutorialSequence";

  std::string ConceptKey;
  /// For editors.
  std::string ConnectedLevelID;
  std::string TriggerPoint;
  ConditionalTutorialTriggerOptions ConditionalTriggerOptions;
  /// Only the tutorial can be touched while it runs.
  bool ShouldBlockInteractions = false;

  TutorialSequence() : CopiedByValue(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

struct TutorialSequenceData : ActiveSequenceData {
  /// Request that started this run.
  std::shared_ptr<TutorialTriggerExecutionData> Trigger;
};

class TutorialSequenceRunner : public NarrativeSequenceRunner {
 public:
  using NarrativeSequenceRunner::NarrativeSequenceRunner;
  void ForceQuit() override;
};
