#pragma once

#include "engine/widgets/Label.h"
#include "ui/drawer/AudioSettings.h"

/// Drawer window with the player's settings and a button back to the title.
class SettingsWindow : public AudioSettings {
 public:
  static constexpr const char* ClassName = "SettingsWindow";
  Handle<Button> HomeButton;
  Handle<Label> PlayerIDLabel, VersionNumberLabel;
  /// Optional. Shown while the game isn't logged in to the back end.
  Handle<EngineObject> StatusView;
  /// Disables the debug features, or enables them again. Only shown in developer builds.
  Handle<Button> DebugButton;

  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override;
};
