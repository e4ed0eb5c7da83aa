#pragma once

#include <functional>

#include "framework/core/Signal.h"

/// Puts downloaded game data in the place of what was shipped. The game downloads none yet, so there is no
/// manager.
class DataRefreshManager {
 public:
  DataRefreshManager() { _instance = this; }
  virtual ~DataRefreshManager() { _instance = nullptr; }
  DataRefreshManager(const DataRefreshManager&) = delete;
  static DataRefreshManager* Instance() { return _instance; }

  /// For views of game data.
  static inline Signal<> DisplayUpdaters;
  static void UpdateDisplay() { DisplayUpdaters(); }

  /// All data is in place, or waits to be put there.
  virtual bool AreDownloadsReady() const = 0;
  /// The action gets whether anything changed.
  virtual void ApplyAnyPendingGameDataDownloads(std::function<void(bool)> onDone, bool updateDisplays) = 0;

 private:
  static inline DataRefreshManager* _instance = nullptr;
};
