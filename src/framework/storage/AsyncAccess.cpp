/*
 * Saves a changed store from a background thread. SetLocal starts the thread, which alternates
 * between WritePendingData and a wait that ends after the interval, on WriteSoon or on Quit.
 * _writeLock keeps writes and store replacement apart, while _aliveLock guards the wake-up flags
 * and is released during a write, so that WriteSoon and Quit don't have to wait for the disk.
 */
#include "framework/storage/AsyncAccess.h"

#include "framework/core/Log.h"
#include "framework/core/Memory.h"
#include "framework/threading/ApplicationLifecycle.h"

namespace {
const Logger logger("AsyncAccess");
}

AsyncAccess::AsyncAccess(std::shared_ptr<IDataStoreAccess> target) : AccessLayer(std::move(target)) {
  _onPause =
      ApplicationLifecycle::ApplicationPauseListeners.Listen([this](bool isPaused) { _paused = isPaused; });
  _onQuit = ApplicationLifecycle::ApplicationQuitListeners.Listen([this] { Quit(); });
}

AsyncAccess::~AsyncAccess() {
  Quit();
  // Destroying a joinable std::thread would terminate the program. The join also lets a running
  // write finish.
  if (_thread.joinable()) _thread.join();
}

void AsyncAccess::Quit() {
  {
    std::lock_guard lock(_aliveLock);
    _alive = false;
  }
  _wake.notify_all();
}

void AsyncAccess::WriteSoon() {
  {
    std::lock_guard lock(_aliveLock);
    _isUrgent = true;
  }
  _wake.notify_all();
}

void AsyncAccess::SetLocal(ILocalDataStore* local) {
  std::lock_guard lock(_writeLock);
  AccessLayer::SetLocal(local);
  // The thread starts only now, when there is a store to save and `AfterWrite` is set.
  if (local && !_thread.joinable()) _thread = std::thread([this] { SaveUntilQuit(); });
}

void AsyncAccess::SaveUntilQuit() {
  logger.Debug("Save Thread Started");
  std::unique_lock lock(_aliveLock);
  while (_alive) {
    // Reset before writing, so that a WriteSoon during the write makes the wait below return at
    // once.
    _isUrgent = false;
    lock.unlock();
    if (!_paused) WritePendingData();
    // Loading, saving and syncing a long player document leave much freed memory behind. Each of them ends
    // with a write.
    if (_hasWritten.exchange(false)) ReturnFreedMemory();
    lock.lock();
    _wake.wait_for(lock, std::chrono::seconds(SecondsBetweenSaves), [this] { return !_alive || _isUrgent; });
  }
  logger.Debug("Save Thread Quit");
}

bool AsyncAccess::WritePendingData() {
  std::lock_guard lock(_writeLock);
  // The flag is cleared before serializing, so a change flagged meanwhile stays marked for the
  // next write.
  if (!Local || !_flagForWrite.exchange(false)) return true;
  const std::optional<Bytes> bytes = Local->ToBytes();
  _isFailing = !bytes || !WriteData(*bytes);
  if (_isFailing) _flagForWrite = true;
  _hasWritten = true;
  if (AfterWrite) AfterWrite(*this);
  return !_isFailing;
}
