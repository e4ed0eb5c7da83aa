#pragma once

#include <string>
#include <utility>

/// Names the file that the current thread is reading, for error messages. Valid during the lifetime of this
/// object.
class ReadingFile {
 public:
  explicit ReadingFile(std::string name) : _outer(std::exchange(_current, std::move(name))) {}
  ~ReadingFile() { _current = std::move(_outer); }
  ReadingFile(const ReadingFile&) = delete;
  ReadingFile& operator=(const ReadingFile&) = delete;

  /// Empty if unknown.
  static const std::string& Name() { return _current; }

 private:
  static inline thread_local std::string _current;
  std::string _outer;
};
