#pragma once

#include "framework/profiles/Dto.h"

/// The player's progress through one universe.
class UniverseProgressProfile : public ExtendableDto<UniverseProgressProfile> {
 public:
  std::string UniverseKey;

  /// Before the first use.
  virtual void Initialize(const std::string& universeKey) { UniverseKey = universeKey; }
  void Describe(Fields& fields) override {
    ExtendableDto::Describe(fields);
    fields("UniverseKey", UniverseKey);
  }

 protected:
  using ExtendableDto::ExtendableDto;
};
