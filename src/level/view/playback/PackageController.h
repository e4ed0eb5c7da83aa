#pragma once

#include <deque>

#include "framework/core/Signal.h"
#include "level/view/playback/BaseUpdatePackageWatcher.h"

class LevelViewUpdateResponder;

/// What the package controller asks of the view controller.
class IPackageControllerResponder {
 public:
  virtual ~IPackageControllerResponder() = default;
  virtual void DoDelayAction(std::function<void()> action, float time) = 0;
  virtual void DoUpdate(const WatcherPtr& watcher) = 0;
  virtual bool IsWaitingForOfficialStart() const = 0;
  virtual void SetIsWaitingForOfficialStart(bool isWaiting) = 0;
  virtual void ClearViews() = 0;
};

/// Takes the session's packages and plays them one after the other. Owned by the view controller.
class PackageController : public IUpdateWatcherResponder,
                          public std::enable_shared_from_this<PackageController> {
 public:
  explicit PackageController(IPackageControllerResponder& responder) : _responder(responder) {}

  void DoUpdateCycle();
  void SearchForNewPackages();
  void CheckQueue();
  void StartTopLevelPackage(WatcherPtr watcher);
  void SearchForReadyToUpdate();
  void AddWatcherToBeRunNextUpdateLoop(WatcherPtr watcher) override;
  WatcherPtr MakeWatcherFromPackage(BaseUpdatePackageWatcher::PackagePtr package);
  void DoDelayAction(std::function<void()> action, float time) override;
  bool IsPackagePresentationRunning() const { return ActivePackage != nullptr; }

  BaseUpdatePackageWatcher::PackagePtr LastPackage;
  WatcherPtr ActivePackage;
  std::deque<WatcherPtr> PackageQueue;
  std::deque<WatcherPtr> ReadyToUpdateQueue;
  /// The session's; none until the scene has started it.
  std::shared_ptr<LevelViewUpdateResponder> Updater;
  bool PauseSearchForNewPackages = false;
  bool PauseUpdateDequeuing = false;
  bool PauseUpdatePlaying = false;
  /// Multiplies every delay and duration of the showing.
  float SpeedMultiplier = 1;
  /// Each time a top-level package starts.
  Signal<> DequeueResponse;

 private:
  IPackageControllerResponder& _responder;
};
