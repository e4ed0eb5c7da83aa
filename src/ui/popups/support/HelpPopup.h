#pragma once

#include "presentation/popups/Popup.h"

/// Answers frequently asked questions, and leads to support.
class HelpPopup : public Popup {
 public:
  static constexpr const char* ClassName = "HelpPopup";
  Handle<Button> WriteButton;

  void Describe(Fields& fields) override;
  void OnStart() override;
};
