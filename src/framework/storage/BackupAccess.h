#pragma once

#include "framework/storage/AccessLayer.h"
#include "framework/storage/Disk.h"

/// Writes a backup file, reads it back and then moves it over the permanent file. A failed write therefore
/// never damages the permanent file.
class BackupAccess : public AccessLayer {
 public:
  BackupAccess(std::shared_ptr<IDataStoreAccess> permanentTarget,
               std::shared_ptr<IDataStoreAccess> backupTarget, std::shared_ptr<Disk> disk = Disk::Local());

  void SetLocal(ILocalDataStore* local) override;
  std::optional<Bytes> ReadData() override;
  std::optional<Bytes> ReadBackup() override;
  bool WriteData(const Bytes& bytes) override;
  void KeepUnreadable() override;
  std::string LastSeenError() const override;
  void SetLastSeenError(const std::string& error) override;

 private:
  std::shared_ptr<IDataStoreAccess> _backupTarget;
  std::shared_ptr<Disk> _disk;
};
