#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "framework/core/Signal.h"
#include "framework/storage/AccessLayer.h"

/// Writes a changed store from a thread of its own, every ten seconds at most. Made on the main thread.
/// Whoever pauses or quits the game calls `WritePendingData`.
class AsyncAccess : public AccessLayer {
 public:
  static constexpr int SecondsBetweenSaves = 10;

  /// Called after each attempt to write, on the thread that wrote. Set it before the store is made.
  std::function<void(AsyncAccess&)> AfterWrite;

  explicit AsyncAccess(std::shared_ptr<IDataStoreAccess> target);
  ~AsyncAccess() override;

  /// Writes the store when it has changed, after any write that is still going on. A failed write is tried
  /// again with the next one. True when the file is as the store was then.
  bool WritePendingData();
  /// The same on its own thread, which doesn't wait for its time.
  void WriteSoon();
  /// The last attempt to write came to nothing: the disk is full, or nobody may write there.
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
  std::atomic<bool> _hasWritten = false;
  bool _hasTidied = false;
  std::atomic<bool> _paused = false;

  std::mutex _aliveLock;
  std::condition_variable _wake;
  bool _alive = true;
  bool _isUrgent = false;
  Subscription _onPause;
  Subscription _onQuit;
  std::thread _thread;
};
