#include "framework/storage/BackupAccess.h"

#include "framework/core/Log.h"

namespace {

const Logger _log("BackupAccess");

bool HasData(const std::optional<Bytes>& bytes) {
  return bytes && !bytes->empty();
}

}  // namespace

BackupAccess::BackupAccess(std::shared_ptr<IDataStoreAccess> permanentTarget,
                           std::shared_ptr<IDataStoreAccess> backupTarget, std::shared_ptr<Disk> disk)
    : _permanentTarget(std::move(permanentTarget)),
      _backupTarget(std::move(backupTarget)),
      _disk(std::move(disk)) {}

void BackupAccess::SetLocal(ILocalDataStore* local) {
  _local = local;
  _permanentTarget->SetLocal(local);
  _backupTarget->SetLocal(local);
}

std::optional<Bytes> BackupAccess::ReadData() {
  std::optional<Bytes> bytes = _permanentTarget->ReadData();
  return HasData(bytes) ? bytes : ReadBackup();
}

std::optional<Bytes> BackupAccess::ReadBackup() {
  const std::optional<Bytes> bytes = _backupTarget->ReadData();
  if (!HasData(bytes)) return std::nullopt;
  SetLastSeenError("Fallback on backup.");
  return bytes;
}

bool BackupAccess::WriteData(const Bytes& bytes) {
  if (bytes.empty() || !_backupTarget->WriteData(bytes) || !HasData(_backupTarget->ReadData())) return false;
  try {
    const std::string backup = _backupTarget->FileLocation();
    _disk->Write(_permanentTarget->FileLocation(), _disk->Read(backup));
    if (!HasData(_permanentTarget->ReadData())) return false;
    _disk->Delete(backup);
    return true;
  } catch (const std::exception& error) {
    SetLastSeenError(error.what());
    _log.Error("{}", error.what());
    return false;
  }
}

void BackupAccess::FlagReadyToWrite() {
  const std::optional<Bytes> bytes = _local ? _local->ToBytes() : std::nullopt;
  if (bytes) WriteData(*bytes);
}

void BackupAccess::KeepUnreadable() {
  _permanentTarget->KeepUnreadable();
  _backupTarget->KeepUnreadable();
}

std::string BackupAccess::LastSeenError() const {
  for (const std::string& error :
       {_lastSeenError.Get(), _backupTarget->LastSeenError(), _permanentTarget->LastSeenError()}) {
    if (!error.empty()) return error;
  }
  return {};
}

void BackupAccess::SetLastSeenError(const std::string& error) {
  _lastSeenError.Set(error);
  _backupTarget->SetLastSeenError(error);
  _permanentTarget->SetLastSeenError(error);
}
