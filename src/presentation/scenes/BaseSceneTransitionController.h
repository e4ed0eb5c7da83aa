#pragma once

#include <functional>
#include <string>

#include "engine/utilities/SerializedDictionary.h"
#include "presentation/scenes/BaseTransitionView.h"

/// Changes scenes: covers the screen with a view that depends on the current scene, loads the next scene, and
/// removes the view when that scene reports that it is ready. Can also block the UI. There is one instance on
/// a persistent object, with the views and the blocker below it.
class BaseSceneTransitionController : public Component {
 public:
  using Action = std::function<void()>;
  using BoolAction = std::function<void(bool)>;
  static constexpr const char* ClassName = "BaseSceneTransitionController";

  static BaseSceneTransitionController* Instance() { return _instance.Get(); }

  /// Transition views by the name of the scene being left.
  SerializedPrefabDictionary Prefabs;
  /// Used for all other scenes.
  Handle<EngineObject> DefaultTransition;
  /// Covers the screen and receives all touches.
  Handle<EngineObject> UiBlocker;
  std::function<bool()> UseAsyncSceneLoading = [] { return true; };
  std::function<bool()> ShouldTraceLoading = [] { return false; };

  void Describe(Fields& fields) override;

  static void TransitionToScene(const std::string& scene, bool isImmediate);
  /// Keeps a view that is already visible.
  static void TransitionToSceneWithExistingTransitionView(const std::string& scene, bool isImmediate);
  /// Covers the screen, reloads the current scene if forceReload is true, and then runs the action.
  static void ReloadScene(bool forceReload, Action afterInitialAnimation, bool isImmediate);
  /// A new scene calls this with its own name when it is ready.
  static void SceneHasLoaded(const std::string& scene, Action onCompletion = nullptr);
  static void ShowDefaultTransition(bool isImmediate);
  static void HideDefaultTransition();
  /// The action receives false if there is no view to show.
  static void ShowTransition(const std::string& type, const std::string& prefabKey, BoolAction onComplete,
                             bool isImmediate);
  /// Only removes views shown with the same type. The action receives false if nothing was removed.
  static void HideTransition(const std::string& type, BoolAction onCompletion);
  static void LoadScene(const std::string& scene);

  /// With a positive duration the block ends automatically, unless another one is still active.
  static void BlockUi(float duration = 0);
  /// Ignored during a transition.
  static void UnBlockUi();
  static bool IsTransitioning();
  static bool IsUiBlocked();
  static void ReportTime(const std::string& step);

  void ClearActive();
  void ClearObject(EngineObject* object);
  void Clear(EngineObject* object);

  bool IsTransitionInProgress() const { return _isTransitionInProgress; }
  void SetIsTransitionInProgress(bool isInProgress);

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  static inline Handle<BaseSceneTransitionController> _instance;

  bool _isTransitionInProgress = false;
  /// The UI was blocked without a duration.
  bool _isBlockUnlimited = false;
  /// Blocks with a duration that hasn't passed yet.
  int _timedBlocks = 0;
  Handle<BaseTransitionView> _activeObject;
  std::string _allowedTransition;
};

/// This game's controller: loads scenes synchronously behind the view.
class SceneTransitionController : public BaseSceneTransitionController {
 public:
  static constexpr const char* ClassName = "SceneTransitionController";
  SceneTransitionController();
};
