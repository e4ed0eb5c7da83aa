#pragma once

#include "framework/profiles/Dto.h"

/// Progress of tutorials that are shown once per level.
class TutorialProgressPlayerData : public PlayerRecord<TutorialProgressPlayerData> {
 public:
  /// By tutorial concept and exported location of the level. True if completed.
  OrderedMap<std::string, OrderedMap<std::string, bool>> ProgressGroupedByConceptForEachLevel;

  // The arguments are a tutorial concept and a level's exported location.
  void MarkTutorialCompleted(const std::string& tutorial, const std::string& levelLocationExport) {
    ProgressGroupedByConceptForEachLevel[tutorial].Set(levelLocationExport, true);
  }
  bool HasCompleted(const std::string& tutorial, const std::string& levelLocationExport) const;
  void Debug_ClearAllProgress() { ProgressGroupedByConceptForEachLevel.Clear(); }

  void Merge(const TutorialProgressPlayerData& local, const TutorialProgressPlayerData& cache,
             const TutorialProgressPlayerData& remote) override;
  void Describe(Fields& fields) override;
};
