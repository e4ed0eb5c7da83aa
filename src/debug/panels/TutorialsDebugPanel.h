#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

class TutorialSequence;

/// For who writes tutorials: tries one out, and reads their files again while the game runs.
class TutorialsDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;

 private:
  void AddTutorial(const std::string& identifier, const std::shared_ptr<TutorialSequence>& tutorial);
};
