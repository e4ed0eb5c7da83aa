/*
 * Connects the access interface to one file on a Disk. Exceptions from the disk end here: Report
 * records and logs them, and callers get nullopt or false. A missing file is a normal case and
 * sets no error, whereas an existing empty file is reported.
 */
#include "framework/storage/FileAccess.h"

#include <stdexcept>

namespace {
const Logger logger("FileAccess");
}

FileAccess::FileAccess(std::string filePath, std::shared_ptr<Disk> disk)
    : _filePath(std::move(filePath)), _disk(std::move(disk)) {
  if (_filePath.empty()) throw std::invalid_argument("Value cannot be null. Parameter name: filePath");
}

void FileAccess::Report(const std::string& problem) {
  SetLastSeenError(problem);
  logger.Error("{}", problem);
}

std::optional<Bytes> FileAccess::ReadData() {
  try {
    if (!_disk->Exists(_filePath)) return std::nullopt;
    Bytes bytes = _disk->Read(_filePath);
    if (!bytes.empty()) return bytes;
    Report("Data Store existed, but was empty.");
  } catch (const std::exception& error) {
    Report(error.what());
  }
  return std::nullopt;
}

bool FileAccess::WriteData(const Bytes& bytes) {
  // Refused before touching the disk, so that an empty result can't replace a good file.
  if (bytes.empty()) return false;
  logger.Debug("save");
  try {
    _disk->Write(_filePath, bytes);
    return true;
  } catch (const std::exception& error) {
    Report(error.what());
    return false;
  }
}

void FileAccess::FlagReadyToWrite() {
  const std::optional<Bytes> bytes = _local ? _local->ToBytes() : std::nullopt;
  if (bytes) WriteData(*bytes);
}

void FileAccess::KeepUnreadable() {
  try {
    // Skips empty files, because the move would replace an ".unreadable" file kept earlier.
    if (_disk->Exists(_filePath) && !_disk->IsEmpty(_filePath))
      _disk->Move(_filePath, _filePath + ".unreadable");
  } catch (const std::exception& error) {
    Report(error.what());
  }
}
