#pragma once

#include <string>
#include <vector>

#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Signal.h"
#include "presentation/audio/AmbientPlayer.h"
#include "presentation/scenes/BaseSceneContentLoader.h"

/// Base of the controllers of the title, map and level scenes. Runs the one-time start actions, and saves the
/// player's progress when the application pauses or ends.
class KQSceneController : public BaseSceneContentLoader {
 public:
  /// Hidden while a popup covers the whole screen.
  std::vector<Handle<EngineObject>> CullableItemsWhenCovered;

  /// Objects that need the player or the services. Inactive in the scene's file and activated when the game
  /// is ready, which is immediately except in the first scene.
  std::vector<Handle<EngineObject>> PartsOfTheGame;

  AmbientPlayer Ambiance;
  /// Disables background sounds in this scene.
  bool StopSceneAmbiance = false;

  void Describe(Fields& fields) override;
  void ShowCullableItems(bool isShown) override;
  /// Only writes to the log while the debug tools are on.
  void ReportTime(const std::string& step) override;
  virtual void RefreshDebugSettings() {}

 protected:
  // Overrides must call these.
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  virtual void OnApplicationWillQuit() {}
  bool ShouldReportLag() const override;
  /// Activates `PartsOfTheGame` if the game is ready, and returns whether it is.
  bool ShowPartsOnceReady();

 private:
  void OnApplicationPause(bool isPaused);
  void OnApplicationQuit();
  bool CanSavePlayer() const;

  Subscription _onPause, _onQuit;
  bool _didSaveOnPause = false;
  bool _didMissResumeOnStartup = false;
};
