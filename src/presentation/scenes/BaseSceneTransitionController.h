#pragma once

#include <functional>
#include <string>

#include "engine/utilities/SerializedDictionary.h"
#include "presentation/scenes/BaseTransitionView.h"

/// Changes the scenes: covers the screen with a view chosen by the scene that is left, loads the next one and
/// uncovers the screen when that scene reports by name that it is ready. Also blocks touches for others. One
/// lives at a time, on an object that it keeps across scenes, with its views and the blocker below it.
class BaseSceneTransitionController : public Component {
 public:
  using Action = std::function<void()>;
  using BoolAction = std::function<void(bool)>;
  static constexpr const char* ClassName = "BaseSceneTransitionController";

  static BaseSceneTransitionController* Instance() { return _instance.Get(); }

  /// Views by the name of the scene that is left.
  SerializedPrefabDictionary Prefabs;
  /// For the other scenes.
  Handle<EngineObject> DefaultTransition;
  /// Covers the screen and takes all touches.
  Handle<EngineObject> UiBlocker;
  std::function<bool()> UseAsyncSceneLoading = [] { return true; };
  std::function<bool()> ShouldTraceLoading = [] { return false; };

  void Describe(Fields& fields) override;

  static void TransitionToScene(const std::string& scene, bool isImmediate);
  /// Keeps the view that is already up.
  static void TransitionToSceneWithExistingTransitionView(const std::string& scene, bool isImmediate);
  /// Covers the screen for a scene that renews itself.
  static void ReloadScene(bool forceReload, Action afterInitialAnimation, bool isImmediate);
  /// A new scene calls this with its own name when it can be shown.
  static void SceneHasLoaded(const std::string& scene, Action onCompletion = nullptr);
  static void ShowDefaultTransition(bool isImmediate);
  static void HideDefaultTransition();
  /// The action gets false when there is no view to show.
  static void ShowTransition(const std::string& type, const std::string& prefabKey, BoolAction onComplete,
                             bool isImmediate);
  /// Only removes a view that was shown for the same type. The action gets false when nothing was hidden.
  static void HideTransition(const std::string& type, BoolAction onCompletion);
  static void LoadScene(const std::string& scene);

  /// With a duration above 0 the block ends by itself.
  static void BlockUi(float duration = 0);
  /// Refused while scenes change.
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
  Handle<BaseTransitionView> _activeObject;
  std::string _allowedTransition;
};

/// The game's own: scenes load at once, behind the view.
class SceneTransitionController : public BaseSceneTransitionController {
 public:
  static constexpr const char* ClassName = "SceneTransitionController";
  SceneTransitionController();
};
