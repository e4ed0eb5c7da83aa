#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

/// A row of buttons, each with an action of the caller's. The actions close the popup themselves.
class MultiActionPopup : public Popup {
 public:
  static constexpr const char* ClassName = "MultiActionPopup";
  /// Some places may be empty.
  std::vector<Handle<Button>> ActionButtons;
  Handle<Label> Body;

  void Describe(Fields& fields) override;
  /// One action for each button, in their order. Any other number closes the popup.
  virtual void Populate(std::vector<Action> actions);
  void Okay(size_t index);

 protected:
  std::vector<Action> OnOkayActions;
};
