#pragma once

#include "debug/panels/DebugMenuPanel.h"

/// The developers' menu: who plays on this device and with which services, the way to all other pages, and
/// whatever is tried out now and then.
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
  /// One that is kept until the game ends.
  void AddFlag(const std::string& on, const std::string& off, bool& flag);
};
