#pragma once

#include "framework/profiles/ProfileConverter.h"

/// JSON converters for deliveries, their progress and their narrative extensions.
struct StoryConverters {
  static ConverterList All();
};
