#pragma once

#include <mutex>
#include <string>

#include "framework/storage/IDataStore.h"

/// A layer between a store and its file. Each layer has one task and passes the bytes on. Disk errors don't
/// throw: they are logged, kept as the last error and reported by an empty or false result.
class IDataStoreAccess {
 public:
  virtual ~IDataStoreAccess() = default;
  /// Sets the store whose bytes this layer writes. The store passes null before it is destroyed.
  virtual void SetLocal(ILocalDataStore* local) = 0;
  virtual std::optional<Bytes> ReadData() = 0;
  /// Returns the backup copy. Used when the data of `ReadData` is invalid.
  virtual std::optional<Bytes> ReadBackup() { return std::nullopt; }
  virtual bool WriteData(const Bytes& bytes) = 0;
  /// Called after values were set, but not after removals, which are written with the next change.
  virtual void FlagReadyToWrite() = 0;
  virtual std::string FileLocation() const = 0;
  /// Moves invalid files aside, so that the next write doesn't destroy data that could still be rescued.
  virtual void KeepUnreadable() = 0;
  virtual std::string LastSeenError() const = 0;
  virtual void SetLastSeenError(const std::string& error) = 0;
};

/// Last error of a layer. Thread-safe.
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
