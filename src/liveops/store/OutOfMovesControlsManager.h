#pragma once

#include "framework/content/Content.h"
#include "framework/localization/LocalizedText.h"

/// How the popup looks that offers more moves.
class OutOfMovesVisualsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "OutOfMovesVisualsProfile";
  static constexpr const char* ContentVariableKey = "OOM.Visuals";

  bool IsSimplifiedUiEnabled = false;
  // In the simple look, on its buttons; empty: as always.
  LocalizedText OptionalPlayOnText;
  LocalizedText OptionalEndLevelText;

  OutOfMovesVisualsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override {
    LiveOpsVariableProfile::Describe(fields);
    fields("IsSimplifiedUiEnabled", IsSimplifiedUiEnabled);
    fields("OptionalPlayOnText", OptionalPlayOnText);
    fields("OptionalEndLevelText", OptionalEndLevelText);
  }
};

/// Knows how the player is to be asked to play on. Owned by the application context.
class OutOfMovesControlsManager {
 public:
  const OutOfMovesVisualsProfile& GetTriggers() const { return *_visuals; }

 private:
  Content<OutOfMovesVisualsProfile> _visuals;
};
