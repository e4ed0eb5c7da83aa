#pragma once

#include <string>

/// Prevents two games from using the same save folder, where the last one to close would overwrite the
/// progress of the other. Released by the system when the process ends.
class FolderLock {
 public:
  /// Creates the folder if necessary.
  explicit FolderLock(const std::string& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

  /// False if another process held the lock on creation. True for write-protected folders, which don't need a
  /// lock.
  bool IsMine() const { return _isMine; }

 private:
  int _file = -1;
  bool _isMine = true;
};
