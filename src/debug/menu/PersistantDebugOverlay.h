#pragma once

#include "engine/core/Handle.h"
#include "engine/widgets/Button.h"
#include "ui/video/VideoController.h"

/// Stands over the whole game in developers' builds: opens their menu, by its key or a small button, and
/// shows how fast the frames come. The button and the frames are there while the tools are on.
class PersistantDebugOverlay : public Component {
 public:
  static constexpr const char* ClassName = "PersistantDebugOverlay";
  Handle<Button> DebugButton;
  Handle<EngineObject> FPSCounter;
  /// Holds the film that tells how it all began, and where it is shown.
  Handle<VideoContent> Film;
  /// With a `LogConsole`.
  Handle<EngineObject> Log;

  void Describe(Fields& fields) override;
  void ShowCinematic();

 protected:
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  void Refresh();
  /// Opens the menu, or closes it.
  static void SwitchMenu();

  bool _lastDebug = false;
};
