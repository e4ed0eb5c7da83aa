#pragma once

#include "ui/popups/general/TutorialExplanationPopup.h"

/// Explains something with an animated panel.
class AnimatedPanelTutorialPopup : public TutorialExplanationPopup {
 public:
  static constexpr const char* ClassName = "AnimatedPanelTutorialPopup";
  /// Parent of the panel.
  Handle<EngineObject> Container;

  void Describe(Fields& fields) override;
  void Populate(const std::string& tutorialId, Action completion);
};
