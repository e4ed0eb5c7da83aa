#pragma once

#include "framework/profiles/DtoJsonConverter.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "meta/player/LiveOpsTrackingData.h"

/// Which classes the files of events may name, and the player's records of them. It knows those of this
/// folder; the start of the game adds what other rooms have for events.
struct KQLiveOpsConfig {
  KQLiveOpsConfig();
  ConverterList Converters() const {
    return {DataConverter, ActionConverter, FormatConverter, ExtensionConverter};
  }

  std::shared_ptr<DtoJsonConverter<LiveOpsEventData>> DataConverter =
      std::make_shared<DtoJsonConverter<LiveOpsEventData>>();
  std::shared_ptr<ClassIdJsonConverter<LiveOpsPromptAction>> ActionConverter =
      std::make_shared<ClassIdJsonConverter<LiveOpsPromptAction>>();
  std::shared_ptr<ClassIdJsonConverter<LiveOpsPrompt>> FormatConverter =
      std::make_shared<ClassIdJsonConverter<LiveOpsPrompt>>();
  std::shared_ptr<ClassIdJsonConverter<LiveOpsExtension>> ExtensionConverter =
      std::make_shared<ClassIdJsonConverter<LiveOpsExtension>>();
};
