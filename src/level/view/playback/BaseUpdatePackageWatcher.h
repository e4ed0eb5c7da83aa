#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "level/engine/session/UpdatePackage.h"

class BaseUpdatePackageWatcher;
/// Views keep it for as long as they owe a mark; it may outlive the level's display.
using WatcherPtr = std::shared_ptr<BaseUpdatePackageWatcher>;

/// What a watcher asks of the queue that it belongs to.
class IUpdateWatcherResponder {
 public:
  virtual ~IUpdateWatcherResponder() = default;
  virtual void AddWatcherToBeRunNextUpdateLoop(WatcherPtr watcher) = 0;
  virtual void DoDelayAction(std::function<void()> action, float time) = 0;
};

/// Follows one package through its showing. Every view that accepts the package owes one mark; who shows it
/// in several pieces calls `RequireMarks` before starting them and marks as each ends.
class BaseUpdatePackageWatcher : public std::enable_shared_from_this<BaseUpdatePackageWatcher> {
 public:
  using PackagePtr = std::shared_ptr<const BaseUpdatePackage>;

  BaseUpdatePackageWatcher(PackagePtr package, std::weak_ptr<IUpdateWatcherResponder> controller,
                           std::weak_ptr<BaseUpdatePackageWatcher> parent);
  virtual ~BaseUpdatePackageWatcher() = default;
  /// With watchers for all packages below it.
  static WatcherPtr Wrap(PackagePtr package, std::weak_ptr<IUpdateWatcherResponder> controller,
                         std::weak_ptr<BaseUpdatePackageWatcher> parent = {});

  virtual void MarkStarted();
  virtual void MarkCompleted();
  virtual void Next();

  void RequireMarks(int more) { RequiredNumberOfMarksForCompletion += more; }
  /// Gives one mark when it is called, or when its last copy is dropped without a call: for completions of
  /// animations that may never run.
  std::function<void()> MakeMark();
  template <class T>
  const T* PackageAs() const {
    return As<T>(Package.get());
  }
  /// None for a top-level package.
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
};

/// Follows a package that holds others: first its own part, then all of those together.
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
