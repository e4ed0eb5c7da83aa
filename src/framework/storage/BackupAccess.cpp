/*
 * Routes each save through a backup file that replaces the permanent one once it has been read
 * back. Reads go the other way: the permanent target first, then the backup if that has no data.
 * Errors are set on this layer and both targets, so setting an empty error clears all three.
 */
#include "framework/storage/BackupAccess.h"

#include "framework/core/Log.h"

namespace {

const Logger logger("BackupAccess");

bool HasData(const std::optional<Bytes>& bytes) {
  return bytes && !bytes->empty();
}

}  // namespace

BackupAccess::BackupAccess(std::shared_ptr<IDataStoreAccess> permanentTarget,
                           std::shared_ptr<IDataStoreAccess> backupTarget, std::shared_ptr<Disk> disk)
    : AccessLayer(std::move(permanentTarget)),
      _backupTarget(std::move(backupTarget)),
      _disk(std::move(disk)) {}

void BackupAccess::SetLocal(ILocalDataStore* local) {
  AccessLayer::SetLocal(local);
  _backupTarget->SetLocal(local);
}

std::optional<Bytes> BackupAccess::ReadData() {
  std::optional<Bytes> bytes = Target->ReadData();
  // An empty result counts as missing, just like nullopt.
  return HasData(bytes) ? bytes : ReadBackup();
}

// A successful WriteData moves the backup file away, so afterwards there is nothing to find here
// until a later write leaves a backup behind.
std::optional<Bytes> BackupAccess::ReadBackup() {
  const std::optional<Bytes> bytes = _backupTarget->ReadData();
  if (!HasData(bytes)) return std::nullopt;
  SetLastSeenError("Fallback on backup.");
  return bytes;
}

bool BackupAccess::WriteData(const Bytes& bytes) {
  // Stops before the move if either step fails, which leaves the permanent file as it was.
  if (bytes.empty() || !_backupTarget->WriteData(bytes) || !HasData(_backupTarget->ReadData())) return false;
  try {
    // Moved instead of copied, since the disk may have no space for another copy.
    _disk->Move(_backupTarget->FileLocation(), Target->FileLocation());
    return true;
  } catch (const std::exception& error) {
    SetLastSeenError(error.what());
    logger.Error("{}", error.what());
    return false;
  }
}

void BackupAccess::KeepUnreadable() {
  AccessLayer::KeepUnreadable();
  _backupTarget->KeepUnreadable();
}

std::string BackupAccess::LastSeenError() const {
  for (const std::string& error : {OwnError(), _backupTarget->LastSeenError()}) {
    if (!error.empty()) return error;
  }
  return Target->LastSeenError();
}

void BackupAccess::SetLastSeenError(const std::string& error) {
  AccessLayer::SetLastSeenError(error);
  _backupTarget->SetLastSeenError(error);
}
