#pragma once

#include <functional>

#include "engine/core/Component.h"

/// Listens for the back key, across all scenes.
class AndroidBackHandler : public Component {
 public:
  static constexpr const char* ClassName = "AndroidBackHandler";
  /// True: the game leaves the key to the system, which puts the application in the background.
  static inline std::function<bool()> Handler;
  static constexpr bool UsesBackButton() { return true; }
  /// The window's place, where the system has one for such applications.
  static void MinimizeAndroidApp();

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  static inline Handle<AndroidBackHandler> _instance;
};
