#pragma once

#include "ui/popups/liveops/LiveOpsPopup.h"

class LiveOpsButton;
class LocalImage;
class ObjectTemplate;

/// A message with a row of buttons.
class LiveOpsSimplePopup : public LiveOpsPopup {
 public:
  static constexpr const char* ClassName = "LiveOpsSimplePopup";
  /// Actions without a matching template have no button.
  std::shared_ptr<ObjectTemplate> ExampleButton, ExamplePurchaseButton, ExampleFacebookButton;
  /// Optional; without it there are no buttons.
  Handle<EngineObject> ButtonContainer;

  void Describe(Fields& fields) override;
  bool Populate(const LiveOpsEventTracker& tracker, const std::shared_ptr<LiveOpsPrompt>& prompt) override;

 private:
  /// Returns null if there is no template.
  Handle<LiveOpsButton> AddButton(const LiveOpsPromptButton& button);
  /// Limits each button to its share of the row's width. Returns the scale of the buttons' contents.
  float ArrangeButtons();
};

/// A simple message with a picture of the event.
class LiveOpsArtworkPopup : public LiveOpsSimplePopup {
 public:
  static constexpr const char* ClassName = "LiveOpsArtworkPopup";
  Handle<LocalImage> Image;

  void Describe(Fields& fields) override;
  bool Populate(const LiveOpsEventTracker& tracker, const std::shared_ptr<LiveOpsPrompt>& prompt) override;
};
