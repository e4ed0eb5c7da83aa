#pragma once

#include "framework/profiles/ProfileConverter.h"

/// Select the classes of deliveries, progress and narratives when reading.
struct StoryConverters {
  static ConverterList All();
};
