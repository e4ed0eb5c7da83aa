#pragma once

#include "framework/profiles/ProfileConverter.h"

/// Classes that mission data can refer to. Add a line for each new objective or condition.
struct KQMissionConfiguration {
  static std::shared_ptr<const BaseProfileConverter> PrerequisiteConverter();
  static std::shared_ptr<const BaseProfileConverter> ObjectiveConverter();
  static std::shared_ptr<const BaseProfileConverter> MissionConverter();
};
