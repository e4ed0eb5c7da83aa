/*
 * Runs reads and writes as tasks on one shared background runner and reports each result from
 * there. The text and object versions convert their data and then go through `Load` or `Save`, so
 * both end in `OnFileThread`. Callers therefore get their callbacks on the file thread, after the
 * starting call has queued its work.
 */
#include "framework/resources/FileLoader.h"

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/storage/Disk.h"
#include "framework/threading/BackgroundThreadRunner.h"

namespace {

const Logger logger("FileLoader");

BackgroundThreadRunner& FileThread() {
  static BackgroundThreadRunner thread("Files");
  return thread;
}

/// Runs the work and then the callback on the file thread. errorCallback only receives exceptions of the
/// work.
template <class Work, class Callback>
void OnFileThread(const FileLoader::ErrorAction& errorCallback, Work work, Callback callback) {
  // Captures copies, because the task can run after the caller's arguments are gone.
  FileThread().Enqueue([=] {
    decltype(work()) result;
    try {
      result = work();
    } catch (const std::exception& error) {
      // Returning here skips the callback, so just one of the two is called.
      return FileLoader::Fail(errorCallback, error.what());
    }
    // Outside the try block, so that an exception of the callback isn't reported as a failed read
    // or write.
    callback(std::move(result));
  });
}

}  // namespace

void FileLoader::Fail(const ErrorAction& errorCallback, const std::string& error) {
  if (!errorCallback) logger.Error("{0}", error);
  SafeInvoke(errorCallback, error);
}

void FileLoader::Load(const std::string& path, std::function<void(Bytes)> callback,
                      ErrorAction errorCallback) {
  OnFileThread(
      errorCallback, [path] { return Disk::Local()->Read(path); },
      [callback = std::move(callback)](Bytes bytes) { SafeInvoke(callback, std::move(bytes)); });
}

void FileLoader::LoadText(const std::string& path, std::function<void(std::string)> callback,
                          ErrorAction errorCallback) {
  Load(
      path,
      [callback = std::move(callback)](const Bytes& bytes) {
        SafeInvoke(callback, std::string(bytes.begin(), bytes.end()));
      },
      std::move(errorCallback));
}

void FileSaver::Save(Bytes bytes, const std::string& path, std::function<void()> callback,
                     ErrorAction errorCallback) {
  logger.Debug("save: {0}", path);
  OnFileThread(
      errorCallback,
      [path, bytes = std::move(bytes)] {
        Disk::Local()->Write(path, bytes);
        // Dummy result: `OnFileThread` stores what the work returns, which can't be void.
        return true;
      },
      [callback = std::move(callback)](bool) { SafeInvoke(callback); });
}
