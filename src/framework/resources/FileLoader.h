#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/profiles/JsonHelper.h"
#include "framework/storage/IDataStore.h"

/// Reads files asynchronously. Each call ends with one of its two callbacks, on the file thread. Errors are
/// logged if there is no error callback.
class FileLoader {
 public:
  using ErrorAction = std::function<void(const std::string& error)>;

  static void Load(const std::string& path, std::function<void(Bytes)> callback, ErrorAction errorCallback);
  static void LoadText(const std::string& path, std::function<void(std::string)> callback,
                       ErrorAction errorCallback);
  template <class T>
  static void LoadObject(const std::string& path, std::function<void(std::shared_ptr<T>)> callback,
                         ErrorAction errorCallback) {
    LoadText(
        path,
        [callback = std::move(callback), errorCallback, path](const std::string& text) {
          const auto object = JsonHelper::DeserializeObject<T>(text);
          object ? callback(object) : Fail(errorCallback, path + " can't be understood");
        },
        errorCallback);
  }

  /// Passes the error to the callback, or logs it.
  static void Fail(const ErrorAction& errorCallback, const std::string& error);
};

/// Writes files asynchronously. Files are replaced completely or not at all.
class FileSaver {
 public:
  using ErrorAction = FileLoader::ErrorAction;

  static void Save(Bytes bytes, const std::string& path, std::function<void()> callback,
                   ErrorAction errorCallback);
  static void SaveText(const std::string& text, const std::string& path, std::function<void()> callback,
                       ErrorAction errorCallback) {
    Save(Bytes(text.begin(), text.end()), path, std::move(callback), std::move(errorCallback));
  }
  template <class T>
  static void SaveObject(const T& object, const std::string& path, std::function<void()> callback,
                         ErrorAction errorCallback) {
    SaveText(JsonHelper::SerializeObject(object), path, std::move(callback), std::move(errorCallback));
  }
};
