#pragma once

#include "framework/storage/AsyncAccess.h"
#include "framework/storage/AsyncJsonDataStore.h"

/// The encrypted save file. A failed write doesn't damage it. Saving is disabled until the account manager
/// has loaded the player; otherwise a new player could overwrite the saved one.
class KQDataStore : public AsyncJsonDataStore {
 public:
  static constexpr const char* GameStorageProdFileName = "save_data2";

  /// Reads the save file of this folder immediately.
  explicit KQDataStore(const std::string& folder);
  /// Keeps the data in memory only.
  KQDataStore() : AsyncJsonDataStore(nullptr) {}

  static std::string GetFilePath(const std::string& folder);
  static std::string GetTempPath(const std::string& folder);

  /// Reports a problem with stored data to analytics. Any thread.
  static void ReportError(const std::string& code, const std::string& data);
  bool IsEmpty() const;
  /// Returns whether the last write failed.
  bool IsFailing() const { return _access && _access->IsFailing(); }
  void MarkAllowedToSave() { IsSavingDisabled = false; }
  /// Deletes the copies of damaged files and documents, which are kept for repairs.
  void DeleteUnreadable();
  /// Waits for a running write. Nothing is written afterwards, so the files can be deleted.
  void StopSaving();
  /// Writes pending changes before returning. Returns false if that fails or saving is disabled. Any thread.
  bool WritePendingData();
  /// Like WritePendingData, but doesn't wait.
  void WriteSoon();

 private:
  explicit KQDataStore(std::shared_ptr<AsyncAccess> access);

  std::shared_ptr<AsyncAccess> _access;
};
