#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

/// A popup with any number of buttons, whose actions come from the caller. A button only closes the popup if
/// its action does.
class MultiActionPopup : public Popup {
 public:
  static constexpr const char* ClassName = "MultiActionPopup";
  /// Entries may be null.
  std::vector<Handle<Button>> ActionButtons;
  Handle<Label> Body;

  void Describe(Fields& fields) override;
  /// Requires one action per button, in the same order. Otherwise the popup closes.
  virtual void Populate(std::vector<Action> actions);
  void Okay(size_t index);

 protected:
  std::vector<Action> OnOkayActions;
};
