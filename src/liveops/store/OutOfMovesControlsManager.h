#pragma once

#include "framework/content/Content.h"
#include "framework/localization/LocalizedText.h"

/// Appearance of the popup that offers more moves.
class OutOfMovesVisualsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "OutOfMovesVisualsProfile";
  static constexpr const char* ContentVariableKey = "OOM.Visuals";

  bool IsSimplifiedUiEnabled = false;
  // Texts of the buttons in the simple layout. Empty: default.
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

/// Provides the appearance of the offer to continue. Owned by the application context.
class OutOfMovesControlsManager {
 public:
  const OutOfMovesVisualsProfile& GetTriggers() const { return *_visuals; }

 private:
  Content<OutOfMovesVisualsProfile> _visuals;
};
