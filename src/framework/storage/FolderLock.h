#pragma once

#include <string>

/// Keeps a second copy of the game out of the folder where the first one keeps the player: the one that
/// closes last would write over all that the other has saved. The system frees it with the process.
class FolderLock {
 public:
  /// Makes the folder when it is missing.
  explicit FolderLock(const std::string& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

  /// False while another one holds it. A folder that can't be written needs no lock.
  bool IsMine() const { return _isMine; }

 private:
  int _file = -1;
  bool _isMine = true;
};
