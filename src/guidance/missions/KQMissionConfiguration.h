#pragma once

#include "framework/profiles/ProfileConverter.h"

/// Converters for the classes used in mission data. New objectives and prerequisites must be registered here.
struct KQMissionConfiguration {
  static std::shared_ptr<const BaseProfileConverter> PrerequisiteConverter();
  static std::shared_ptr<const BaseProfileConverter> ObjectiveConverter();
  static std::shared_ptr<const BaseProfileConverter> MissionConverter();
};
