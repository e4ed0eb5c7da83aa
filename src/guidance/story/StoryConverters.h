#pragma once

#include "framework/profiles/ProfileConverter.h"

/// Converters that select the classes of deliveries, their progress and narrative extensions.
struct StoryConverters {
  static ConverterList All();
};
