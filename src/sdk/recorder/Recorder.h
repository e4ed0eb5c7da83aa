#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string>

#include "framework/core/AnyValue.h"

/// What a service outside is told, kept on the device: one JSON object a line, the newest last. A file that
/// has grown to its size makes room for a new one and stays beside it once more ("analytics.jsonl.old"). What
/// can't be written is lost: the game never waits for a recorder. Main thread.
class Recorder {
 public:
  static constexpr int64_t UsualSize = 1'000'000;

  explicit Recorder(std::filesystem::path file, int64_t size = UsualSize)
      : _file(std::move(file)), _size(size) {}

  /// The player took back his consent: nothing is told to anybody any more, for as long as the game runs.
  static inline std::atomic<bool> IsSilenced = false;

  /// With the time in front.
  void Write(const std::string& kind, const AnyValue::Map& data);

  const std::filesystem::path& File() const { return _file; }

 private:
  void Open();

  std::filesystem::path _file;
  int64_t _size;
  int64_t _written = 0;
  std::ofstream _out;
  bool _hasFailed = false;
};
