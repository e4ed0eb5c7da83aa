/*
 * Merges the player's missions per category from the local, cached and remote state, where the
 * cache serves as the common base. MissionSaveData::Merge goes through the categories and leaves
 * each one to CategorizedMissionSlot::Merge, which in turn uses MergeMissions if both sides have a
 * running mission. Both Merge methods build their result separately and assign it at the end,
 * because they still read this object and the arguments on the way.
 */
#include "guidance/missions/model/MissionSaveData.h"

#include "framework/profiles/MergeUtils.h"
#include "framework/values/ListUtils.h"
#include "framework/values/TimeUtils.h"

namespace {

constexpr int NoLimit = std::numeric_limits<int>::max();
using MissionPtr = std::shared_ptr<MissionProgress>;

// Needs a local and a remote mission, while the cache may be null. If all three have the same
// mission id, their progress is merged into a copy, which leaves the inputs unchanged. Otherwise
// there is no common base, and the side that is further along wins: remote at 3 of 4 beats local
// at 1 of 2. A tie goes to local.
MissionPtr MergeMissions(const MissionPtr& local, const MissionPtr& cache, const MissionPtr& remote) {
  const std::string id = local->UniqueId();
  if (remote->UniqueId() == id && cache && cache->UniqueId() == id) {
    const MissionPtr merged = local->Copy();
    merged->Merge(*local, *cache, *remote);
    return merged;
  }
  return remote->GetCurrentOverRequiredProgress() > local->GetCurrentOverRequiredProgress() ? remote : local;
}

}  // namespace

int64_t CategorizedMissionSlot::TimeLeft() const {
  return CooldownFinishUnixTime - TimeUtils::GetTimeNowInMilliseconds();
}

void CategorizedMissionSlot::Merge(const CategorizedMissionSlot& local, const CategorizedMissionSlot& cache,
                                   const CategorizedMissionSlot& remote) {
  CategorizedMissionSlot merged;
  const auto mergeList = [&](std::vector<std::string> CategorizedMissionSlot::*list) {
    ListUtils::MergeUniqueLists(merged.*list, local.*list, cache.*list, remote.*list, NoLimit);
  };
  // A side without this category is passed in as an empty slot with no name, hence the fallbacks.
  merged.Category = !Category.empty() ? Category : !local.Category.empty() ? local.Category : remote.Category;
  mergeList(&CategorizedMissionSlot::NoRepeatMissionIds);
  // Must be merged before the current missions, because runningIn looks up attempts in the merged
  // list.
  mergeList(&CategorizedMissionSlot::CompletedAttemptIds);
  // The device that refreshed its list more often has the newer one.
  merged.NumberOfListRefreshes = std::max(local.NumberOfListRefreshes, remote.NumberOfListRefreshes);
  if (local.NumberOfListRefreshes == remote.NumberOfListRefreshes) {
    // Both lists date from the same refresh, so their entries can be combined. After different
    // numbers of refreshes, combining them would bring back ids that one side has already cleared.
    mergeList(&CategorizedMissionSlot::RecentlySeenMissionIds);
  } else {
    const auto& newer = local.NumberOfListRefreshes > remote.NumberOfListRefreshes ? local : remote;
    merged.RecentlySeenMissionIds = newer.RecentlySeenMissionIds;
  }
  // The latest end wins, so merging can't shorten a cooldown.
  merged.CooldownFinishUnixTime =
      std::max({CooldownFinishUnixTime, local.CooldownFinishUnixTime, remote.CooldownFinishUnixTime});
  // Drops a mission whose attempt is in the merged list of completed ones. Otherwise an attempt
  // finished on one device would come back from the other, where it is still running.
  const auto runningIn = [&](const CategorizedMissionSlot& side) {
    const MissionPtr& mission = side.CurrentMission;
    return mission && !ListUtils::Contains(merged.CompletedAttemptIds, mission->GeneratedAttemptId) ? mission
                                                                                                    : nullptr;
  };
  const MissionPtr one = runningIn(local), other = runningIn(remote);
  if (one && other) {
    merged.CurrentMission = MergeMissions(one, cache.CurrentMission, other);
    merged.DidStartTimer = DidStartTimer;
  } else if (one || other) {
    merged.CurrentMission = one ? one : other;
  } else {
    // The side that differs from the cache has changed the flag, and local is asked first. With
    // false in the cache and locally but true remotely, the result is true.
    merged.DidStartTimer =
        local.DidStartTimer != cache.DidStartTimer ? local.DidStartTimer : remote.DidStartTimer;
  }
  *this = std::move(merged);
}

bool CategorizedMissionSlot::HasSameValues(const CategorizedMissionSlot& other) const {
  const bool isSameMission = CurrentMission == other.CurrentMission ||
                             (CurrentMission && CurrentMission->IsEqual(other.CurrentMission.get()));
  // Missions are compared with IsEqual above, so they are removed from these copies before the
  // remaining fields are compared. The slots themselves keep their missions.
  CategorizedMissionSlot one = *this, two = other;
  one.CurrentMission = two.CurrentMission = nullptr;
  return isSameMission && DescribedValues::AreEqual(one, two);
}

void CategorizedMissionSlot::Describe(Fields& fields) {
  fields("Category", Category);
  fields("DidStartTimer", DidStartTimer);
  fields("CooldownFinishUnixTime", CooldownFinishUnixTime);
  fields("RecentlySeenMissionIds", RecentlySeenMissionIds);
  fields("NoRepeatMissionIds", NoRepeatMissionIds);
  fields("CurrentMission", CurrentMission);
  fields("CompletedAttemptIds", CompletedAttemptIds);
  fields("NumberOfListRefreshes", NumberOfListRefreshes);
}

void MissionSaveData::Merge(const MissionSaveData& local, const MissionSaveData& cache,
                            const MissionSaveData& remote) {
  OrderedMap<std::string, std::shared_ptr<CategorizedMissionSlot>> merged;
  // Replaces a missing or null slot with an empty one, so that the slots' Merge gets three valid
  // references.
  const auto slotOf = [](const MissionSaveData& side, const std::string& category) {
    const auto slot = side.ProgressesByCategory.Get(category);
    return slot ? slot : std::make_shared<CategorizedMissionSlot>();
  };
  for (const MissionSaveData* side : {&local, &cache, &remote}) {
    for (const std::string& category : side->ProgressesByCategory.Keys()) {
      if (merged.Contains(category)) continue;
      // Merging into a copy leaves the slot objects that are shared with the old map untouched.
      const auto slot = slotOf(*this, category)->Copy();
      slot->Merge(*slotOf(local, category), *slotOf(cache, category), *slotOf(remote, category));
      merged.Set(category, slot);
    }
  }
  const int32_t completed = MergeUtils::MergeInt(
      local.NumberOfMissionsCompleted, cache.NumberOfMissionsCompleted, remote.NumberOfMissionsCompleted);
  ProgressesByCategory = std::move(merged);
  NumberOfMissionsCompleted = completed;
}

void MissionSaveData::Describe(Fields& fields) {
  fields("ProgressesByCategory", ProgressesByCategory);
  fields("NumberOfMissionsCompleted", NumberOfMissionsCompleted);
  // After reading, categories whose slot turned out null are dropped.
  if (!fields.IsReading()) return;
  for (const std::string& category : ProgressesByCategory.Keys()) {
    if (!ProgressesByCategory.Get(category)) ProgressesByCategory.Remove(category);
  }
}
