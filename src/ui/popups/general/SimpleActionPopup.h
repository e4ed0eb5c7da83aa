#pragma once

#include "presentation/popups/Popup.h"

/// Asks before something is done: OK does it, every other way out doesn't.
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
