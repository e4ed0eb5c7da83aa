#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "context/KQConstants.h"

/// Publishes content for all games of an online service. Used by `tools/make-bundle`.
class BundlePublisher {
 public:
  /// version: that of the game for which content is published.
  explicit BundlePublisher(const std::filesystem::path& onlineFolder,
                           int version = KQConstants::DlcConstants::DlcVersion);

  /// Packs a folder with the same layout as the game's data folder, and replaces the bundle's previous
  /// content. All versions of the game get the events, but only this version the other files. Throws if the
  /// name is invalid, if there are no files, or if the online folder can't be written.
  void Publish(const std::string& name, const std::filesystem::path& files, int priority = 0) const;
  struct SharedFile {
    /// Relative to the data folder.
    std::string Path;
    std::string Bundle;
  };
  /// Returns the files that other bundles contain, too. Games use only one of the versions.
  std::vector<SharedFile> FindSharedFiles(const std::string& name, const std::filesystem::path& files) const;
  /// Removes the bundle from the manifest, for all versions of the game, and deletes its archives. Throws if
  /// there is no such bundle.
  void Withdraw(const std::string& name) const;

 private:
  std::filesystem::path _folder;
  int _version;
};
