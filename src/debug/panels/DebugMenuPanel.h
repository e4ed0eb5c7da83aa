#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

/// What the developers' menu and the shorter one for reviews have in common. Each operation adds its rows.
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

/// The short menu for people who review builds.
class ReviewDebugPanel : public DebugMenuPanel {
 public:
  static constexpr const char* ClassName = "ReviewDebugPanel";

 protected:
  void AddOptions() override;
};
