#pragma once

#include "engine/widgets/Button.h"

/// Switches for music and sound effects, in the drawer and in the level's pause popup.
class AudioSettings : public Component {
 public:
  static constexpr const char* ClassName = "AudioSettings";
  Handle<Toggle> SoundFXToggle, MusicToggle;

  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  static void ToggleSoundFX(bool isOn);
  static void ToggleMusic(bool isOn);
};
