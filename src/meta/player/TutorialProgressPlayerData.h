#pragma once

#include "framework/profiles/Dto.h"

/// The tutorials that are shown once for each level.
class TutorialProgressPlayerData : public PlayerRecord<TutorialProgressPlayerData> {
 public:
  /// Tutorial concept, then the level's exported location; true when it was completed there.
  OrderedMap<std::string, OrderedMap<std::string, bool>> ProgressGroupedByConceptForEachLevel;

  // A tutorial's concept, and the exported location of a level.
  void MarkTutorialCompleted(const std::string& tutorial, const std::string& levelLocationExport) {
    ProgressGroupedByConceptForEachLevel[tutorial].Set(levelLocationExport, true);
  }
  bool HasCompleted(const std::string& tutorial, const std::string& levelLocationExport) const;
  void Debug_ClearAllProgress() { ProgressGroupedByConceptForEachLevel.Clear(); }

  void Merge(const TutorialProgressPlayerData& local, const TutorialProgressPlayerData& cache,
             const TutorialProgressPlayerData& remote) override;
  void Describe(Fields& fields) override {
    fields("ProgressGroupedByConceptForEachLevel", ProgressGroupedByConceptForEachLevel);
  }
};
