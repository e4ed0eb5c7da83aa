#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "context/KQConstants.h"
#include "framework/core/Fields.h"

/// An archive of game files that replace or extend the shipped ones.
struct DLCBundle {
  std::string Name;
  /// Identifies the archive in the service.
  std::string ShortCode;
  /// Bundles with lower values are downloaded first. Those with higher values override their files.
  int32_t Priority = 0;
  /// Installed files, relative to the content folder.
  std::vector<std::string> Files;
  /// Range of client versions that can use the bundle.
  int32_t MinVersion = 0, MaxVersion = 0;
  /// Identifies the version of the bundle. Not a hash of the archive.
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
  bool FitsClient() const {
    constexpr int version = KQConstants::DlcConstants::DlcVersion;
    return MinVersion <= version && MaxVersion >= version;
  }
  /// Ignores the files.
  bool operator==(const DLCBundle& other) const {
    return Name == other.Name && ShortCode == other.ShortCode && Priority == other.Priority &&
           MinVersion == other.MinVersion && MaxVersion == other.MaxVersion && FileHash == other.FileHash;
  }
  bool IsSameVersion(const DLCBundle& other) const {
    return Name == other.Name && FileHash == other.FileHash && MinVersion == other.MinVersion &&
           MaxVersion == other.MaxVersion;
  }
};

/// List of available or installed bundles.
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
