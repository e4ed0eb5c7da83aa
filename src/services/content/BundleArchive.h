#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "framework/storage/IDataStore.h"

/// The zip file, locked with a password, in which a bundle travels.
class BundleArchive {
 public:
  static constexpr size_t MostFiles = 20000;
  static constexpr int64_t MostBytes = 512 << 20;

  /// That of this build; one that was given none uses a harmless one.
  static std::string BuildPassword();

  struct File {
    std::string Name;
    Bytes Content;
  };

  /// Hands over one file after another. Throws when the archive is cut off, broken or too large, when the
  /// password is wrong, and before the first file when a name leaves its folder.
  static void Read(const std::filesystem::path& archive, const std::string& password,
                   const std::function<void(File)>& onFile);
  /// Throws, too.
  static void Write(const std::filesystem::path& archive, const std::string& password,
                    const std::vector<File>& files);
};
