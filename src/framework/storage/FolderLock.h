#pragma once

#include <string>

/// Prevents two running games from using the same save folder, since each would overwrite the other's
/// progress. Released by the system when the process ends.
class FolderLock {
 public:
  /// Creates the folder if necessary.
  explicit FolderLock(const std::string& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

  /// Returns whether the folder contains files, but was never locked, so that they belong to something else.
  static bool HasForeignFiles(const std::string& folder);
  /// False if the folder was already locked. True for write-protected folders, which don't need a lock.
  bool IsMine() const { return _isMine; }

 private:
  int _file = -1;
  bool _isMine = true;
};
