#pragma once

#include <deque>

#include "framework/core/Signal.h"
#include "level/view/playback/BaseUpdatePackageWatcher.h"

class LevelViewUpdateResponder;

/// Interface of the view controller for PackageController.
class IPackageControllerResponder {
 public:
  virtual ~IPackageControllerResponder() = default;
  virtual void DoDelayAction(std::function<void()> action, float time) = 0;
  virtual void DoUpdate(const WatcherPtr& watcher) = 0;
  virtual bool IsWaitingForOfficialStart() const = 0;
  virtual void SetIsWaitingForOfficialStart(bool isWaiting) = 0;
  virtual void ClearViews() = 0;
};

/// Receives the session's packages and plays them in sequence. Owned by the view controller.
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
  /// Source of the packages. Null until the scene has created the session.
  std::shared_ptr<LevelViewUpdateResponder> Updater;
  bool PauseSearchForNewPackages = false;
  bool PauseUpdateDequeuing = false;
  bool PauseUpdatePlaying = false;
  /// Factor for delays and durations in the views. Smaller values are faster.
  float SpeedMultiplier = 1;
  /// Sent when a top-level package starts.
  Signal<> DequeueResponse;

 private:
  IPackageControllerResponder& _responder;
};
