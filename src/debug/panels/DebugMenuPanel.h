#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

/// Common base of the debug menu and the shorter menu for reviewers. Each function adds the rows of one
/// topic.
class DebugMenuPanel : public SimpleDebugWindowPanel {
 protected:
  static constexpr const char* UniversePanel = "debug_universe";

  void AddUniverseSelector();
  void AddServerOptions();
  void AddResetOfAccount();
  void AddContentOptions(const std::string& deleteTitle);
  void AddContentViewers();
  void AddPersistantSwitches();
};

/// Short menu for reviewers of builds.
class ReviewDebugPanel : public DebugMenuPanel {
 public:
  static constexpr const char* ClassName = "ReviewDebugPanel";

 protected:
  void AddOptions() override;
};
