#pragma once

#include <filesystem>
#include <string>
#include <vector>

/// Publishes content for all games of an online service. Used by `tools/make-bundle`.
class BundlePublisher {
 public:
  explicit BundlePublisher(const std::filesystem::path& onlineFolder);

  /// Packs a folder with the same layout as the game's data folder, and replaces the bundle's previous
  /// version. Throws if the name is invalid, if there are no files, or if the online folder can't be written.
  void Publish(const std::string& name, const std::filesystem::path& files, int priority = 0) const;
  struct SharedFile {
    /// Relative to the data folder.
    std::string Path;
    std::string Bundle;
  };
  /// Returns the files that other bundles contain, too. Games use only one of the versions.
  std::vector<SharedFile> FindSharedFiles(const std::string& name, const std::filesystem::path& files) const;
  /// Removes the bundle from the manifest and deletes its archive. Throws if there is no such bundle.
  void Withdraw(const std::string& name) const;

 private:
  std::filesystem::path _folder;
};
