#pragma once

#include <memory>
#include <string>

#include "framework/storage/IDataStore.h"

/// What the stores ask of the file system. Handed to the access layers, so that a test can fill the disk.
/// Failures throw.
class Disk {
 public:
  virtual ~Disk() = default;
  static std::shared_ptr<Disk> Local();

  bool Exists(const std::string& path) const;
  bool IsEmpty(const std::string& path) const;
  Bytes Read(const std::string& path) const;
  /// Replaces the whole file, or leaves the old one as it was, whenever the power goes. Makes missing
  /// folders. Only the user can read the file.
  void Write(const std::string& path, const Bytes& bytes);
  void Move(const std::string& from, const std::string& to);
  void Delete(const std::string& path);

 protected:
  /// As the system's `write`: may take less than it is given, and answers -1 with `errno` when it fails.
  virtual int64_t WriteSome(int file, const uint8_t* bytes, size_t count);
};
