#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Component.h"

class DynamicPrefabLoader;

/// Base of the scenes' controllers: knows when the template packs that the scene wants have loaded, and
/// measures how long the scene took.
class BaseSceneContentLoader : public Component {
 public:
  using Action = std::function<void()>;

  /// The class name of the controller whose scene loaded last.
  static inline std::string LastSceneLoaded;

  static BaseSceneContentLoader* GetLoader();
  /// The loader must end its part with `RemoveLoader` before it goes.
  static void AddLoader(DynamicPrefabLoader& loader);
  static void RemoveLoader(DynamicPrefabLoader& loader);

  // Without a scene's controller these call back at once.
  /// At the earliest in the next frame.
  static void DoOnLoadOfScene(Action callback);
  /// Within the call when all has loaded already.
  static void WaitOnDynamicPrefabs(Action callback);
  /// Has all packs loaded anew for this scene.
  static void ReloadThisScene(Action callback);

  bool HasLoadedDynamicPrefabs() const { return _hasLoadedDynamicPrefabs; }
  bool CheckIfDynamicPrefabsLoaded();
  void SceneBeganLoading();
  void SceneEndedLoading();

  /// What a popup over the whole screen covers.
  virtual void ShowCullableItems(bool isShown) {}
  virtual bool ShouldReportLag() const { return false; }
  virtual float LagReportSeconds() const { return 0.1f; }
  virtual void ReportTime(const std::string& step);
  /// For the log and analytics.
  virtual const char* GetClassName() const = 0;

 protected:
  void OnFrame() override;
  void OnDestroy() override;

 private:
  float SecondsSinceStart() const;

  /// Milliseconds since launch.
  float _loadStartTime = 0;
  bool _hasLoadedDynamicPrefabs = false;
  std::vector<DynamicPrefabLoader*> _loaders;
};
