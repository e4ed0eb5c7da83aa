#pragma once

#include "framework/profiles/DtoJsonConverter.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "meta/player/LiveOpsTrackingData.h"

/// Classes that event files and the player's records of events can refer to. Contains the classes of this
/// module; others are added at the start of the game.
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
