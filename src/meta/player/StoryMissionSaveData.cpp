#include "meta/player/StoryMissionSaveData.h"

#include "framework/profiles/MergeUtils.h"
#include "framework/values/ListUtils.h"

namespace {

using ProgressPtr = std::shared_ptr<StoryMissionProgress>;

ProgressPtr MergeProgress(const ProgressPtr& local, const ProgressPtr& cache, const ProgressPtr& remote,
                          const ListUtils::Texts& completedAttempts) {
  const auto isLive = [&](const ProgressPtr& progress) {
    return progress && !ListUtils::Contains(completedAttempts, progress->GeneratedAttemptId);
  };
  if (!isLive(local)) return isLive(remote) ? remote : nullptr;
  if (!isLive(remote)) return local;
  const std::string id = local->GetStoryMissionId();
  if (remote->GetStoryMissionId() == id && cache && cache->GetStoryMissionId() == id) {
    const ProgressPtr merged = local->Copy();
    merged->Merge(*local, *cache, *remote);
    return merged;
  }
  return remote->GetStoryMissionTotalProgress() > local->GetStoryMissionTotalProgress() ? remote : local;
}

}  // namespace

void StoryMissionSaveData::Merge(const StoryMissionSaveData& local, const StoryMissionSaveData& cache,
                                 const StoryMissionSaveData& remote) {
  StoryMissionSaveData merged;
  for (auto flag :
       {&StoryMissionSaveData::SystemIsAlreadyUnlocked, &StoryMissionSaveData::HasSeenFirstMissionStory}) {
    merged.*flag = local.*flag || cache.*flag || remote.*flag;
  }
  for (auto count : {&StoryMissionSaveData::StoryMissionsStarted,
                     &StoryMissionSaveData::StoryMissionsSuccessfullyCompleted,
                     &StoryMissionSaveData::StoryMissionsEndedButNotCompleted,
                     &StoryMissionSaveData::NumberOfTotalTimerExtensions}) {
    merged.*count = MergeUtils::MergeInt(local.*count, cache.*count, remote.*count);
  }
  const auto mergeList = [&](std::vector<std::string> StoryMissionSaveData::*list) {
    ListUtils::MergeUniqueLists(merged.*list, local.*list, cache.*list, remote.*list,
                                std::numeric_limits<int>::max());
  };
  mergeList(&StoryMissionSaveData::NoRepeatMissionStoryIds);
  mergeList(&StoryMissionSaveData::CompletedAttemptIds);
  // Whoever emptied the list more often has the newer one.
  merged.NumberOfListRefreshes = std::max(local.NumberOfListRefreshes, remote.NumberOfListRefreshes);
  if (local.NumberOfListRefreshes == remote.NumberOfListRefreshes) {
    mergeList(&StoryMissionSaveData::RecentlySeenMissionStoryIds);
  } else {
    const auto& newer = local.NumberOfListRefreshes > remote.NumberOfListRefreshes ? local : remote;
    merged.RecentlySeenMissionStoryIds = newer.RecentlySeenMissionStoryIds;
  }
  merged.CurrentProgress = MergeProgress(local.CurrentProgress, cache.CurrentProgress, remote.CurrentProgress,
                                         merged.CompletedAttemptIds);
  *this = std::move(merged);
}

bool StoryMissionSaveData::HasSameValues(const StoryMissionSaveData& other) const {
  // A progress knows itself what counts in it.
  if (CurrentProgress != other.CurrentProgress &&
      !(CurrentProgress && CurrentProgress->IsEqual(other.CurrentProgress.get())))
    return false;
  StoryMissionSaveData one = *this;
  StoryMissionSaveData two = other;
  one.CurrentProgress = two.CurrentProgress = nullptr;
  return DescribedValues::AreEqual(one, two);
}
