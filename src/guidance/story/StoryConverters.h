#pragma once

#include "framework/profiles/ProfileConverter.h"

/// Choose the classes of deliveries, of the player's progress with them, and of what is told.
struct StoryConverters {
  static ConverterList All();
};
