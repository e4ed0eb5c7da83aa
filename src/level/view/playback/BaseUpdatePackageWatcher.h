#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "level/engine/session/UpdatePackage.h"

class BaseUpdatePackageWatcher;
using WatcherPtr = std::shared_ptr<BaseUpdatePackageWatcher>;

/// Interface of PackageController for the watchers.
class IUpdateWatcherResponder {
 public:
  virtual ~IUpdateWatcherResponder() = default;
  virtual void AddWatcherToBeRunNextUpdateLoop(WatcherPtr watcher) = 0;
  virtual void DoDelayAction(std::function<void()> action, float time) = 0;
};

/// Tracks the playback of a package, which ends after a number of marks (calls of `MarkCompleted`): one for
/// each view that accepts the package, plus those added by `RequireMarks`.
class BaseUpdatePackageWatcher : public std::enable_shared_from_this<BaseUpdatePackageWatcher> {
 public:
  using PackagePtr = std::shared_ptr<const BaseUpdatePackage>;

  BaseUpdatePackageWatcher(PackagePtr package, std::weak_ptr<IUpdateWatcherResponder> controller,
                           std::weak_ptr<BaseUpdatePackageWatcher> parent);
  virtual ~BaseUpdatePackageWatcher() = default;
  /// Also creates watchers for all nested packages.
  static WatcherPtr Wrap(PackagePtr package, std::weak_ptr<IUpdateWatcherResponder> controller,
                         std::weak_ptr<BaseUpdatePackageWatcher> parent = {});

  virtual void MarkStarted();
  virtual void MarkCompleted();
  virtual void Next();

  void RequireMarks(int more) { RequiredNumberOfMarksForCompletion += more; }
  /// Returns a callback that gives one mark when it is first called or, if it is never called, when its last
  /// copy is destroyed.
  std::function<void()> MakeMark();
  /// Number of required marks that are neither given nor promised by a callback of `MakeMark`.
  int CountUnclaimedMarks() const {
    return RequiredNumberOfMarksForCompletion - CurrentNumberOfMarksForCompletion - _claimedMarks;
  }
  template <class T>
  const T* PackageAs() const {
    return As<T>(Package.get());
  }
  /// Null for top-level packages.
  WatcherPtr GetParent() const { return Parent.lock(); }

  std::weak_ptr<IUpdateWatcherResponder> Controller;
  bool IsMarkedForCompletion = false;
  bool IsPackagePresentationRunning = false;
  PackagePtr Package;
  std::weak_ptr<BaseUpdatePackageWatcher> Parent;
  int32_t RequiredNumberOfMarksForCompletion = 1;
  int32_t CurrentNumberOfMarksForCompletion = 0;
  int64_t CompletedInFrame = -1;

 protected:
  void Complete();

 private:
  int _claimedMarks = 0;
};

/// Tracks a package with nested packages: first its own playback, then that of the nested ones in parallel.
class UpdatePackageContainerWatcher : public BaseUpdatePackageWatcher {
 public:
  using BaseUpdatePackageWatcher::BaseUpdatePackageWatcher;
  void MarkCompleted() override;
  void Next() override;
  virtual void IterateTasks();
  virtual bool CheckCompletedTasks() const;

  bool HasCompletedPreTasksOnContainer = false;
  std::vector<WatcherPtr> Tasks;
};
