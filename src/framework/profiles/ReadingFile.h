#pragma once

#include <string>
#include <utility>

/// Names what the current thread reads, as long as it lives, for the messages of those who find a fault in
/// it.
class ReadingFile {
 public:
  explicit ReadingFile(std::string name) : _outer(std::exchange(_current, std::move(name))) {}
  ~ReadingFile() { _current = std::move(_outer); }
  ReadingFile(const ReadingFile&) = delete;
  ReadingFile& operator=(const ReadingFile&) = delete;

  /// Empty when nobody has told.
  static const std::string& Name() { return _current; }

 private:
  static inline thread_local std::string _current;
  std::string _outer;
};
