#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"

/// Drawer window with the player's settings and a button back to the title.
class SettingsWindow : public Component {
 public:
  static constexpr const char* ClassName = "SettingsWindow";
  Handle<Toggle> SoundFXToggle, MusicToggle;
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

 private:
  void ToggleSoundFX(bool isOn);
  void ToggleMusic(bool isOn);
};
