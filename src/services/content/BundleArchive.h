#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "framework/storage/IDataStore.h"

/// The password-protected zip file of a bundle.
class BundleArchive {
 public:
  static constexpr size_t MaxFiles = 20000;
  static constexpr int64_t MaxBytes = 512 << 20;

  /// The password of this build. Without a deployment setting, a default one is used.
  static std::string BuildPassword();

  struct File {
    std::string Name;
    Bytes Content;
  };

  /// Calls back for each file. Throws if the archive is damaged or too large, or if the password is wrong.
  /// Throws before the first file if a name leads outside the archive's folder.
  static void Read(const std::filesystem::path& archive, const std::string& password,
                   const std::function<void(File)>& onFile);
  /// Throws on errors.
  static void Write(const std::filesystem::path& archive, const std::string& password,
                    const std::vector<File>& files);
};
