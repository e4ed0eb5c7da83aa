#pragma once

#include "framework/profiles/ProfileConverter.h"

/// Converters for the classes used in mission data. Register new objectives here; for prerequisites, see
/// `Prerequisite`.
struct KQMissionConfiguration {
  static std::shared_ptr<const BaseProfileConverter> PrerequisiteConverter();
  static std::shared_ptr<const BaseProfileConverter> ObjectiveConverter();
  static std::shared_ptr<const BaseProfileConverter> MissionConverter();
};
