#pragma once

#include "framework/storage/AsyncAccess.h"
#include "framework/storage/AsyncJsonDataStore.h"

/// The save file: encrypted, with a backup, written on a thread of its own. Nothing is written before the
/// account manager has placed what was loaded, or a fresh player would replace the saved one.
class KQDataStore : public AsyncJsonDataStore {
 public:
  static constexpr const char* GameStorageProdFileName = "save_data2";

  /// Reads the save file of this folder at once.
  explicit KQDataStore(const std::string& folder);
  /// Keeps everything in memory only.
  KQDataStore() : AsyncJsonDataStore(nullptr) {}

  static std::string GetFilePath(const std::string& folder);
  static std::string GetTempPath(const std::string& folder);

  /// Tells analytics that something went wrong with what is kept. From any thread.
  static void ReportError(const std::string& code, const std::string& data);
  bool IsEmpty() const;
  /// What the player wins isn't kept at the moment.
  bool IsFailing() const { return _access && _access->IsFailing(); }
  void MarkAllowedToSave() { IsSavingDisabled = false; }
  /// Writes now what has changed; it is on the disk when this returns true. Any thread.
  bool WritePendingData();
  /// The same without waiting for it.
  void WriteSoon();

 private:
  explicit KQDataStore(std::shared_ptr<AsyncAccess> access);

  std::shared_ptr<AsyncAccess> _access;
};
