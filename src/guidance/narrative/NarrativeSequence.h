#pragma once

#include <algorithm>
#include <functional>

#include "framework/core/Log.h"
#include "framework/profiles/CopiedProfile.h"

class NarrativeStep;

/// Interface of the view that plays a sequence.
class INarrativeView {
 public:
  virtual ~INarrativeView() = default;
  /// Runs the action immediately if the delay is 0.
  virtual void StartDelayedAction(float delay, std::function<void()> action) = 0;
  /// Returns whether this is the current step. Pending actions of other steps are ignored.
  virtual bool IsThisTheActivelyRunningStep(const NarrativeStep* step) const = 0;
};

/// A part of a step that shows something or waits for the player. A step has at most one of each class.
class NarrativeExtension : public CopiedProfile<NarrativeExtension> {
 public:
  struct StartExtensionData {
    virtual ~StartExtensionData() = default;
    /// Must be called when the extension has finished. Can safely be called after the step's destruction.
    std::function<void()> DoneAction;
    INarrativeView* View = nullptr;
  };

  /// Seconds. Negative: the default of the class.
  float DelayBeforeStart = -1;

  virtual void Start(const StartExtensionData& data) = 0;
  /// For editors.
  virtual std::string GetDisplayName() const = 0;
  virtual float DefaultDelay() const { return 0; }
  virtual void Cleanup(bool isAnimated) {}
  /// If true, the step waits at least ForcedExitDelay before it ends, so that closing animations can finish.
  virtual bool RequiresForcedExitDelay() const { return false; }
  float GetDelayBeforeStart() const { return DelayBeforeStart >= 0 ? DelayBeforeStart : DefaultDelay(); }

  void Describe(Fields& fields) override;

 protected:
  using CopiedProfile::CopiedProfile;
};

/// Starts its extensions after a delay, and ends when all of them have finished.
class NarrativeStep : public CopiedByValue<NarrativeStep, CopiedProfile<NarrativeStep>>,
                      public std::enable_shared_from_this<NarrativeStep> {
 public:
  static constexpr const char* CLASS_ID = "NarrativeStep";
  using Action = std::function<void()>;
  static constexpr float ForcedExitDelay = 0.5f;

  /// Shared by all steps of a run.
  struct StartStepData {
    virtual ~StartStepData() = default;
    Action OnCanExitStepAction;
    INarrativeView* View = nullptr;
  };

  /// By class id.
  OrderedMap<std::string, std::shared_ptr<NarrativeExtension>> Extensions;
  float DelaySecondsUntilAppear = 0;
  /// Ignored for steps without extensions.
  float DelaySecondsUntilExit = 0;

  NarrativeStep() : CopiedByValue(CLASS_ID) {}
  // Use `Copy` instead: it leaves out the state of a run.
  NarrativeStep(const NarrativeStep&) = delete;

  virtual void StartStep(const StartStepData& data);
  virtual void Cleanup(bool isAnimated);

  /// Replaces an extension of the same class.
  void AddExtension(std::shared_ptr<NarrativeExtension> extension);
  void RemoveExtension(const NarrativeExtension& example) { Extensions.Remove(example.ClassId); }
  std::vector<std::shared_ptr<NarrativeExtension>> GetAllExtensions() const { return Extensions.Values(); }
  /// Returns the extension of this class, or null.
  template <class T>
  std::shared_ptr<T> GetExtensionType() const {
    return std::dynamic_pointer_cast<T>(Extensions.Get(T::CLASS_ID));
  }
  bool IsActive(const INarrativeView* view) const { return view && view->IsThisTheActivelyRunningStep(this); }
  void Describe(Fields& fields) override;

 protected:
  using CopiedByValue::CopiedByValue;

  virtual void SetStepData(const StartStepData& data);
  virtual void PrepareStepForStart() {}
  virtual void DelayedStartStep() { PlayStep(); }
  virtual std::unique_ptr<NarrativeExtension::StartExtensionData> MakeStartExtensionData(
      NarrativeExtension& extension);
  virtual void CheckIfCanExitStep();

  /// Starts each extension after its delay.
  void PlayStep();
  /// Runs the action after a delay, provided that this step is still active.
  void RunIfStillActive(float delay, Action action);
  /// Creates the extension's DoneAction, for overrides of `MakeStartExtensionData`. Only the first call of
  /// the action counts.
  Action MakeDoneAction(const NarrativeExtension& extension);

  Action OnCanExitStepAction;
  /// Records which extensions have finished.
  OrderedMap<const NarrativeExtension*, bool> Markers;
  INarrativeView* View = nullptr;

 private:
  void Exit();
};

/// A narrative, played step by step.
class NarrativeSequence : public CopiedByValue<NarrativeSequence, CopiedProfile<NarrativeSequence>> {
 public:
  static constexpr const char* CLASS_ID = "NarrativeSequence";

  std::string Identifier;
  /// Name for editors and analytics.
  std::string TeamDisplayName = "Please Name Me";
  std::vector<std::shared_ptr<NarrativeStep>> Steps;

  NarrativeSequence();
  template <class T>
  bool ContainsAStepWithExtension() const {
    return std::any_of(Steps.begin(), Steps.end(),
                       [](const auto& step) { return step && step->template GetExtensionType<T>(); });
  }
  void Describe(Fields& fields) override;

 protected:
  using CopiedByValue::CopiedByValue;
};
