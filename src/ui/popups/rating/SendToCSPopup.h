#pragma once

#include "presentation/popups/Popup.h"

/// Offers to contact customer support.
class SendToCSPopup : public Popup {
 public:
  static constexpr const char* ClassName = "SendToCSPopup";
  /// Opens a conversation with customer support. The popup isn't shown without it.
  static inline Action OpenFeedbackConversation;
  Handle<Button> Submit;

  void Describe(Fields& fields) override;
  void OnStart() override;
};
