#pragma once

#include "ui/popups/general/TutorialExplanationPopup.h"

/// Explains with one panel that shows a rule of the game in motion.
class AnimatedPanelTutorialPopup : public TutorialExplanationPopup {
 public:
  static constexpr const char* ClassName = "AnimatedPanelTutorialPopup";
  /// Where the panel goes.
  Handle<EngineObject> Container;

  void Describe(Fields& fields) override;
  void Populate(const std::string& tutorialId, Action completion);
};
