#pragma once

#include "framework/profiles/Dto.h"

/// The player's progress in a universe.
class UniverseProgressProfile : public ExtendableDto<UniverseProgressProfile> {
 public:
  std::string UniverseKey;

  /// Call it before the first use.
  virtual void Initialize(const std::string& universeKey) { UniverseKey = universeKey; }
  void Describe(Fields& fields) override {
    ExtendableDto::Describe(fields);
    fields("UniverseKey", UniverseKey);
  }

 protected:
  using ExtendableDto::ExtendableDto;
};
