#pragma once

#include <string>

/// A scene's background sounds: a loop of its theme, and now and then something over it.
class AmbientPlayer {
 public:
  std::string ThemeName;
  bool HasStartedAmbiance = false;

  /// Every frame.
  void Play();
  /// An empty theme keeps the old one.
  void SwitchToNewTheme(const std::string& themeName);
};
