/*
 * Builds a tree of watchers that mirrors nested packages and passes playback through it. Next
 * hands a watcher to the controller, marks count up until it completes, and its completion gives
 * the parent a mark. A container collects the marks for its own playback first, then starts its
 * nested watchers and completes when they all have. Parents own their children, while children
 * refer back weakly and don't keep a parent alive.
 */
#include "level/view/playback/BaseUpdatePackageWatcher.h"

#include <algorithm>

#include "engine/core/Engine.h"

BaseUpdatePackageWatcher::BaseUpdatePackageWatcher(PackagePtr package,
                                                   std::weak_ptr<IUpdateWatcherResponder> controller,
                                                   std::weak_ptr<BaseUpdatePackageWatcher> parent)
    : Controller(std::move(controller)), Package(std::move(package)), Parent(std::move(parent)) {}

WatcherPtr BaseUpdatePackageWatcher::Wrap(PackagePtr package,
                                          std::weak_ptr<IUpdateWatcherResponder> controller,
                                          std::weak_ptr<BaseUpdatePackageWatcher> parent) {
  const auto* container = As<UpdatePackage>(package.get());
  if (!container) return std::make_shared<BaseUpdatePackageWatcher>(package, controller, parent);
  auto watcher = std::make_shared<UpdatePackageContainerWatcher>(package, controller, parent);
  for (const auto& task : container->Tasks) watcher->Tasks.push_back(Wrap(task, controller, watcher));
  return watcher;
}

void BaseUpdatePackageWatcher::MarkStarted() {
  IsPackagePresentationRunning = true;
  if (const WatcherPtr parent = GetParent()) parent->MarkStarted();
}

void BaseUpdatePackageWatcher::MarkCompleted() {
  if (++CurrentNumberOfMarksForCompletion >= RequiredNumberOfMarksForCompletion) Complete();
}

void BaseUpdatePackageWatcher::Complete() {
  // Set before the parent is told, because a container checks this flag on its tasks. Marks beyond
  // the required number end here.
  if (std::exchange(IsMarkedForCompletion, true)) return;
  if (Engine::Exists()) CompletedInFrame = Engine::Current().Time().FrameNumber;
  if (const WatcherPtr parent = GetParent()) parent->MarkCompleted();
}

void BaseUpdatePackageWatcher::Next() {
  MarkStarted();
  if (const auto controller = Controller.lock())
    controller->AddWatcherToBeRunNextUpdateLoop(shared_from_this());
}

std::function<void()> BaseUpdatePackageWatcher::MakeMark() {
  struct Mark {
    WatcherPtr Watcher;
    explicit Mark(WatcherPtr watcher) : Watcher(std::move(watcher)) { ++Watcher->_claimedMarks; }
    ~Mark() { Give(); }
    void Give() {
      const WatcherPtr watcher = std::exchange(Watcher, nullptr);
      if (!watcher) return;
      // The mark moves from promised to given, so the unclaimed count stays the same: with 2
      // required and 1 promised, 2 - 0 - 1 becomes 2 - 1 - 0.
      --watcher->_claimedMarks;
      watcher->MarkCompleted();
    }
  };
  return [mark = std::make_shared<Mark>(shared_from_this())] { mark->Give(); };
}

void UpdatePackageContainerWatcher::MarkCompleted() {
  if (++CurrentNumberOfMarksForCompletion < RequiredNumberOfMarksForCompletion) return;
  // With one required mark and two tasks that take time, mark 1 starts the tasks, mark 2 comes
  // from Next, and marks 3 and 4 come from the tasks. The last one completes the container.
  if (!std::exchange(HasCompletedPreTasksOnContainer, true)) {
    Next();
  } else if (CheckCompletedTasks()) {
    Complete();
  }
}

void UpdatePackageContainerWatcher::Next() {
  if (!HasCompletedPreTasksOnContainer) {
    BaseUpdatePackageWatcher::Next();
    return;
  }
  IterateTasks();
  // Completes a container without tasks, which would otherwise get no further mark.
  MarkCompleted();
}

void UpdatePackageContainerWatcher::IterateTasks() {
  for (const WatcherPtr& task : Tasks) task->Next();
}

bool UpdatePackageContainerWatcher::CheckCompletedTasks() const {
  return std::all_of(Tasks.begin(), Tasks.end(),
                     [](const WatcherPtr& task) { return task->IsMarkedForCompletion; });
}
