#pragma once

#include "framework/profiles/Dto.h"

/// The tutorials that are shown once for each level.
class TutorialProgressPlayerData : public PlayerRecord<TutorialProgressPlayerData> {
 public:
  /// Tutorial concept, then the level's exported location; true when it was completed there.
  OrderedMap<std::string, OrderedMap<std::string, bool>> ProgressGroupedByConceptForEachLevel;

  void Describe(Fields& fields) override {
    fields("ProgressGroupedByConceptForEachLevel", ProgressGroupedByConceptForEachLevel);
  }
};
