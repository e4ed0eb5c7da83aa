#pragma once

#include "presentation/popups/Popup.h"

/// Asks for confirmation. Only the OK button runs the action.
class SimpleActionPopup : public Popup {
 public:
  static constexpr const char* ClassName = "SimpleActionPopup";
  Handle<Button> OkayButton;

  void Describe(Fields& fields) override;
  void Populate(Action onOkay) { OnOkayAction = std::move(onOkay); }
  void OnStart() override;
  void Okay();

 protected:
  Action OnOkayAction;
};
