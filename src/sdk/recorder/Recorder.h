#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string>

#include "framework/core/AnyValue.h"
#include "framework/core/Signal.h"

/// Records data for an external service in a file, as one JSON object per line, newest last. When the file
/// reaches its maximum size it is renamed ("analytics.jsonl.old") and a new one is started. Write errors are
/// only logged. Main thread only.
class Recorder {
 public:
  static constexpr int64_t UsualSize = 1'000'000;

  explicit Recorder(std::filesystem::path file, int64_t size = UsualSize)
      : _file(std::move(file)), _size(size), _deletion(DeleteAll.Listen([this] { Delete(); })) {}
  Recorder(const Recorder&) = delete;
  Recorder& operator=(const Recorder&) = delete;

  /// Deletes the files of all recorders, which then start new ones. Called when another player takes over the
  /// device.
  static inline Signal<> DeleteAll;

  /// Set when the player's data is deleted: nothing is recorded any more in this run.
  static inline std::atomic<bool> IsSilenced = false;

  /// Appends a line with the current time, the kind and the data.
  void Write(const std::string& kind, const AnyValue::Map& data);

  const std::filesystem::path& File() const { return _file; }

 private:
  void Open();
  void Delete();

  std::filesystem::path _file;
  int64_t _size;
  int64_t _written = 0;
  std::ofstream _out;
  bool _hasFailed = false;
  Subscription _deletion;
};
