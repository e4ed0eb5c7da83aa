/*
 * Covers scene changes with a transition view. `ShowTransition` plays a view and remembers the
 * type that may end it; when the animation is done, its action usually loads the scene.
 * `SceneHasLoaded` must then be called with the same scene name, so that `HideTransition` accepts
 * it and plays the exit. The static functions share the state of one controller: the active view,
 * the allowed type, and the progress flag, which also switches the UI blocker.
 */
#include "presentation/scenes/BaseSceneTransitionController.h"

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Graphics.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/threading/ApplicationLifecycle.h"

namespace {

const Logger logger("BaseSceneTransitionController");
constexpr const char* DefaultType = "default";

std::string ActiveScene() {
  return Engine::Current().GetScenes().Active().Name;
}

}  // namespace

void BaseSceneTransitionController::Describe(Fields& fields) {
  fields("Prefabs", Prefabs);
  fields("DefaultTransition", DefaultTransition);
  fields("UiBlocker", UiBlocker);
}

void BaseSceneTransitionController::OnCreate() {
  // The first controller stays in charge, with its running view. A later one removes itself.
  if (_instance) return Object().Destroy();
  _instance = this;
  // The controller must outlive the scene, so that the next scene can remove the view. Only root objects can
  // be kept.
  if (!Object().Parent()) Object().KeepAcrossScenes();
  // Assigns the function, not its result, so the state is determined when it is asked for.
  DeviceInfo::IsSceneTransitionRunning = IsTransitioning;
}

void BaseSceneTransitionController::OnFrame() {
  // Creating the next scene takes many steps, which should run at the full frame rate.
  if (IsTransitioning() && Graphics::Exists()) Graphics::Current().KeepFullFrameRate();
}

void BaseSceneTransitionController::TransitionToScene(const std::string& scene, bool isImmediate) {
  // The view is chosen by the scene being left, but ended by the new one. From "Map" to "Level",
  // the template key is "Map" and the allowed type is "Level". The action ignores its argument, so
  // the scene is loaded even if there is no view to show.
  ShowTransition(
      scene, ActiveScene(), [scene](bool) { LoadScene(scene); }, isImmediate);
}

void BaseSceneTransitionController::TransitionToSceneWithExistingTransitionView(const std::string& scene,
                                                                                bool isImmediate) {
  BaseSceneTransitionController* self = Instance();
  if (!self) return;
  if (!self->_activeObject) return TransitionToScene(scene, isImmediate);
  // The view on the screen may have been shown for another type, such as the default one. Without
  // this, `SceneHasLoaded` for the new scene would be ignored and the view would stay.
  self->_allowedTransition = scene;
  self->SetIsTransitionInProgress(true);
  LoadScene(scene);
}

void BaseSceneTransitionController::ReloadScene(bool forceReload, Action afterInitialAnimation,
                                                bool isImmediate) {
  const std::string scene = ActiveScene();
  ShowTransition(
      scene, scene,
      [=](bool) {
        // If the scene isn't loaded again, the view stays until `SceneHasLoaded` is called for the
        // current scene.
        if (forceReload) LoadScene(scene);
        SafeInvoke(afterInitialAnimation);
      },
      isImmediate);
}

void BaseSceneTransitionController::SceneHasLoaded(const std::string& scene, Action onCompletion) {
  // The result is dropped: the action also runs if there was no matching view to hide.
  HideTransition(scene, [onCompletion = std::move(onCompletion)](bool) { SafeInvoke(onCompletion); });
}

void BaseSceneTransitionController::ShowDefaultTransition(bool isImmediate) {
  // This type keeps `SceneHasLoaded` for a scene of another name from removing the view.
  // `HideDefaultTransition` ends it.
  ShowTransition(DefaultType, "", nullptr, isImmediate);
}

void BaseSceneTransitionController::HideDefaultTransition() {
  HideTransition(DefaultType, nullptr);
}

void BaseSceneTransitionController::ShowTransition(const std::string& type, const std::string& prefabKey,
                                                   BoolAction onComplete, bool isImmediate) {
  ReportTime("Showing Transition");
  BaseSceneTransitionController* self = Instance();
  if (!self) return;
  self->ClearActive();
  self->_allowedTransition = type;

  const auto prefab = self->Prefabs.Get(prefabKey);
  // A view from a template is a new copy for this transition. The default view is a single object
  // that is shown again each time.
  EngineObject* object =
      prefab ? &HelperEngine::MakeFromPrefab(*prefab, &self->Object(), true) : self->DefaultTransition.Get();
  if (!object) return SafeInvoke(onComplete, false);
  auto* view = object->GetComponent<BaseTransitionView>();
  if (!view) {
    // Must happen before the action, which may load a scene.
    self->ClearObject(object);
    return SafeInvoke(onComplete, false);
  }
  // The flag and the active view must be set before `Play`. If the animation calls back
  // immediately, the action may already load a scene and try to hide the view.
  self->SetIsTransitionInProgress(true);
  object->SetActive(true);
  self->_activeObject = view;
  view->Play([onComplete = std::move(onComplete)] { SafeInvoke(onComplete, true); }, isImmediate);
}

void BaseSceneTransitionController::LoadScene(const std::string& scene) {
  const BaseSceneTransitionController* self = Instance();
  // Without a controller, scenes are loaded asynchronously.
  const bool isAsync = !self || self->UseAsyncSceneLoading();
  ReportTime("Will Load Scene " + scene);
  Scenes& scenes = Engine::Current().GetScenes();
  if (isAsync) {
    scenes.LoadAsync(scene);
    return;
  }
  // If loading fails, no scene would remove the view.
  if (!scenes.Load(scene)) return HideTransition(scene, nullptr);
  ReportTime("Did Load Scene " + scene);
}

void BaseSceneTransitionController::HideTransition(const std::string& type, BoolAction onCompletion) {
  ReportTime("Hiding Transition");
  BaseSceneTransitionController* self = Instance();
  // A late call for another scene must not end the current transition. If "Level" is allowed,
  // hiding "Map" leaves the view alone and reports false.
  if (!self || self->_allowedTransition != type || !self->_activeObject) {
    return SafeInvoke(onCompletion, false);
  }
  // Cleared before the exit starts, so that a second call meanwhile finds no view, and a new
  // transition doesn't remove the one that is still leaving.
  const Handle<BaseTransitionView> outgoing = std::exchange(self->_activeObject, nullptr);
  // The handles are tested in the callback because the controller or the view may be gone when the
  // exit ends.
  outgoing->Exit([controller = Handle(self), outgoing, onCompletion = std::move(onCompletion)] {
    if (controller) {
      // The next transition may have started while this one was ending, possibly with the same view.
      const Handle<BaseTransitionView> next = controller->_activeObject;
      if (outgoing && next != outgoing) controller->ClearObject(&outgoing->Object());
      // Must follow `ClearObject`, which resets the flag. If another transition has started, this
      // sets it again and keeps the UI blocked.
      controller->SetIsTransitionInProgress(bool(next));
    }
    SafeInvoke(onCompletion, true);
  });
}

void BaseSceneTransitionController::BlockUi(float duration) {
  BaseSceneTransitionController* self = Instance();
  if (!self) return;
  ReportTime("BLOCKING UI");
  if (self->UiBlocker) self->UiBlocker->SetActive(true);
  // Without a positive duration, the block lasts until `UnBlockUi` or the end of a transition.
  if (duration <= 0) {
    self->_isBlockUnlimited = true;
    return;
  }
  ++self->_timedBlocks;
  self->Delay(
      [self] {
        // Overlapping blocks end with the last one. For blocks of 1 and 3 seconds started
        // together, the count falls from 2 to 1 after the first and the UI stays blocked; after 3
        // seconds it is 0.
        if (--self->_timedBlocks == 0 && !self->_isBlockUnlimited) UnBlockUi();
      },
      duration);
}

void BaseSceneTransitionController::UnBlockUi() {
  BaseSceneTransitionController* self = Instance();
  // During a transition the blocker must stay. `SetIsTransitionInProgress` switches it off at the
  // end.
  if (!self || IsTransitioning()) return;
  ReportTime("ENABLING UI");
  self->_isBlockUnlimited = false;
  if (self->UiBlocker) self->UiBlocker->SetActive(false);
}

bool BaseSceneTransitionController::IsTransitioning() {
  const BaseSceneTransitionController* self = Instance();
  // Both are needed: while a view plays its exit, it is no longer the active one, but the flag is
  // still set.
  return self && (self->_activeObject || self->_isTransitionInProgress);
}

bool BaseSceneTransitionController::IsUiBlocked() {
  const BaseSceneTransitionController* self = Instance();
  return self && self->UiBlocker && self->UiBlocker->IsActive();
}

void BaseSceneTransitionController::ReportTime(const std::string& step) {
  const BaseSceneTransitionController* self = Instance();
  if (!self || !self->ShouldTraceLoading()) return;
  logger.Trace("Timer | TRANSISTIONS | {} ({})", step, ApplicationLifecycle::GetElapsed());
}

void BaseSceneTransitionController::ClearActive() {
  if (_activeObject) ClearObject(&_activeObject->Object());
}

void BaseSceneTransitionController::ClearObject(EngineObject* object) {
  if (!object) return;
  SetIsTransitionInProgress(false);
  // The default view is needed again, so it is hidden. Other views are copies and are destroyed.
  if (DefaultTransition == object) {
    object->SetActive(false);
  } else {
    object->Destroy();
  }
}

void BaseSceneTransitionController::Clear(EngineObject* object) {
  if (_activeObject && &_activeObject->Object() == object) {
    ClearActive();
    // The default view still exists after being hidden. If the handle were kept, `IsTransitioning`
    // would stay true.
    _activeObject = nullptr;
  } else {
    ClearObject(object);
  }
}

void BaseSceneTransitionController::SetIsTransitionInProgress(bool isInProgress) {
  _isTransitionInProgress = isInProgress;
  // The end of a transition also ends all blocks.
  if (!isInProgress) _isBlockUnlimited = false;
  if (UiBlocker) UiBlocker->SetActive(isInProgress);
}

SceneTransitionController::SceneTransitionController() {
  // With synchronous loading, `LoadScene` learns of a failure and can remove the view.
  UseAsyncSceneLoading = [] { return false; };
  ShouldTraceLoading = DeviceInfo::ShowDebug;
}
