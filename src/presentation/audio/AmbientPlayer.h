#pragma once

#include <string>

/// Background sounds of a scene: a loop of its theme, and occasional additional sounds.
class AmbientPlayer {
 public:
  std::string ThemeName;
  bool HasStartedAmbiance = false;

  /// Call it every frame.
  void Play();
  /// An empty theme keeps the current one.
  void SwitchToNewTheme(const std::string& themeName);
};
