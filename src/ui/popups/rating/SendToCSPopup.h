#pragma once

#include "presentation/popups/Popup.h"

/// Offers to write to customer support.
class SendToCSPopup : public Popup {
 public:
  static constexpr const char* ClassName = "SendToCSPopup";
  /// Opens the talk with customer support. Until there is one, the popup isn't shown.
  static inline Action OpenFeedbackConversation;
  Handle<Button> Submit;

  void Describe(Fields& fields) override;
  void OnStart() override;
};
