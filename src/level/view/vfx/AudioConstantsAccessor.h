/*
 * Merges the base, general and effect constants into one map of ids and descriptions; the plain
 * list of ids is taken from its keys.
 */
#pragma once

#include "framework/values/IAudioIdOptionsAccessor.h"
#include "level/view/vfx/VFXConstants.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioConstants.h"

/// All audio ids, including those of the effects, with descriptions.
class AudioConstantsAccessor : public IAudioIdOptionsAccessor {
 public:
  std::vector<std::string> GetAudioOptions() const override { return GetAudioDescriptionsById().Keys(); }
  // Builds a new map on each call, so changing the result leaves the shared effect list as it is.
  OrderedMap<std::string, std::string> GetAudioDescriptionsById() const override {
    OrderedMap<std::string, std::string> all = BaseAudioConstants::AudioConstantsList();
    for (const auto& more : {AudioConstants::AudioConstantsList(), VFXConstants::GetAllConstants()}) {
      for (const auto& [id, description] : more) all.Set(id, description);
    }
    return all;
  }
};
