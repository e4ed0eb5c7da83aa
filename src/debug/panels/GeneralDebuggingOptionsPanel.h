#pragma once

#include "debug/panels/DebugMenuPanel.h"

/// The debug menu: information about the player and the services, links to other pages, and various test
/// functions.
class GeneralDebuggingOptionsPanel : public DebugMenuPanel {
 public:
  static constexpr const char* ClassName = "GeneralDebuggingOptionsPanel";
  std::shared_ptr<ObjectTemplate> LiveOpsMessagePrefab;

  void Describe(Fields& fields) override;

 protected:
  void AddOptions() override;

 private:
  void AddIdentities();
  void AddPanels();
  void AddVideoOptions();
  void AddSceneOptions();
  void AddFailures();
  void AddMapOptions();
  void AddContentTests();
  void AddBackEndOptions();
  void AddSwitches();
  /// Adds a switch that is reset at the next start.
  void AddFlag(const std::string& on, const std::string& off, bool& flag);
};
