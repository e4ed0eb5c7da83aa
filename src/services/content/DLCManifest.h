#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "framework/core/Fields.h"

/// An archive with newer versions of what the game was shipped with.
struct DLCBundle {
  std::string Name;
  /// Names the archive to the service.
  std::string ShortCode;
  /// The lowest comes first.
  int32_t Priority = 0;
  /// What was installed from it, below the content folder.
  std::vector<std::string> Files;
  /// The clients that may use it.
  int32_t MinVersion = 0, MaxVersion = 0;
  /// Another one is another version of the bundle; it says nothing about the bytes.
  std::string FileHash;

  void Describe(Fields& fields) {
    fields("Name", Name);
    fields("ShortCode", ShortCode);
    fields("Priority", Priority);
    fields("Files", Files);
    fields("MinVersion", MinVersion);
    fields("MaxVersion", MaxVersion);
    fields("FileHash", FileHash);
  }
  /// What is in it doesn't count.
  bool operator==(const DLCBundle& other) const {
    return Name == other.Name && ShortCode == other.ShortCode && Priority == other.Priority &&
           MinVersion == other.MinVersion && MaxVersion == other.MaxVersion && FileHash == other.FileHash;
  }
  bool IsSameVersion(const DLCBundle& other) const {
    return Name == other.Name && FileHash == other.FileHash && MinVersion == other.MinVersion &&
           MaxVersion == other.MaxVersion;
  }
};

/// The bundles that the service offers, or those that are installed.
struct DLCManifest : Describable {
  int32_t serverVersion = 0;
  std::vector<DLCBundle> bundles;

  void Describe(Fields& fields) override {
    fields("serverVersion", serverVersion);
    fields("bundles", bundles);
  }
  const DLCBundle* Find(const std::string& name) const {
    const auto found =
        std::find_if(bundles.begin(), bundles.end(), [&](auto& bundle) { return bundle.Name == name; });
    return found == bundles.end() ? nullptr : &*found;
  }
};
