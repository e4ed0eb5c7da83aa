/*
 * Looks up and merges the completed tutorials, which are grouped by tutorial and then by level.
 * Merge starts from the remote copy, adds or combines the local tutorials, and finally applies
 * local removals.
 */
#include "meta/player/TutorialProgressPlayerData.h"

#include "meta/player/PlayerDataMerge.h"

bool TutorialProgressPlayerData::HasCompleted(const std::string& tutorial,
                                              const std::string& levelLocationExport) const {
  // A tutorial without an entry counts as not completed.
  const auto* levels = ProgressGroupedByConceptForEachLevel.Find(tutorial);
  return levels && levels->Get(levelLocationExport);
}

void TutorialProgressPlayerData::Merge(const TutorialProgressPlayerData& local,
                                       const TutorialProgressPlayerData& cache,
                                       const TutorialProgressPlayerData& remote) {
  const auto& localTutorials = local.ProgressGroupedByConceptForEachLevel;
  const auto& cachedTutorials = cache.ProgressGroupedByConceptForEachLevel;
  auto merged = remote.ProgressGroupedByConceptForEachLevel;
  for (const auto& [tutorial, levels] : localTutorials) {
    if (auto* mergedLevels = merged.Find(tutorial)) {
      PlayerDataMerge::MergeRailroadTutorial(levels, *mergedLevels, cachedTutorials.Get(tutorial));
    } else {
      merged.Set(tutorial, levels);
    }
  }
  // A tutorial in the cache that is missing locally was removed on this device. With cache {A}, an
  // empty local copy and remote {A, B}, only B remains; without this step A would return.
  for (const auto& [tutorial, levels] : cachedTutorials) {
    if (!localTutorials.Contains(tutorial)) merged.Remove(tutorial);
  }
  ProgressGroupedByConceptForEachLevel = std::move(merged);
}

void TutorialProgressPlayerData::Describe(Fields& fields) {
  fields("ProgressGroupedByConceptForEachLevel", ProgressGroupedByConceptForEachLevel);
}
