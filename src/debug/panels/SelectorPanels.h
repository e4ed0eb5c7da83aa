#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"

/// Opens popups that are rare in normal play.
class PopupSelectorPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;

 private:
  /// Adds a row that opens a popup and closes this page.
  void PopupOption(const std::string& title, std::function<void()> open);
};

/// Replays the last plays of this device.
class ReplaySelectorPanel : public SimpleDebugWindowPanel {
 public:
  /// Plays the recording in the level scene. Does nothing if it is empty.
  static void PlayReplay(const std::string& recording);

 protected:
  void AddOptions() override;
};

/// Selects the universe shown by the map.
class UniverseSelectorPanel : public SimpleDebugWindowPanel {
 public:
  static constexpr const char* ClassName = "UniverseSelectorPanel";
  /// Empty: all.
  std::vector<std::string> AllowedUniverses;

  void Describe(Fields& fields) override { fields("AllowedUniverses", AllowedUniverses); }
  static void SwitchToUniverse(const std::string& id);

 protected:
  void AddOptions() override;
};
