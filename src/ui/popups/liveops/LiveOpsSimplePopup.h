#pragma once

#include "ui/popups/liveops/LiveOpsPopup.h"

class LiveOpsButton;
class LocalImage;
class ObjectTemplate;

/// A message with a button for each thing that the player may do.
class LiveOpsSimplePopup : public LiveOpsPopup {
 public:
  static constexpr const char* ClassName = "LiveOpsSimplePopup";
  /// One whose look is missing is left out.
  std::shared_ptr<ObjectTemplate> ExampleButton, ExamplePurchaseButton, ExampleFacebookButton;
  /// Optional: without it there are no buttons.
  Handle<EngineObject> ButtonContainer;

  void Describe(Fields& fields) override;
  bool Populate(const LiveOpsEventTracker& tracker, const std::shared_ptr<LiveOpsPrompt>& prompt) override;

 private:
  void AddButton(const LiveOpsPromptButton& button);
  /// Several share the width that there is.
  void FitButtons();
};

/// The same with a picture of the event's own.
class LiveOpsArtworkPopup : public LiveOpsSimplePopup {
 public:
  static constexpr const char* ClassName = "LiveOpsArtworkPopup";
  Handle<LocalImage> Image;

  void Describe(Fields& fields) override;
  bool Populate(const LiveOpsEventTracker& tracker, const std::shared_ptr<LiveOpsPrompt>& prompt) override;
};
