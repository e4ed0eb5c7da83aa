/*
 * Abstract interface through which callers read audio ids and descriptions without depending on
 * where they are kept.
 */
#pragma once

#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"

/// Lists audio ids with their descriptions.
class IAudioIdOptionsAccessor {
 public:
  virtual ~IAudioIdOptionsAccessor() = default;
  virtual std::vector<std::string> GetAudioOptions() const = 0;
  virtual OrderedMap<std::string, std::string> GetAudioDescriptionsById() const = 0;
};
