/*
 * Plays a sequence by taking one step at a time from a queue copied from it. The callback given to
 * a started step re-enters CheckStepQueue, so the steps themselves drive the run until the queue
 * is empty. A normal end informs the responder first and then passes through ForceQuit, which is
 * also the path of an abort.
 */
#include "guidance/narrative/NarrativeSequenceRunner.h"

std::deque<std::shared_ptr<NarrativeStep>>& ActiveSequenceData::GetStepQueueForSequenceRun() {
  if (!StepQueue) {
    StepQueue.emplace();
    if (Sequence) StepQueue->assign(Sequence->Steps.begin(), Sequence->Steps.end());
  }
  return *StepQueue;
}

void NarrativeSequenceRunner::CheckStepQueue() {
  if (!ActiveSequence || !StartingStepData) return ForceQuit();
  auto& queue = ActiveSequence->GetStepQueueForSequenceRun();
  if (queue.empty()) return SequenceIsDone();
  const auto step = queue.front();
  queue.pop_front();
  ActiveSequence->ActiveStep = step;
  // The weak reference makes the callback do nothing if a step finishes after the runner is gone.
  StartingStepData->OnCanExitStepAction = [weak = weak_from_this()] {
    if (const auto runner = weak.lock()) runner->CheckStepQueue();
  };
  step->StartStep(*StartingStepData);
}

// Keeps this runner alive, because the responder releases it.
void NarrativeSequenceRunner::SequenceIsDone() {
  const auto self = shared_from_this();
  Responder.RespondToSequenceIsDone(ActiveSequence);
  ForceQuit();
}

void NarrativeSequenceRunner::ForceQuit() {
  const auto self = shared_from_this();
  const ActiveSequencePtr run = ActiveSequence;
  if (run && run->Sequence) {
    for (const auto& step : run->Sequence->Steps) step->Cleanup(false);
  }
  Responder.CleanUpFromSequence(run);
  ActiveSequence = nullptr;
  StartingStepData = nullptr;
}
