#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

/// Opens popups that are hard to meet while playing.
class PopupSelectorPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;

 private:
  /// Leaves this page, too.
  void PopupOption(const std::string& title, std::function<void()> open);
};

/// Shows the last plays of this device once more.
class ReplaySelectorPanel : public SimpleDebugWindowPanel {
 public:
  /// In the level scene. Nothing for a play that was kept without its recording.
  static void PlayReplay(const std::string& recording);

 protected:
  void AddOptions() override;
};

/// Chooses which universe the map shows.
class UniverseSelectorPanel : public SimpleDebugWindowPanel {
 public:
  static constexpr const char* ClassName = "UniverseSelectorPanel";
  /// Empty: all of them.
  std::vector<std::string> AllowedUniverses;

  void Describe(Fields& fields) override { fields("AllowedUniverses", AllowedUniverses); }
  static void SwitchToUniverse(const std::string& id);

 protected:
  void AddOptions() override;
};
