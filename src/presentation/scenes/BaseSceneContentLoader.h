#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Component.h"

class DynamicPrefabLoader;

/// Base of scene controllers. Tracks when the template packs needed by the scene are loaded, and measures the
/// loading time.
class BaseSceneContentLoader : public Component {
 public:
  using Action = std::function<void()>;

  /// Class name of the controller of the last loaded scene.
  static inline std::string LastSceneLoaded;

  static BaseSceneContentLoader* GetLoader();
  /// The loader must call `RemoveLoader` before it is destroyed.
  static void AddLoader(DynamicPrefabLoader& loader);
  static void RemoveLoader(DynamicPrefabLoader& loader);

  // Calls back when all packs are loaded, in the next frame at the earliest. Without a scene controller, this
  // and the next two functions call back immediately.
  static void DoOnLoadOfScene(Action callback);
  /// Calls back before returning if everything is loaded.
  static void WaitOnDynamicPrefabs(Action callback);
  /// Loads and unloads content as if the game had just changed to this scene.
  static void ReloadThisScene(Action callback);

  bool HasLoadedDynamicPrefabs() const { return _hasLoadedDynamicPrefabs; }
  bool CheckIfDynamicPrefabsLoaded();
  void SceneBeganLoading();
  void SceneEndedLoading();

  /// Shows or hides parts of the scene that are covered by a full-screen popup.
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
