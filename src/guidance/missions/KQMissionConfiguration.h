#pragma once

#include "framework/profiles/ProfileConverter.h"

/// Which classes the data of missions may name. A new objective or condition has a line here.
struct KQMissionConfiguration {
  static std::shared_ptr<const BaseProfileConverter> PrerequisiteConverter();
  static std::shared_ptr<const BaseProfileConverter> ObjectiveConverter();
  static std::shared_ptr<const BaseProfileConverter> MissionConverter();
};
