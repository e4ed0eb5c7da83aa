/*
 * Merges the delivery records of devices that have diverged, using the cached copy as their common
 * base, and also compares and describes such records. Merge first joins flags and counters, then
 * corrects the counters for deliveries that both sides know, then joins lists, payments and the
 * current delivery. The completed attempts must be merged before the current delivery, because
 * MergeProgress drops a delivery whose attempt is in that list. The result is built in a separate
 * object and assigned last, so the inputs stay readable throughout.
 */
#include "meta/player/StoryMissionSaveData.h"

#include <limits>

#include "framework/profiles/MergeUtils.h"
#include "framework/values/ListUtils.h"

namespace {

using ProgressPtr = std::shared_ptr<StoryMissionProgress>;

// Selects the delivery that continues, or null if neither side has one that is still open. A new
// object is made only if both sides have the same attempt; otherwise the result shares the object
// of one input.
ProgressPtr MergeProgress(const ProgressPtr& local, const ProgressPtr& cache, const ProgressPtr& remote,
                          const ListUtils::Texts& completedAttempts) {
  const auto isLive = [&](const ProgressPtr& progress) {
    // Tests against the merged list, so an attempt that was completed on one device also ends on
    // the other.
    return progress && !ListUtils::Contains(completedAttempts, progress->GeneratedAttemptId);
  };
  if (!isLive(local)) return isLive(remote) ? remote : nullptr;
  if (!isLive(remote)) return local;
  const std::string& attempt = local->GeneratedAttemptId;
  if (remote->GeneratedAttemptId == attempt) {
    // Works on a copy so that the local input keeps its values.
    const ProgressPtr merged = local->Copy();
    // If the cache holds no progress of this attempt, an untouched delivery is the base, so
    // everything done on either side counts as new.
    const bool wasKnown = cache && cache->GeneratedAttemptId == attempt;
    merged->Merge(*local, wasKnown ? *cache : *local->MakeUntouched(), *remote);
    return merged;
  }
  // For two different attempts, the one further ahead wins: 0.6 here beats 0.4 there. Only an
  // exact tie reaches the rule below.
  const float here = local->GetStoredProgress(), there = remote->GetStoredProgress();
  if (here != there) return here > there ? local : remote;
  // A local delivery that was already known at the last synchronisation is replaced by the server's. Without
  // this rule, two devices would exchange their deliveries forever.
  return cache && cache->GeneratedAttemptId == attempt ? remote : local;
}

using Texts = ListUtils::Texts;

/// The number of texts that both sides have added independently.
int32_t CountCommonAdditions(const Texts& local, const Texts& cache, const Texts& remote) {
  // After years, the lists begin with thousands of common texts.
  const auto added = std::mismatch(local.begin(), local.end(), cache.begin(), cache.end()).first;
  // The skipped texts are all in the cache and couldn't count. With local {a, b, c}, cache {a} and
  // remote {a, c}, the search starts at b and returns 1, for c.
  return static_cast<int32_t>(std::count_if(added, local.end(), [&](const std::string& text) {
    return ListUtils::Contains(remote, text) && !ListUtils::Contains(cache, text);
  }));
}

// A started delivery is either still current or already completed, so both places are needed to
// find the common starts.
Texts AttemptsOf(const StoryMissionSaveData& save) {
  Texts attempts = save.CompletedAttemptIds;
  if (save.CurrentProgress) attempts.push_back(save.CurrentProgress->GeneratedAttemptId);
  return attempts;
}

}  // namespace

void StoryMissionSaveData::Merge(const StoryMissionSaveData& local, const StoryMissionSaveData& cache,
                                 const StoryMissionSaveData& remote) {
  StoryMissionSaveData merged;
  for (auto flag :
       {&StoryMissionSaveData::SystemIsAlreadyUnlocked, &StoryMissionSaveData::HasSeenFirstMissionStory}) {
    // A flag that is set in any copy stays set.
    merged.*flag = local.*flag || cache.*flag || remote.*flag;
  }
  for (auto count : {&StoryMissionSaveData::StoryMissionsStarted,
                     &StoryMissionSaveData::StoryMissionsSuccessfullyCompleted,
                     &StoryMissionSaveData::StoryMissionsEndedButNotCompleted,
                     &StoryMissionSaveData::NumberOfTotalTimerExtensions}) {
    merged.*count = MergeUtils::MergeInt(local.*count, cache.*count, remote.*count);
  }
  // A delivery that both devices started or ended counts once.
  const auto countOnce = [&](int32_t StoryMissionSaveData::*count, int32_t twice) {
    // If the cache has 4, both sides have 5 and the merged count is 6, one common delivery brings
    // it back to 5. The maximum keeps the result from falling below either side's own count.
    if (twice > 0) merged.*count = std::max({merged.*count - twice, local.*count, remote.*count});
  };
  countOnce(&StoryMissionSaveData::StoryMissionsStarted,
            CountCommonAdditions(AttemptsOf(local), AttemptsOf(cache), AttemptsOf(remote)));
  // The list of attempts doesn't tell how a delivery ended, so the counters decide. With 4 in the
  // cache, 5 here and 6 there, both sides have had a success and that counter is corrected; with 4
  // here, it is the other one.
  const bool haveBothCompleted =
      std::min(local.StoryMissionsSuccessfullyCompleted, remote.StoryMissionsSuccessfullyCompleted) >
      cache.StoryMissionsSuccessfullyCompleted;
  countOnce(
      haveBothCompleted ? &StoryMissionSaveData::StoryMissionsSuccessfullyCompleted
                        : &StoryMissionSaveData::StoryMissionsEndedButNotCompleted,
      CountCommonAdditions(local.CompletedAttemptIds, cache.CompletedAttemptIds, remote.CompletedAttemptIds));
  const auto mergeList = [&](std::vector<std::string> StoryMissionSaveData::*list) {
    ListUtils::MergeUniqueLists(merged.*list, local.*list, cache.*list, remote.*list,
                                std::numeric_limits<int>::max());
  };
  mergeList(&StoryMissionSaveData::NoRepeatMissionStoryIds);
  mergeList(&StoryMissionSaveData::CompletedAttemptIds);
  // The list that was reset more often is the newer one.
  merged.NumberOfListRefreshes = std::max(local.NumberOfListRefreshes, remote.NumberOfListRefreshes);
  // After equal numbers of resets both lists belong to the same round and can be joined. Otherwise
  // the newer list is taken whole, since joining would bring back ids that the reset had removed.
  if (local.NumberOfListRefreshes == remote.NumberOfListRefreshes) {
    mergeList(&StoryMissionSaveData::RecentlySeenMissionStoryIds);
  } else {
    const auto& newer = local.NumberOfListRefreshes > remote.NumberOfListRefreshes ? local : remote;
    merged.RecentlySeenMissionStoryIds = newer.RecentlySeenMissionStoryIds;
  }
  // Payments are joined from the two sides alone, without the cache.
  merged.Payments = remote.Payments;
  merged.Payments.Merge(local.Payments);
  merged.CurrentProgress = MergeProgress(local.CurrentProgress, cache.CurrentProgress, remote.CurrentProgress,
                                         merged.CompletedAttemptIds);
  *this = std::move(merged);
}

// Equal pointers cover the same object and two nulls. If only this record lacks a delivery, they
// differ without a call to IsEqual.
bool StoryMissionSaveData::HasSameValues(const StoryMissionSaveData& other) const {
  // The progress has its own comparison.
  if (CurrentProgress != other.CurrentProgress &&
      !(CurrentProgress && CurrentProgress->IsEqual(other.CurrentProgress.get())))
    return false;
  // Called regularly on the main thread. After years, the lists and payments are long.
  const auto same = [&](auto... members) { return ((this->*members == other.*members) && ...); };
  // The comparison stops at the first difference, and the flags and counters come before the long
  // lists. A new member must be added here, in Merge and in Describe.
  return same(&StoryMissionSaveData::SystemIsAlreadyUnlocked, &StoryMissionSaveData::StoryMissionsStarted,
              &StoryMissionSaveData::StoryMissionsSuccessfullyCompleted,
              &StoryMissionSaveData::StoryMissionsEndedButNotCompleted,
              &StoryMissionSaveData::NumberOfTotalTimerExtensions,
              &StoryMissionSaveData::HasSeenFirstMissionStory, &StoryMissionSaveData::NumberOfListRefreshes,
              &StoryMissionSaveData::RecentlySeenMissionStoryIds,
              &StoryMissionSaveData::NoRepeatMissionStoryIds, &StoryMissionSaveData::CompletedAttemptIds) &&
         Payments.HasSameValues(other.Payments);
}

// A subclass that overrides this must still call it, because merging recognises a delivery by its
// attempt id.
void StoryMissionProgress::Describe(Fields& fields) {
  ExtendableDto::Describe(fields);
  fields("GeneratedAttemptId", GeneratedAttemptId);
}

void StoryMissionSaveData::Describe(Fields& fields) {
  fields("CurrentProgress", CurrentProgress);
  fields("SystemIsAlreadyUnlocked", SystemIsAlreadyUnlocked);
  fields("StoryMissionsStarted", StoryMissionsStarted);
  fields("StoryMissionsSuccessfullyCompleted", StoryMissionsSuccessfullyCompleted);
  fields("StoryMissionsEndedButNotCompleted", StoryMissionsEndedButNotCompleted);
  fields("NumberOfTotalTimerExtensions", NumberOfTotalTimerExtensions);
  fields("HasSeenFirstMissionStory", HasSeenFirstMissionStory);
  fields("RecentlySeenMissionStoryIds", RecentlySeenMissionStoryIds);
  fields("NoRepeatMissionStoryIds", NoRepeatMissionStoryIds);
  fields("CompletedAttemptIds", CompletedAttemptIds);
  fields("NumberOfListRefreshes", NumberOfListRefreshes);
  fields("Payments", Payments);
}
