#pragma once

#include "engine/core/Component.h"
#include "framework/core/SafeInvoke.h"
#include "guidance/narrative/NarrativeSequenceRunner.h"

/// Plays sequences on top of a scene, one at a time. `View` is the interface for their steps.
template <class View = INarrativeView>
class NarrativeViewManager : public Component, public View, public IRunnerResponder {
 public:
  using Action = std::function<void()>;

  void StartDelayedAction(float delay, Action action) override {
    if (delay <= 0) return SafeInvoke(action);
    Delay(std::move(action), delay);
  }
  bool IsThisTheActivelyRunningStep(const NarrativeStep* step) const override {
    return SequenceRunner && SequenceRunner->IsPlaying(step);
  }

 protected:
  // Steps of the run must not access this view after its destruction.
  void OnDestroy() override {
    if (SequenceRunner) SequenceRunner->ForceQuit();
  }
  template <class Runner = NarrativeSequenceRunner>
  void Play(ActiveSequencePtr run, std::shared_ptr<NarrativeStep::StartStepData> step) {
    step->View = this;
    // Keeps the runner alive, because the run may end within this call.
    const auto runner = std::make_shared<Runner>(*this, std::move(run), std::move(step));
    SequenceRunner = runner;
    runner->RunNarrativeSequence();
  }

  /// Null while nothing is played.
  std::shared_ptr<NarrativeSequenceRunner> SequenceRunner;
};
