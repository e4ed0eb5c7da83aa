#pragma once

#include <deque>

#include "guidance/narrative/NarrativeSequence.h"

/// State of a run of a sequence.
struct ActiveSequenceData {
  virtual ~ActiveSequenceData() = default;
  std::function<void()> OnSequenceCompletedAction;
  std::shared_ptr<NarrativeSequence> Sequence;
  std::shared_ptr<NarrativeStep> ActiveStep;
  std::optional<std::deque<std::shared_ptr<NarrativeStep>>> StepQueue;

  std::deque<std::shared_ptr<NarrativeStep>>& GetStepQueueForSequenceRun();
};
using ActiveSequencePtr = std::shared_ptr<ActiveSequenceData>;

/// Receives the end of a run. Implemented by the view that started it.
class IRunnerResponder {
 public:
  virtual ~IRunnerResponder() = default;
  /// Called at the end of a run, unless it was aborted.
  virtual void RespondToSequenceIsDone(const ActiveSequencePtr& sequence) = 0;
  /// Called last at the end of every run, also if it was aborted. sequence may be null.
  virtual void CleanUpFromSequence(const ActiveSequencePtr& sequence) = 0;
};

/// Plays the steps of a sequence in order. Created by a view for each run. The view must call `ForceQuit`
/// when it is destroyed.
class NarrativeSequenceRunner : public std::enable_shared_from_this<NarrativeSequenceRunner> {
 public:
  NarrativeSequenceRunner(IRunnerResponder& responder, ActiveSequencePtr data,
                          std::shared_ptr<NarrativeStep::StartStepData> startingStepData)
      : ActiveSequence(std::move(data)),
        StartingStepData(std::move(startingStepData)),
        Responder(responder) {}
  virtual ~NarrativeSequenceRunner() = default;

  virtual void RunNarrativeSequence() { CheckStepQueue(); }
  /// Ends the run immediately.
  virtual void ForceQuit();
  bool IsPlaying(const NarrativeStep* step) const {
    return step && ActiveSequence && ActiveSequence->ActiveStep.get() == step;
  }

  /// Null after the run has ended.
  ActiveSequencePtr ActiveSequence;

 protected:
  virtual void CheckStepQueue();
  virtual void SequenceIsDone();

  std::shared_ptr<NarrativeStep::StartStepData> StartingStepData;
  IRunnerResponder& Responder;
};
