#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/profiles/JsonHelper.h"
#include "framework/storage/IDataStore.h"

/// Reads files while the caller goes on. Each call ends with one of its two actions, on a thread of the
/// files' own; an error for which there is no action is logged.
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

  /// Hands over the error, or logs it.
  static void Fail(const ErrorAction& errorCallback, const std::string& error);
};

/// Writes them in the same way. A file is replaced as a whole, or stays as it was.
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
