#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

/// Explains something with a title, a few words and up to three pictures side by side.
class Static3PanelTutorialPopup : public Popup {
 public:
  static constexpr const char* ClassName = "Static3PanelTutorialPopup";
  Handle<Button> OkayButton;
  Handle<Label> TitleLbl, DescriptionLbl;
  /// Where the pictures go, in order.
  std::vector<Handle<EngineObject>> Containers;

  void Describe(Fields& fields) override;
  void Populate(const std::string& tutorialId, Action completion);
  void OnStart() override;
  void Close() override;

 private:
  Action _completion;
};
