/*
 * Runs a narrative step from its delayed start through its extensions to its exit. StartStep
 * stores the view and exit action, PlayStep starts the extensions, and each DoneAction marks its
 * extension and checks whether all have finished. Delayed work goes through RunIfStillActive,
 * which drops it once the step is gone or no longer current.
 */
#include "guidance/narrative/NarrativeSequence.h"

#include "framework/core/SafeInvoke.h"
#include "framework/profiles/WithoutNulls.h"

namespace {
const Logger logger("NarrativeStep");
}

void NarrativeStep::AddExtension(std::shared_ptr<NarrativeExtension> extension) {
  // Read before the move below, which empties the pointer.
  const std::string classId = extension->ClassId;
  Extensions.Set(classId, std::move(extension));
}

void NarrativeStep::StartStep(const StartStepData& data) {
  // Must come first, because RunIfStillActive does nothing without a view.
  SetStepData(data);
  PrepareStepForStart();
  RunIfStillActive(DelaySecondsUntilAppear, [this] { DelayedStartStep(); });
}

void NarrativeStep::SetStepData(const StartStepData& data) {
  View = data.View;
  OnCanExitStepAction = data.OnCanExitStepAction;
}

void NarrativeStep::RunIfStillActive(float delay, Action action) {
  if (!View) return;
  // Holds the step weakly, so a pending action doesn't keep it alive. The lock then protects it
  // while the action runs, which matters because the actions use a plain this.
  View->StartDelayedAction(delay, [weak = weak_from_this(), action = std::move(action)] {
    const auto step = weak.lock();
    if (!step || !step->IsActive(step->View)) return;
    try {
      action();
    } catch (const std::exception& error) {
      // A step that is no longer current must not run its exit action, so the error is passed on
      // instead.
      if (!step->IsActive(step->View)) throw;
      // Otherwise a tutorial that blocks all other input would never end.
      logger.Error("a step is skipped: {}", error.what());
      step->Exit();
    }
  });
}

void NarrativeStep::PlayStep() {
  const auto extensions = GetAllExtensions();
  Markers.Clear();
  // All markers must exist before the first start. With a delay of 0 an extension can finish
  // inside Start, and the step would otherwise exit without waiting for the rest.
  for (const auto& extension : extensions) Markers.Set(extension.get(), false);
  for (const auto& extension : extensions) {
    RunIfStillActive(extension->GetDelayBeforeStart(),
                     [this, extension] { extension->Start(*MakeStartExtensionData(*extension)); });
  }
  // No extension will call a DoneAction here, so the step has to end itself.
  if (extensions.empty()) CheckIfCanExitStep();
}

std::unique_ptr<NarrativeExtension::StartExtensionData> NarrativeStep::MakeStartExtensionData(
    NarrativeExtension& extension) {
  auto data = std::make_unique<NarrativeExtension::StartExtensionData>();
  data->View = View;
  data->DoneAction = MakeDoneAction(extension);
  return data;
}

NarrativeStep::Action NarrativeStep::MakeDoneAction(const NarrativeExtension& extension) {
  // The address serves only as a key and isn't dereferenced. After Cleanup has cleared the
  // markers, a late call finds nothing and is ignored.
  return [weak = weak_from_this(), key = &extension] {
    const auto step = weak.lock();
    bool* isDone = step ? step->Markers.Find(key) : nullptr;
    if (!isDone || std::exchange(*isDone, true)) return;
    step->CheckIfCanExitStep();
  };
}

void NarrativeStep::CheckIfCanExitStep() {
  if (Extensions.empty()) return Exit();
  logger.Debug("Check if Can Exit Step..");
  for (const auto& [extension, isDone] : Markers) {
    if (!isDone) return;
  }
  logger.Debug("Step Can Now Exit");
  float delay = DelaySecondsUntilExit;
  for (const auto& [classId, extension] : Extensions) {
    // Raises the delay but doesn't add to it: 0.2 seconds become 0.5, while 1 second stays.
    if (extension->RequiresForcedExitDelay()) delay = std::max(delay, ForcedExitDelay);
  }
  if (delay > 0) {
    RunIfStillActive(delay, [this] { Exit(); });
  } else {
    Exit();
  }
}

void NarrativeStep::Exit() {
  // Copied because Cleanup clears the member. The action runs last, when the step's run has
  // already been reset.
  const Action onExit = OnCanExitStepAction;
  Cleanup(true);
  SafeInvoke(onExit);
}

void NarrativeStep::Cleanup(bool) {
  for (const auto& extension : GetAllExtensions()) extension->Cleanup(true);
  Markers.Clear();
  OnCanExitStepAction = nullptr;
}

void NarrativeStep::Describe(Fields& fields) {
  CopiedProfile::Describe(fields);
  // PlayStep, CheckIfCanExitStep and Cleanup use the extensions without a null check, so no null
  // entry may remain.
  DescribeWithoutNulls(fields, "Extensions", Extensions);
  fields("DelaySecondsUntilAppear", DelaySecondsUntilAppear);
  fields("DelaySecondsUntilExit", DelaySecondsUntilExit);
}

NarrativeSequence::NarrativeSequence() : CopiedByValue(CLASS_ID) {}

void NarrativeSequence::Describe(Fields& fields) {
  CopiedProfile::Describe(fields);
  fields("Identifier", Identifier);
  fields("TeamDisplayName", TeamDisplayName);
  DescribeWithoutNulls(fields, "Steps", Steps);
}

void NarrativeExtension::Describe(Fields& fields) {
  CopiedProfile::Describe(fields);
  fields("DelayBeforeStart", DelayBeforeStart);
}
