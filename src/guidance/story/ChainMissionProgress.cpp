/*
 * Tracks how far a player has come in a chain of tasks, and in a sequence made of several such
 * chains. Both levels work as a cursor: State tells whether it counts and ActiveIndex where it
 * stands. When a chain has no next task, the sequence hands it to StoryMissionService and moves on
 * to the next chain. Progress from MakeProgress yields no current task until it is activated.
 * Merge combines the local, cached and remote versions in favour of the furthest progress.
 */
#include "guidance/story/ChainMissionProgress.h"

#include "framework/core/Services.h"
#include "framework/profiles/DtoJsonConverter.h"
#include "guidance/story/StoryMissionService.h"

namespace {

// Averages a progress value over the list. A null entry adds nothing but still counts in the
// divisor: 1, 0.5 and null give 1.5 / 3 = 0.5. An empty list has the sum 0, so it returns 0
// without dividing by its size.
template <class T>
float MeanOf(const std::vector<std::shared_ptr<T>>& parts, float (T::*progress)() const) {
  float sum = 0;
  for (const auto& part : parts) {
    if (part) sum += (*part.*progress)();
  }
  return sum > 0 ? sum / static_cast<float>(parts.size()) : 0;
}

// Compares by content and position. Passing both end iterators makes lists of different lengths
// unequal, and the pointer comparison lets two null entries match.
template <class T>
bool AreSame(const std::vector<std::shared_ptr<T>>& one, const std::vector<std::shared_ptr<T>>& other) {
  return std::equal(one.begin(), one.end(), other.begin(), other.end(),
                    [](const auto& left, const auto& right) {
                      return left == right || (left && left->IsEqual(right.get()));
                    });
}

/// Merges only entries that exist in all three versions.
template <class T>
void MergeParts(std::vector<std::shared_ptr<T>>& merged, const std::vector<std::shared_ptr<T>>& local,
                const std::vector<std::shared_ptr<T>>& cache, const std::vector<std::shared_ptr<T>>& remote) {
  // With lengths 3, 3, 2 and 3, only entries 0 and 1 are merged; entry 2 of the merged list keeps
  // the value it already has.
  const size_t count = std::min({merged.size(), local.size(), cache.size(), remote.size()});
  for (size_t i = 0; i < count; ++i) {
    if (merged[i] && local[i] && cache[i] && remote[i]) merged[i]->Merge(*local[i], *cache[i], *remote[i]);
  }
}

/// Uses the most advanced state and position of the three versions.
template <class T>
void MergeActivity(T& merged, const T& local, const T& cache, const T& remote) {
  // This relies on the order of the ActivityState values. State and index are chosen separately,
  // so they may come from different versions: indexes 1, 0 and 2 give 2, whichever version
  // supplies the state.
  merged.State = std::max({local.State, cache.State, remote.State});
  merged.ActiveIndex = std::max({local.ActiveIndex, cache.ActiveIndex, remote.ActiveIndex});
}

}  // namespace

std::shared_ptr<ChainMissionProgress> ChainMissionProgress::MakeProgress(const ChainMission& chain) {
  auto progress = std::make_shared<ChainMissionProgress>();
  progress->Data = std::static_pointer_cast<const ChainMission>(chain.Copy());
  progress->GeneratedAttemptId = MissionProgress::GenRandomAttemptId();
  // Both lists get one entry per task, so the same index refers to the same task in each. The
  // tasks are read from the copy held in Data, not from the argument.
  for (const NarrativeMission& task : progress->Data->NarrativeMissions) {
    auto taskProgress = std::make_shared<MissionProgress>();
    taskProgress->AttachMission(task.Mission);
    taskProgress->GeneratedAttemptId = MissionProgress::GenRandomAttemptId();
    progress->ProgressesList.push_back(std::move(taskProgress));
    progress->MissionNarrativesHasSeenList.push_back(false);
  }
  return progress;
}

float ChainMissionProgress::GetStoryMissionTotalProgress() const {
  return MeanOf(ProgressesList, &MissionProgress::GetCurrentOverRequiredProgress);
}

float ChainMissionProgress::GetStoredProgress() const {
  return MeanOf(ProgressesList, &MissionProgress::GetStoredProgress);
}

// Returns null while the chain is not active, because the index is then -1, and also when the
// index lies outside the list.
std::shared_ptr<MissionProgress> ChainMissionProgress::GetActiveMissionProgress() const {
  const int index = IndexOfActiveMission();
  return index >= 0 && index < static_cast<int>(ProgressesList.size())
             ? ProgressesList[static_cast<size_t>(index)]
             : nullptr;
}

void ChainMissionProgress::ActivateFirstMission() {
  State = ActivityState::Active;
  ActiveIndex = 0;
}

// Moves the cursor by one and returns the new current task. With three tasks, index 2 becomes 3,
// the state becomes NoLongerActive and the result is null, which tells a surrounding sequence that
// this chain has ended. An inactive chain is left unchanged.
std::shared_ptr<MissionProgress> ChainMissionProgress::ActivateNextMissionInStory() {
  if (IndexOfActiveMission() < 0) return nullptr;
  ++ActiveIndex;
  if (ActiveIndex >= static_cast<int>(ProgressesList.size())) State = ActivityState::NoLongerActive;
  return GetActiveMissionProgress();
}

// Builds fresh progress from the same definition, with new attempt ids, no active task and a
// FinishUnixTime of 0.
std::shared_ptr<StoryMissionProgress> ChainMissionProgress::MakeUntouched() const {
  return Data ? MakeProgress(*Data) : std::make_shared<ChainMissionProgress>();
}

// Leaves the same state and index as completing the last task would: with three tasks the index
// becomes 3. The progress of the tasks themselves is not changed.
void ChainMissionProgress::ForceEnd() {
  State = ActivityState::NoLongerActive;
  ActiveIndex = static_cast<int32_t>(ProgressesList.size());
}

// Lets through every second update of a task, unless its objective allows constant updates.
// Without forceFlush, successive calls return false, true, false, true, as a held-back update is
// remembered in HasPendingAnalyticsUpdates. With forceFlush, the result is true only if an update
// was held back, and nothing is left pending afterwards.
bool ChainMissionProgress::CheckIfCanAllowPushingAnalyticsUpdates(bool forceFlush) {
  const auto task = GetActiveMissionProgress();
  if (!Data || !task) return false;
  const Objective* objective = task->GetObjective();
  if (objective && objective->DoesAllowConstantAnalyticsProgressUpdates() && !forceFlush) {
    task->HasPendingAnalyticsUpdates = false;
    return true;
  }
  if (std::exchange(task->HasPendingAnalyticsUpdates, false)) return true;
  task->HasPendingAnalyticsUpdates = !forceFlush;
  return false;
}

void ChainMissionProgress::Merge(const StoryMissionProgress& localStory,
                                 const StoryMissionProgress& cacheStory,
                                 const StoryMissionProgress& remoteStory) {
  const auto* local = dynamic_cast<const ChainMissionProgress*>(&localStory);
  const auto* cache = dynamic_cast<const ChainMissionProgress*>(&cacheStory);
  const auto* remote = dynamic_cast<const ChainMissionProgress*>(&remoteStory);
  // A version of another class cannot be merged field by field, so this object then stays as it
  // was.
  if (!local || !cache || !remote) return;
  Data = local->Data ? local->Data : remote->Data ? remote->Data : cache->Data;
  // The latest end wins, so a time limit that was extended in one version is kept.
  FinishUnixTime = std::max({local->FinishUnixTime, cache->FinishUnixTime, remote->FinishUnixTime});
  MergeActivity(*this, *local, *cache, *remote);
  MergeParts(ProgressesList, local->ProgressesList, cache->ProgressesList, remote->ProgressesList);
  for (const auto* side : {local, cache, remote}) {
    const std::vector<bool> seen = side->MissionNarrativesHasSeenList;
    // Seen flags are combined with OR, and the list can only grow. Starting from an empty list,
    // {true, false}, {false} and {false, false, true} give {true, false, true}.
    MissionNarrativesHasSeenList.resize(std::max(seen.size(), MissionNarrativesHasSeenList.size()));
    for (size_t i = 0; i < seen.size(); ++i) {
      if (seen[i]) MissionNarrativesHasSeenList[i] = true;
    }
  }
}

bool ChainMissionProgress::HasSameValues(const ChainMissionProgress& other) const {
  return FinishUnixTime == other.FinishUnixTime && State == other.State && ActiveIndex == other.ActiveIndex &&
         AreSame(ProgressesList, other.ProgressesList) &&
         MissionNarrativesHasSeenList == other.MissionNarrativesHasSeenList;
}

void ChainMissionProgress::Describe(Fields& fields) {
  StoryMissionProgress::Describe(fields);
  fields("Data", Data);
  fields("FinishUnixTime", FinishUnixTime);
  fields("ProgressesList", ProgressesList);
  fields("MissionNarrativesHasSeenList", MissionNarrativesHasSeenList);
  fields("State", State);
  fields("ActiveIndex", ActiveIndex);
}

std::shared_ptr<const BaseProfileConverter> ChainMissionProgress::MakeConverter() {
  auto converter = std::make_shared<DtoJsonConverter<StoryMissionProgress>>();
  converter->AddClassIdConverter<ChainMissionProgress>();
  converter->AddClassIdConverter<ChainedMissionSequenceProgress>();
  return converter;
}

std::shared_ptr<ChainedMissionSequenceProgress> ChainedMissionSequenceProgress::MakeProgress(
    const ChainedMissionSequence& sequence) {
  auto progress = std::make_shared<ChainedMissionSequenceProgress>();
  progress->SequenceData = std::static_pointer_cast<const ChainedMissionSequence>(sequence.Copy());
  progress->GeneratedAttemptId = MissionProgress::GenRandomAttemptId();
  for (const auto& chain : sequence.ChainedMissions) {
    // Null chains get no entry, so ActiveIndex counts positions in ChainProgressList, which can
    // differ from those in ChainedMissions.
    if (chain) progress->ChainProgressList.push_back(ChainMissionProgress::MakeProgress(*chain));
  }
  return progress;
}

// The returned pointer is owned by ChainProgressList. Its null result covers an inactive sequence
// and an index outside the list, which is why the other methods test just the pointer.
ChainMissionProgress* ChainedMissionSequenceProgress::ActiveChain() const {
  return State == ActivityState::Active && ActiveIndex >= 0 &&
                 ActiveIndex < static_cast<int>(ChainProgressList.size())
             ? ChainProgressList[static_cast<size_t>(ActiveIndex)].get()
             : nullptr;
}

// Chains weigh the same whatever their number of tasks: a finished chain with one task and a
// half-finished one with four give (1 + 0.5) / 2 = 0.75.
float ChainedMissionSequenceProgress::GetStoryMissionTotalProgress() const {
  return MeanOf(ChainProgressList, &ChainMissionProgress::GetStoryMissionTotalProgress);
}

float ChainedMissionSequenceProgress::GetStoredProgress() const {
  return MeanOf(ChainProgressList, &ChainMissionProgress::GetStoredProgress);
}

// The index is relative to the active chain. At the first task of the second chain it is 0 again.
int ChainedMissionSequenceProgress::IndexOfActiveMission() const {
  const ChainMissionProgress* chain = ActiveChain();
  return chain ? chain->IndexOfActiveMission() : -1;
}

std::shared_ptr<MissionProgress> ChainedMissionSequenceProgress::GetActiveMissionProgress() const {
  const ChainMissionProgress* chain = ActiveChain();
  return chain ? chain->GetActiveMissionProgress() : nullptr;
}

void ChainedMissionSequenceProgress::ActivateFirstMission() {
  State = ActivityState::Active;
  ActiveIndex = 0;
  // The first chain is activated directly here, whereas later ones are activated through the
  // service in EndStoryAndActivateNext.
  if (ChainMissionProgress* chain = ActiveChain()) chain->ActivateFirstMission();
}

std::shared_ptr<MissionProgress> ChainedMissionSequenceProgress::ActivateNextMissionInStory() {
  ChainMissionProgress* chain = ActiveChain();
  if (!chain) return nullptr;
  const auto task = chain->ActivateNextMissionInStory();
  // A null task means that the chain has just run past its last task, so the sequence goes on to
  // the next chain.
  return task ? task : EndStoryAndActivateNext(true);
}

std::shared_ptr<MissionProgress> ChainedMissionSequenceProgress::ForceEndingOfCurrentStoryAndGetNext() {
  ChainMissionProgress* chain = ActiveChain();
  if (!chain) return nullptr;
  // The chain must be ended before the next call, which passes it to the service and moves the
  // index away from it.
  chain->ForceEnd();
  return EndStoryAndActivateNext(false);
}

std::shared_ptr<StoryMissionProgress> ChainedMissionSequenceProgress::MakeUntouched() const {
  return SequenceData ? MakeProgress(*SequenceData) : std::make_shared<ChainedMissionSequenceProgress>();
}

// Needs an active chain, which both callers check. The service receives the ended chain before the
// index moves, since ActiveChain would return the next one afterwards. With two chains, index 0
// becomes 1 and the second chain starts; the next call makes it 2, ends the sequence and returns
// null.
std::shared_ptr<MissionProgress> ChainedMissionSequenceProgress::EndStoryAndActivateNext(
    bool didActuallyComplete) {
  StoryMissionService& service = Services::Need<StoryMissionService>();
  service.EndStoryMission(*ActiveChain(), didActuallyComplete);
  ++ActiveIndex;
  ChainMissionProgress* next = ActiveChain();
  if (!next) {
    State = ActivityState::NoLongerActive;
    return nullptr;
  }
  service.ActivateFirstMissionInStory(*next);
  return next->GetActiveMissionProgress();
}

void ChainedMissionSequenceProgress::Merge(const StoryMissionProgress& localStory,
                                           const StoryMissionProgress& cacheStory,
                                           const StoryMissionProgress& remoteStory) {
  const auto* local = dynamic_cast<const ChainedMissionSequenceProgress*>(&localStory);
  const auto* cache = dynamic_cast<const ChainedMissionSequenceProgress*>(&cacheStory);
  const auto* remote = dynamic_cast<const ChainedMissionSequenceProgress*>(&remoteStory);
  if (!local || !cache || !remote) return;
  SequenceData = local->SequenceData    ? local->SequenceData
                 : remote->SequenceData ? remote->SequenceData
                                        : cache->SequenceData;
  MergeActivity(*this, *local, *cache, *remote);
  // The chains merge their own state, index and time limit, so the cursor merged above covers just
  // the position among the chains.
  MergeParts(ChainProgressList, local->ChainProgressList, cache->ChainProgressList,
             remote->ChainProgressList);
}

bool ChainedMissionSequenceProgress::HasSameValues(const ChainedMissionSequenceProgress& other) const {
  return State == other.State && ActiveIndex == other.ActiveIndex &&
         AreSame(ChainProgressList, other.ChainProgressList);
}

void ChainedMissionSequenceProgress::Describe(Fields& fields) {
  StoryMissionProgress::Describe(fields);
  fields("SequenceData", SequenceData);
  fields("ChainProgressList", ChainProgressList);
  fields("State", State);
  fields("ActiveIndex", ActiveIndex);
}
