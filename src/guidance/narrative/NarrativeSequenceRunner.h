#pragma once

#include <deque>

#include "guidance/narrative/NarrativeSequence.h"

/// One run of a sequence.
struct ActiveSequenceData {
  virtual ~ActiveSequenceData() = default;
  std::function<void()> OnSequenceCompletedAction;
  std::shared_ptr<NarrativeSequence> Sequence;
  std::shared_ptr<NarrativeStep> ActiveStep;
  std::optional<std::deque<std::shared_ptr<NarrativeStep>>> StepQueue;

  std::deque<std::shared_ptr<NarrativeStep>>& GetStepQueueForSequenceRun();
};
using ActiveSequencePtr = std::shared_ptr<ActiveSequenceData>;

/// Is told how a run ends; the view that has started it.
class IRunnerResponder {
 public:
  virtual ~IRunnerResponder() = default;
  /// Every step was played.
  virtual void RespondToSequenceIsDone(const ActiveSequencePtr& sequence) = 0;
  /// Always, last of all. Null when the run had none.
  virtual void CleanUpFromSequence(const ActiveSequencePtr& sequence) = 0;
};

/// Plays the steps of one sequence, one after the other. Made by a view for a run; whoever owns the view's
/// screen calls `ForceQuit` before it goes.
class NarrativeSequenceRunner : public std::enable_shared_from_this<NarrativeSequenceRunner> {
 public:
  NarrativeSequenceRunner(IRunnerResponder& responder, ActiveSequencePtr data,
                          std::shared_ptr<NarrativeStep::StartStepData> startingStepData)
      : ActiveSequence(std::move(data)),
        StartingStepData(std::move(startingStepData)),
        Responder(responder) {}
  virtual ~NarrativeSequenceRunner() = default;

  virtual void RunNarrativeSequence() { CheckStepQueue(); }
  /// Ends the run, wherever it is.
  virtual void ForceQuit();
  bool IsPlaying(const NarrativeStep* step) const {
    return step && ActiveSequence && ActiveSequence->ActiveStep.get() == step;
  }

  /// Null once the run has ended.
  ActiveSequencePtr ActiveSequence;

 protected:
  virtual void CheckStepQueue();
  virtual void SequenceIsDone();

  std::shared_ptr<NarrativeStep::StartStepData> StartingStepData;
  IRunnerResponder& Responder;
};
