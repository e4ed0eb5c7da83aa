#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "framework/core/Signal.h"
#include "framework/storage/AccessLayer.h"

/// Writes a changed store every ten seconds, on a separate thread. Created on the main thread. Call
/// `WritePendingData` before the game pauses or quits.
class AsyncAccess : public AccessLayer {
 public:
  static constexpr int SecondsBetweenSaves = 10;

  /// Called after each write attempt, on the thread that writes. Set it before creating the store.
  std::function<void(AsyncAccess&)> AfterWrite;

  explicit AsyncAccess(std::shared_ptr<IDataStoreAccess> target);
  ~AsyncAccess() override;

  /// Waits for a running write, then writes the store if it has changed. Returns false if writing failed; the
  /// next call then tries again.
  bool WritePendingData();
  /// Wakes the writing thread, so that it writes a changed store without waiting for the interval.
  void WriteSoon();
  /// The last write failed, for example because the disk is full.
  bool IsFailing() const { return _isFailing; }

  void SetLocal(ILocalDataStore* local) override;
  void FlagReadyToWrite() override { _flagForWrite = true; }

 private:
  void SaveUntilQuit();
  void Quit();

  /// Held while the store is written or replaced.
  std::mutex _writeLock;
  std::atomic<bool> _flagForWrite = false;
  std::atomic<bool> _isFailing = false;
  /// Since the memory was last returned to the system.
  std::atomic<bool> _hasWritten = false;
  std::atomic<bool> _paused = false;

  std::mutex _aliveLock;
  std::condition_variable _wake;
  bool _alive = true;
  bool _isUrgent = false;
  Subscription _onPause;
  Subscription _onQuit;
  std::thread _thread;
};
