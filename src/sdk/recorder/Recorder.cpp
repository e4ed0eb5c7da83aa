/*
 * Appends JSON lines to a file that is opened by the first write and then stays open. `_written`
 * follows the length of the file, so the limit is checked without asking the disk: `Open` reads
 * it, `Write` advances it. Closing the stream is enough to make the next `Write` open the file
 * again, which is how recording continues after a deletion or an error.
 */
#include "sdk/recorder/Recorder.h"

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/values/TimeUtils.h"

namespace {

const Logger logger("Recorder");

std::filesystem::path OldFile(std::filesystem::path file) {
  return file += ".old";
}

}  // namespace

void Recorder::Write(const std::string& kind, const AnyValue::Map& data) {
  if (IsSilenced) return _out.close();
  AnyValue::Map line{{"time", TimeUtils::GetTimeNowInMilliseconds()}, {"kind", kind}};
  for (const auto& [key, value] : data) line.Set(key, value);
  const std::string text = WriteJson(AnyValue(line)) + '\n';
  if (!_out.is_open()) Open();
  // With a limit of 100 and 90 bytes written, a line of 20 bytes goes into a new file. A line
  // longer than the limit is still written if the file is empty.
  if (_written > 0 && _written + static_cast<int64_t>(text.size()) > _size) {
    _out.close();
    std::error_code error;
    std::filesystem::rename(_file, OldFile(_file), error);
    Open();
  }
  if (_out << text << std::flush) {
    _written += static_cast<int64_t>(text.size());
    _hasFailed = false;
    return;
  }
  _out.close();
  _out.clear();
  if (!_hasFailed) logger.Warn("can't write to {0}", _file.string());
  _hasFailed = true;
}

void Recorder::Open() {
  std::error_code error;
  std::filesystem::create_directories(_file.parent_path(), error);
  _out.open(_file, std::ios::app);
  const uintmax_t size = std::filesystem::file_size(_file, error);
  _written = error ? 0 : static_cast<int64_t>(size);
}

void Recorder::Delete() {
  _out.close();
  std::error_code error;
  std::filesystem::remove(_file, error);
  std::filesystem::remove(OldFile(_file), error);
}
