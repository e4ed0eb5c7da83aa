#pragma once

#include <mutex>

#include "level/engine/session/SessionResponder.h"

/// Queues the packages of a play for the main thread.
class LevelViewUpdateResponder : public SessionResponder {
 public:
  KIND(LevelViewUpdateResponder, SessionResponder)
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override {
    Append(container);
  }

  // The following functions are thread-safe.
  void Append(std::shared_ptr<BaseUpdatePackage> container) {
    std::lock_guard lock(_lock);
    _packagesForPickup.push_back(std::move(container));
  }
  bool HasPackagesForPickup() {
    std::lock_guard lock(_lock);
    return !_packagesForPickup.empty();
  }
  /// Returns all packages since the last call, in order.
  std::vector<std::shared_ptr<BaseUpdatePackage>> TakePackagesForPickup() {
    std::lock_guard lock(_lock);
    return std::exchange(_packagesForPickup, {});
  }

 private:
  std::mutex _lock;
  std::vector<std::shared_ptr<BaseUpdatePackage>> _packagesForPickup;
};
