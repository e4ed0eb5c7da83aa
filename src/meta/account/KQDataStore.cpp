/*
 * Builds the save file's storage in layers and controls when it may be written. Each of two files,
 * the main one and a temporary one, is encrypted; a backup layer combines them, and an
 * asynchronous layer writes them. Saving starts disabled and is allowed by MarkAllowedToSave.
 * Without a file, the data stays in memory.
 */
#include "meta/account/KQDataStore.h"

#include <filesystem>

#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/storage/BackupAccess.h"
#include "framework/storage/EncryptedAccess.h"
#include "framework/storage/FileAccess.h"
#include "framework/threading/TaskQueue.h"
#include "meta/account/PlayerDataStore.h"

namespace {

std::string GetGameStorageFileName() {
  switch (DeviceInfo::GetServerEnvironment()) {
    case ServerEnvironment::Dev:
      return "save_data_Dev";
    case ServerEnvironment::Qa:
      return "save_data_Test";
    case ServerEnvironment::Stage:
      return "save_data_Stage";
    case ServerEnvironment::Experiments:
      return "save_data_Experiments";
    default:
      return KQDataStore::GameStorageProdFileName;
  }
}

void LogDataWritingErrors(AsyncAccess& access) {
  const std::string error = access.LastSeenError();
  if (error.empty()) return;
  // Cleared, so that the next write doesn't report the same error again.
  access.SetLastSeenError("");
  KQDataStore::ReportError("Data Store Failed To Write", error);
}

std::shared_ptr<AsyncAccess> MakeStorage(const std::string& folder) {
  const auto makeFile = [](const std::string& path) {
    return std::make_shared<EncryptedAccess>(std::make_shared<FileAccess>(path));
  };
  auto access = std::make_shared<AsyncAccess>(std::make_shared<BackupAccess>(
      makeFile(KQDataStore::GetFilePath(folder)), makeFile(KQDataStore::GetTempPath(folder))));
  access->AfterWrite = LogDataWritingErrors;
  return access;
}

}  // namespace

std::string KQDataStore::GetFilePath(const std::string& folder) {
  return folder + "/" + GetGameStorageFileName();
}

std::string KQDataStore::GetTempPath(const std::string& folder) {
  return folder + "/tmp_" + GetGameStorageFileName();
}

KQDataStore::KQDataStore(const std::string& folder) : KQDataStore(MakeStorage(folder)) {}

KQDataStore::KQDataStore(std::shared_ptr<AsyncAccess> access)
    : AsyncJsonDataStore(access), _access(std::move(access)) {
  // Applies to stores with a file; the constructor for memory only doesn't set it.
  IsSavingDisabled = true;
}

void KQDataStore::ReportError(const std::string& code, const std::string& data) {
  // Sent from the task queue, because errors can also arise on the writing thread.
  TaskQueue::AddTask([code, data] {
    AnalyticsEventService::Send(KQAnalyticsEventOptions::Error, {{BaseAnalytics::Parameters::ErrorCode, code},
                                                                 {BaseAnalytics::Parameters::Data, data}});
  });
}

bool KQDataStore::IsEmpty() const {
  std::lock_guard lock(DataLock);
  return MemoryData.empty();
}

void KQDataStore::DeleteUnreadable() {
  for (const std::string key : {PlayerDataStore::PlayerDataKey, PlayerDataStore::CachedPlayerDataKey}) {
    Remove(key + ".unreadable");
  }
  if (!_access) return;
  const std::filesystem::path folder = std::filesystem::path(_access->FileLocation()).parent_path();
  // With an error code, remove doesn't throw, so a failure with one file doesn't keep the other
  // from being deleted.
  std::error_code error;
  for (const std::string& file : {GetFilePath(folder), GetTempPath(folder)}) {
    std::filesystem::remove(file + ".unreadable", error);
  }
}

void KQDataStore::WriteSoon() {
  if (_access) _access->WriteSoon();
}

void KQDataStore::StopSaving() {
  // Set before detaching, so WritePendingData refuses from here on.
  IsSavingDisabled = true;
  Detach();
}

bool KQDataStore::WritePendingData() {
  // Without a file there is nothing to write, which counts as success. While saving is disabled,
  // the result is false and no write is attempted.
  return !_access || (!IsSavingDisabled && _access->WritePendingData());
}
