/*
 * Plays the session's packages one after another. New ones are wrapped in watchers and queued, and
 * the front one becomes active once the previous one has completed in an earlier frame. Watchers
 * waiting in the ready queue are then handed to the responder, which shows them in its views.
 */
#include "level/view/playback/PackageController.h"

#include "engine/core/Engine.h"
#include "level/engine/session/LevelViewUpdateResponder.h"

void PackageController::DoUpdateCycle() {
  SearchForNewPackages();
  SearchForReadyToUpdate();
}

void PackageController::SearchForNewPackages() {
  // Returning here also skips CheckQueue, so a finished package stays active while the search is
  // paused.
  if (!Updater || _responder.IsWaitingForOfficialStart() || PauseSearchForNewPackages) return;
  for (auto& package : Updater->TakePackagesForPickup()) {
    PackageQueue.push_back(MakeWatcherFromPackage(std::move(package)));
  }
  CheckQueue();
}

void PackageController::CheckQueue() {
  // The next package starts in a later frame than the completion, whether a coroutine or a view reported it.
  if (ActivePackage && (!ActivePackage->IsMarkedForCompletion ||
                        ActivePackage->CompletedInFrame == Engine::Current().Time().FrameNumber)) {
    return;
  }
  // Cleared before the pause check, so a finished package no longer counts as running when
  // dequeuing is paused.
  ActivePackage = nullptr;
  if (PauseUpdateDequeuing || PackageQueue.empty()) return;
  WatcherPtr next = std::move(PackageQueue.front());
  PackageQueue.pop_front();
  StartTopLevelPackage(std::move(next));
  DequeueResponse();
}

void PackageController::StartTopLevelPackage(WatcherPtr watcher) {
  ActivePackage = watcher;
  LastPackage = watcher->Package;
  watcher->Next();
}

void PackageController::SearchForReadyToUpdate() {
  if (PauseUpdatePlaying) return;
  // Tests the queue anew each time, so a watcher added during DoUpdate is still played in this
  // pass.
  while (!ReadyToUpdateQueue.empty()) {
    const WatcherPtr watcher = std::move(ReadyToUpdateQueue.front());
    ReadyToUpdateQueue.pop_front();
    _responder.DoUpdate(watcher);
  }
}

void PackageController::AddWatcherToBeRunNextUpdateLoop(WatcherPtr watcher) {
  ReadyToUpdateQueue.push_back(std::move(watcher));
}

WatcherPtr PackageController::MakeWatcherFromPackage(BaseUpdatePackageWatcher::PackagePtr package) {
  return BaseUpdatePackageWatcher::Wrap(std::move(package), weak_from_this());
}

void PackageController::DoDelayAction(std::function<void()> action, float time) {
  _responder.DoDelayAction(std::move(action), time);
}
