#pragma once

#include "engine/core/Handle.h"
#include "engine/widgets/Button.h"
#include "ui/video/VideoController.h"

/// Overlay for debug builds: opens the debug menu with a key or a small button, and shows the frame rate. The
/// button and the frame rate are only visible while the debug tools are on.
class PersistantDebugOverlay : public Component {
 public:
  static constexpr const char* ClassName = "PersistantDebugOverlay";
  Handle<Button> DebugButton;
  Handle<EngineObject> FPSCounter;
  /// Holds the intro video and the place where it is shown.
  Handle<VideoContent> Film;
  /// Contains a `LogConsole`.
  Handle<EngineObject> Log;

  void Describe(Fields& fields) override;
  void ShowCinematic();

 protected:
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  void Refresh();
  /// Opens or closes the menu.
  static void SwitchMenu();

  bool _lastDebug = false;
};
