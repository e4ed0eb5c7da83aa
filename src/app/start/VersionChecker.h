#pragma once

#include <string>

#include "framework/threading/AsyncSeries.h"

class IDataStore;

/// A step of the start: stores the game's version, and reports updates and new installations. Owned by the
/// application context.
class VersionChecker : public IAsyncInitializable {
 public:
  /// Key in the save file and in the device's preferences.
  static constexpr const char* STORAGE_KEY = "latestVersion";

  explicit VersionChecker(IDataStore& store) : _store(store) {}
  void AsyncInitialize(std::function<void()> callback) override;

 private:
  IDataStore& _store;
};
