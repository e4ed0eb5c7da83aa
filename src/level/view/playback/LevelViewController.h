#pragma once

#include "level/view/playback/ModuleView.h"
#include "level/view/playback/PackageController.h"

/// Holds the views of a level, passes them the session's packages, and tracks when all views are ready and
/// when the level may close. Subclassed by the game.
class LevelViewController : public Component, public IPackageControllerResponder, public IControllerAccessor {
 public:
  LevelViewController();

  void DoDelayAction(std::function<void()> action, float time) override;
  void DoUpdate(const WatcherPtr& watcher) override;
  bool IsWaitingForOfficialStart() const override { return _isWaitingForOfficialStart; }
  void SetIsWaitingForOfficialStart(bool isWaiting) override { _isWaitingForOfficialStart = isWaiting; }
  void ClearViews() override;
  RunningRoutine RunCoroutine(Routine routine) override { return StartRoutine(std::move(routine)); }
  float ActiveSpeedMultiplier() const override { return Controller->SpeedMultiplier; }
  void IncrementSessionEndBlock() override { ++BlocksFromSessionCompletion; }
  void DecrementSessionEndBlock() override { --BlocksFromSessionCompletion; }
  ILevelSessionAccessor* GetCallbacks() const override;
  const std::vector<ModuleView*>& GetViews() const override { return Views; }
  void RemoveView(ModuleView& view) override;

  virtual void DoUpdateCycle();
  /// Called in every frame in which `IsBlocked` is false.
  virtual void AttemptToEndInputBlocking(ILevelSessionAccessor& callbacks) = 0;
  /// Called every frame while `IsReady` is true, until it returns true.
  virtual bool AttemptToCloseSession(ILevelSessionAccessor& callbacks) = 0;
  /// Called in every frame in which `IsBlocked` is false and no session-end block remains, until it returns
  /// true.
  virtual bool CloseDisplay(ILevelSessionAccessor& callbacks) = 0;
  virtual void AddView(ModuleView& view);

  /// True before the start, and while updates are shown or paused. New touches aren't sent to the session
  /// then.
  bool IsBlocked() const;
  bool IsReady() const;
  /// Call it before adding views.
  void SetCanvases(std::vector<Handle<RectTransform>> canvases) { Canvases = std::move(canvases); }
  /// Call it after adding all views. The action runs when they are ready.
  void DidCompleteModuleSetupWithReadyAction(std::function<void()> onReady);
  const std::shared_ptr<LevelViewUpdateResponder>& GetUpdater() const { return Controller->Updater; }
  void SetUpdater(std::shared_ptr<LevelViewUpdateResponder> updater);
  bool IsPackagePresentationRunning() const { return Controller->IsPackagePresentationRunning(); }

  int32_t BlocksFromSessionCompletion = 0;
  bool IsSessionClosed = false;
  bool IsDisplayClosed = false;
  bool AreAllReadyForStart = false;
  bool AreAllModulesSetup = false;
  std::function<void()> OnAllAreReadyForStartAction;
  std::shared_ptr<PackageController> Controller;
  std::vector<ModuleView*> Views;
  std::vector<Handle<RectTransform>> Canvases;

 protected:
  void OnFrame() override;
  void OnDestroy() override;

 private:
  bool _isWaitingForOfficialStart = true;
};
