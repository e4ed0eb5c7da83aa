#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "framework/core/Signal.h"
#include "framework/storage/IDataStoreAccess.h"

/// Writes a changed store from a thread of its own, every ten seconds at most. Made on the main thread.
/// Whoever pauses or quits the game calls `WritePendingData`.
class AsyncAccess : public IDataStoreAccess {
 public:
  static constexpr int SecondsBetweenSaves = 10;

  /// Called after each attempt to write, on the thread that wrote. Set it before the store is made.
  std::function<void(AsyncAccess&)> AfterWrite;

  explicit AsyncAccess(std::shared_ptr<IDataStoreAccess> target);
  ~AsyncAccess() override;

  /// Writes the store when it has changed, after any write that is still going on. A failed write is tried
  /// again with the next one.
  void WritePendingData();

  void SetLocal(ILocalDataStore* local) override;
  std::optional<Bytes> ReadData() override { return _target->ReadData(); }
  std::optional<Bytes> ReadBackup() override { return _target->ReadBackup(); }
  bool WriteData(const Bytes& bytes) override { return !bytes.empty() && _target->WriteData(bytes); }
  void FlagReadyToWrite() override { _flagForWrite = true; }
  std::string FileLocation() const override { return _target->FileLocation(); }
  void KeepUnreadable() override { _target->KeepUnreadable(); }
  std::string LastSeenError() const override;
  void SetLastSeenError(const std::string& error) override;

 private:
  void SaveUntilQuit();
  void Quit();

  std::shared_ptr<IDataStoreAccess> _target;
  /// Held while the store is written or replaced.
  std::mutex _writeLock;
  ILocalDataStore* _local = nullptr;
  std::atomic<bool> _flagForWrite = false;
  std::atomic<bool> _paused = false;
  LastError _lastSeenError;

  std::mutex _aliveLock;
  std::condition_variable _quit;
  bool _alive = true;
  Subscription _onPause;
  Subscription _onQuit;
  std::thread _thread;
};
