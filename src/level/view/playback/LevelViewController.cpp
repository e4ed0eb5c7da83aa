/*
 * Runs one level's views frame by frame. Each frame the PackageController moves its queues first,
 * and the cycle here then judges readiness and blocking from the fresh state. A package that
 * reaches DoUpdate is offered to the registered views, and the ones that accept it share the duty
 * of completing it through marks on its watcher. Readiness needs finished setup, views that are
 * all ready and the official start; closing the session and the display depends on it.
 */
#include "level/view/playback/LevelViewController.h"

#include <algorithm>

#include "framework/core/Log.h"
#include "level/engine/session/LevelViewUpdateResponder.h"

namespace {
const Logger logger("LevelViewController");
}

LevelViewController::LevelViewController() : Controller(std::make_shared<PackageController>(*this)) {}

void LevelViewController::OnFrame() {
  Controller->DoUpdateCycle();
  DoUpdateCycle();
}

void LevelViewController::OnDestroy() {
  // Cuts the link from the view side too, so a view destroyed later doesn't call RemoveView on a
  // controller that is gone.
  for (ModuleView* view : Views) view->Accessor = nullptr;
  Views.clear();
}

void LevelViewController::DoUpdateCycle() {
  // With no views at all this holds as soon as setup is complete. The action runs before the flag
  // is set, so IsReady is still false inside it.
  if (AreAllModulesSetup && !AreAllReadyForStart &&
      std::all_of(Views.begin(), Views.end(), [](ModuleView* view) { return view->IsReadyForStart; })) {
    if (OnAllAreReadyForStartAction) OnAllAreReadyForStartAction();
    AreAllReadyForStart = true;
  }
  ILevelSessionAccessor* callbacks = GetCallbacks();
  if (!callbacks) return;
  if (!IsBlocked()) {
    AttemptToEndInputBlocking(*callbacks);
    if (!IsDisplayClosed && BlocksFromSessionCompletion <= 0) IsDisplayClosed = CloseDisplay(*callbacks);
  }
  // Tests IsReady instead of IsBlocked, so closing is attempted even while a package is being
  // shown.
  if (!IsSessionClosed && IsReady()) IsSessionClosed = AttemptToCloseSession(*callbacks);
}

void LevelViewController::DoUpdate(const WatcherPtr& watcher) {
  std::vector<ModuleView*> accepting;
  for (ModuleView* view : Views) {
    if (view->IsAppropriateUpdaterForPackage(*watcher->Package)) accepting.push_back(view);
  }
  if (accepting.empty()) {
    watcher->MarkCompleted();
    return;
  }
  // Set before any view starts: otherwise a view that gives its mark at once would complete the package.
  watcher->RequireMarks(static_cast<int>(accepting.size()) - 1);
  for (ModuleView* view : accepting) {
    // A view that claims its mark lowers this count. If the count is no lower after an exception,
    // no mark was claimed and the catch block gives one in its place.
    const int unclaimed = watcher->CountUnclaimedMarks();
    try {
      view->DoUpdate(watcher);
    } catch (const std::exception& error) {
      // Skips the package, because waiting for it would block the level forever. Marks claimed with
      // `MakeMark` are given even after a failure, so they aren't replaced here.
      logger.Error("{} could not show a package: {}", view->Object().Path(), error.what());
      if (watcher->CountUnclaimedMarks() >= unclaimed) watcher->MarkCompleted();
    }
  }
}

void LevelViewController::ClearViews() {
  // Walks a copy, because a view that is removed during Clean would invalidate an iterator over
  // Views.
  for (ModuleView* view : std::vector<ModuleView*>(Views)) view->Clean();
}

void LevelViewController::AddView(ModuleView& view) {
  // The accessor comes first so that AddedToController can already use it. Canvases are applied
  // only here, so ones set later don't reach this view.
  view.Accessor = this;
  view.AddedToController(*this);
  if (auto* user = dynamic_cast<ICanvasUser*>(&view)) user->ApplyCanvasExtensions(Canvases);
  Views.push_back(&view);
}

void LevelViewController::RemoveView(ModuleView& view) {
  std::erase(Views, &view);
}

void LevelViewController::DoDelayAction(std::function<void()> action, float time) {
  Delay(std::move(action), time * ActiveSpeedMultiplier());
}

ILevelSessionAccessor* LevelViewController::GetCallbacks() const {
  return Controller->Updater ? Controller->Updater->SessionCallbacks : nullptr;
}

void LevelViewController::SetUpdater(std::shared_ptr<LevelViewUpdateResponder> updater) {
  Controller->Updater = std::move(updater);
}

void LevelViewController::DidCompleteModuleSetupWithReadyAction(std::function<void()> onReady) {
  OnAllAreReadyForStartAction = std::move(onReady);
  AreAllModulesSetup = true;
}

bool LevelViewController::IsReady() const {
  return AreAllModulesSetup && AreAllReadyForStart && !_isWaitingForOfficialStart;
}

bool LevelViewController::IsBlocked() const {
  return !IsReady() || IsPackagePresentationRunning() || Controller->PauseUpdateDequeuing;
}
