#pragma once

#include "presentation/popups/Popup.h"

/// Answers what players often ask, and leads to the team.
class HelpPopup : public Popup {
 public:
  static constexpr const char* ClassName = "HelpPopup";
  Handle<Button> WriteButton;

  void Describe(Fields& fields) override;
  void OnStart() override;
};
