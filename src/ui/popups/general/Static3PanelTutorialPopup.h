#pragma once

#include "ui/popups/general/TutorialExplanationPopup.h"

/// Explains something with up to three pictures side by side.
class Static3PanelTutorialPopup : public TutorialExplanationPopup {
 public:
  static constexpr const char* ClassName = "Static3PanelTutorialPopup";
  /// Parents of the pictures, in order.
  std::vector<Handle<EngineObject>> Containers;

  void Describe(Fields& fields) override;
  void Populate(const std::string& tutorialId, Action completion);
};
