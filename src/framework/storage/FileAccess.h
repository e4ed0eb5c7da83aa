/*
 * Declares the end of the layer chain, which has no further target and therefore holds the path,
 * the disk, the attached store and the last error itself.
 */
#pragma once

#include "framework/core/Log.h"
#include "framework/storage/Disk.h"
#include "framework/storage/IDataStoreAccess.h"

/// The lowest layer: a single file.
class FileAccess : public IDataStoreAccess {
 public:
  explicit FileAccess(std::string filePath, std::shared_ptr<Disk> disk = Disk::Local());

  void SetLocal(ILocalDataStore* local) override { _local = local; }
  std::optional<Bytes> ReadData() override;
  bool WriteData(const Bytes& bytes) override;
  void FlagReadyToWrite() override;
  std::string FileLocation() const override { return _filePath; }
  void KeepUnreadable() override;
  std::string LastSeenError() const override { return _lastSeenError.Get(); }
  void SetLastSeenError(const std::string& error) override { _lastSeenError.Set(error); }

 private:
  void Report(const std::string& problem);

  std::string _filePath;
  std::shared_ptr<Disk> _disk;
  // Not owned, so the store must detach or outlive its use here. While null, FlagReadyToWrite does
  // nothing.
  ILocalDataStore* _local = nullptr;
  LastError _lastSeenError;
};
