#pragma once

#include <memory>
#include <string>

#include "framework/storage/IDataStore.h"

/// File operations that throw on failure. Tests pass a subclass to the access layers, to simulate a full
/// disk.
class Disk {
 public:
  virtual ~Disk() = default;
  static std::shared_ptr<Disk> Local();

  bool Exists(const std::string& path) const;
  bool IsEmpty(const std::string& path) const;
  Bytes Read(const std::string& path) const;
  /// Replaces the whole file atomically, even in case of a power failure. Creates missing folders. Only the
  /// file's owner can read it.
  void Write(const std::string& path, const Bytes& bytes);
  void Move(const std::string& from, const std::string& to);
  void Delete(const std::string& path);

 protected:
  /// Like the system's `write`: may write less than requested, and returns -1 and sets `errno` on failure.
  virtual int64_t WriteSome(int file, const uint8_t* bytes, size_t count);
};
