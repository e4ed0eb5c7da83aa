#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

class TutorialSequence;

/// Tries out tutorials, and reloads their files while the game is running.
class TutorialsDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;

 private:
  void AddTutorial(const std::string& identifier, const std::shared_ptr<TutorialSequence>& tutorial);
};
