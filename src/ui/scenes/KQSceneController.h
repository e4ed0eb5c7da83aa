#pragma once

#include <string>
#include <vector>

#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Signal.h"
#include "presentation/audio/AmbientPlayer.h"
#include "presentation/scenes/BaseSceneContentLoader.h"

/// Base of the controllers of all scenes: starts what starts once, and keeps the player's progress when the
/// application pauses or ends.
class KQSceneController : public BaseSceneContentLoader {
 public:
  /// Hidden while a popup covers the whole screen.
  std::vector<Handle<EngineObject>> CullableItemsWhenCovered;

  /// Inactive in the scene's file, since they ask for the player and the services. They come once the game is
  /// ready: at once, unless this is the first scene.
  std::vector<Handle<EngineObject>> PartsOfTheGame;

  AmbientPlayer Ambiance;
  /// The scene is without background sounds.
  bool StopSceneAmbiance = false;

  void Describe(Fields& fields) override;
  void ShowCullableItems(bool isShown) override;
  /// Writes to the log for developers only.
  void ReportTime(const std::string& step) override;
  /// The debug features were switched.
  virtual void RefreshDebugSettings() {}

 protected:
  // Overrides call these too.
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  virtual void OnApplicationWillQuit() {}
  bool ShouldReportLag() const override;
  /// True once the game is ready; from then on these parts are there.
  bool ShowPartsOnceReady();

 private:
  void OnApplicationPause(bool isPaused);
  void OnApplicationQuit();
  bool CanSavePlayer() const;

  Subscription _onPause, _onQuit;
  bool _didSaveOnPause = false;
  bool _didMissResumeOnStartup = false;
};
