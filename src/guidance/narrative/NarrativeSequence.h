#pragma once

#include <algorithm>
#include <functional>

#include "framework/core/Log.h"
#include "framework/profiles/CopiedProfile.h"

class NarrativeStep;

/// What plays a sequence on screen.
class INarrativeView {
 public:
  virtual ~INarrativeView() = default;
  /// At once when there is no delay.
  virtual void StartDelayedAction(float delay, std::function<void()> action) = 0;
  /// Of the run that the view plays now. What an older run has left behind falls silent by it.
  virtual bool IsThisTheActivelyRunningStep(const NarrativeStep* step) const = 0;
};

/// One thing that a step shows or asks for. A step has at most one of each class.
class NarrativeExtension : public CopiedProfile<NarrativeExtension> {
 public:
  struct StartExtensionData {
    virtual ~StartExtensionData() = default;
    /// To be called when the extension has finished. May outlive the step.
    std::function<void()> DoneAction;
    INarrativeView* View = nullptr;
  };

  /// In seconds; below 0 the class decides.
  float DelayBeforeStart = -1;

  virtual void Start(const StartExtensionData& data) = 0;
  /// For authors.
  virtual std::string GetDisplayName() const = 0;
  virtual float DefaultDelay() const { return 0; }
  virtual void Cleanup(bool isAnimated) {}
  /// What it leaves on screen needs a moment to go.
  virtual bool RequiresForcedExitDelay() const { return false; }
  float GetDelayBeforeStart() const { return DelayBeforeStart >= 0 ? DelayBeforeStart : DefaultDelay(); }

  void Describe(Fields& fields) override {
    CopiedProfile::Describe(fields);
    fields("DelayBeforeStart", DelayBeforeStart);
  }

 protected:
  using CopiedProfile::CopiedProfile;
};

/// Waits, starts its extensions, and ends when all of them are done.
class NarrativeStep : public CopiedByValue<NarrativeStep, CopiedProfile<NarrativeStep>>,
                      public std::enable_shared_from_this<NarrativeStep> {
 public:
  static constexpr const char* CLASS_ID = "NarrativeStep";
  using Action = std::function<void()>;
  static constexpr float ForcedExitDelay = 0.5f;

  /// The same for all steps of a run.
  struct StartStepData {
    virtual ~StartStepData() = default;
    Action OnCanExitStepAction;
    INarrativeView* View = nullptr;
  };

  /// By their class ids.
  OrderedMap<std::string, std::shared_ptr<NarrativeExtension>> Extensions;
  float DelaySecondsUntilAppear = 0;
  /// A step without extensions doesn't wait.
  float DelaySecondsUntilExit = 0;

  NarrativeStep() : CopiedByValue(CLASS_ID) {}
  // A copy is another step.
  NarrativeStep(const NarrativeStep&) = delete;

  virtual void StartStep(const StartStepData& data);
  virtual void Cleanup(bool isAnimated);

  /// Replaces one of the same class.
  void AddExtension(std::shared_ptr<NarrativeExtension> extension);
  void RemoveExtension(const NarrativeExtension& example) { Extensions.Remove(example.ClassId); }
  std::vector<std::shared_ptr<NarrativeExtension>> GetAllExtensions() const { return Extensions.Values(); }
  /// The one of this class, or null.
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

  /// Starts every extension in its time.
  void PlayStep();
  /// After a delay, and only if this step is still the one that is played.
  void RunWhenStillActive(float delay, Action action);
  /// For a `MakeStartExtensionData` of one's own. Only the first call counts.
  Action MakeDoneAction(const NarrativeExtension& extension);

  Action OnCanExitStepAction;
  /// Which extensions are done.
  OrderedMap<const NarrativeExtension*, bool> Markers;
  INarrativeView* View = nullptr;

 private:
  void Exit();
};

/// An authored story, told step by step.
class NarrativeSequence : public CopiedByValue<NarrativeSequence, CopiedProfile<NarrativeSequence>> {
 public:
  static constexpr const char* CLASS_ID = "NarrativeSequence";

  std::string Identifier;
  /// For authors.
  std::string TeamDisplayName = "Please Name Me";
  std::vector<std::shared_ptr<NarrativeStep>> Steps;

  NarrativeSequence() : CopiedByValue(CLASS_ID) {}
  template <class T>
  bool ContainsAStepWithExtension() const {
    return std::any_of(Steps.begin(), Steps.end(),
                       [](const auto& step) { return step && step->template GetExtensionType<T>(); });
  }
  void Describe(Fields& fields) override;

 protected:
  using CopiedByValue::CopiedByValue;
};
