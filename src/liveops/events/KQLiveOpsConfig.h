#pragma once

#include "framework/profiles/DtoJsonConverter.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "meta/player/LiveOpsTrackingData.h"

/// Which classes the files of events may name, and the player's records of them. It knows those of this
/// folder; the start of the game adds what other rooms have for events.
struct KQLiveOpsConfig {
  KQLiveOpsConfig();
  ConverterList Converters() const { return {Records, Actions, Prompts, Extensions}; }

  std::shared_ptr<DtoJsonConverter<LiveOpsEventData>> Records =
      std::make_shared<DtoJsonConverter<LiveOpsEventData>>();
  std::shared_ptr<ClassIdJsonConverter<LiveOpsPromptAction>> Actions =
      std::make_shared<ClassIdJsonConverter<LiveOpsPromptAction>>();
  std::shared_ptr<ClassIdJsonConverter<LiveOpsPrompt>> Prompts =
      std::make_shared<ClassIdJsonConverter<LiveOpsPrompt>>();
  std::shared_ptr<ClassIdJsonConverter<LiveOpsExtension>> Extensions =
      std::make_shared<ClassIdJsonConverter<LiveOpsExtension>>();
};
