#pragma once

#include <mutex>
#include <string>

#include "framework/storage/IDataStore.h"

/// One layer between a store and its file. Each adds one concern and hands the bytes on. Nothing here throws
/// on a failure of the disk: it is logged, kept as the last seen error, and answered with nothing or false.
class IDataStoreAccess {
 public:
  virtual ~IDataStoreAccess() = default;
  /// The store whose bytes this layer writes; null before that store goes.
  virtual void SetLocal(ILocalDataStore* local) = 0;
  virtual std::optional<Bytes> ReadData() = 0;
  /// The other copy, for when what `ReadData` gave turned out to be of no use.
  virtual std::optional<Bytes> ReadBackup() { return std::nullopt; }
  virtual bool WriteData(const Bytes& bytes) = 0;
  /// The store has changed.
  virtual void FlagReadyToWrite() = 0;
  virtual std::string FileLocation() const = 0;
  /// Moves files aside that turned out to be of no use, so that the next write doesn't destroy what a rescue
  /// may still need.
  virtual void KeepUnreadable() = 0;
  virtual std::string LastSeenError() const = 0;
  virtual void SetLastSeenError(const std::string& error) = 0;
};

/// The last failure of one layer: the save thread sets it, the main thread reads it.
class LastError {
 public:
  std::string Get() const {
    std::lock_guard lock(_lock);
    return _text;
  }
  void Set(const std::string& text) {
    std::lock_guard lock(_lock);
    _text = text;
  }

 private:
  mutable std::mutex _lock;
  std::string _text;
};
