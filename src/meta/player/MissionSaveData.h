#pragma once

#include "framework/profiles/Dto.h"

/// Missions by category. No mission of this kind is offered: the record only has its place in the document.
class MissionSaveData : public PlayerRecord<MissionSaveData> {
 public:
  OrderedMap<std::string, AnyValue> ProgressesByCategory;
  int32_t NumberOfMissionsCompleted = 0;

  void Describe(Fields& fields) override {
    fields("ProgressesByCategory", ProgressesByCategory);
    fields("NumberOfMissionsCompleted", NumberOfMissionsCompleted);
  }
};
