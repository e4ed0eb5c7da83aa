#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "framework/storage/IDataStore.h"
#include "services/content/DLCManifest.h"

/// Downloaded content on this device: installed files, their manifest, and a staging folder for downloads
/// that haven't been installed. JSON files and the manifest are encrypted. Names in bundles and manifests
/// can't lead outside the folder.
/// Only one thread at a time may change it; `Load` can be called on any thread.
class ContentFolder {
 public:
  explicit ContentFolder(std::filesystem::path root);
  const std::filesystem::path& Root() const { return _root; }
  std::filesystem::path StagingFolder() const;

  /// Returns the decrypted text of an installed JSON file, or nothing if it is missing or unreadable.
  std::optional<std::string> Load(const std::string& file) const;
  /// Returns an empty manifest if there is no valid one.
  DLCManifest LoadManifest() const;

  /// Deletes everything if the folder has no marker file, and then creates the marker.
  void DeleteInsecureFiles();
  /// Removes bundles for other client versions from `local`. Deletes all content without a bundle, including
  /// staged downloads. Returns whether any file was deleted.
  bool DeleteOldFiles(DLCManifest& local);
  void DeleteAll();

  /// Returns the bundles to download: those that are new, changed or incomplete, and those that share a file
  /// with a bundle that will be removed or replaced. Skips bundles for other client versions.
  std::vector<DLCBundle> FindMissing(const DLCManifest& local, const DLCManifest& remote) const;
  /// Returns the location for the bundle's archive, or nothing if its name is invalid.
  std::optional<std::filesystem::path> ArchivePath(const DLCBundle& bundle) const;
  /// Unpacks the bundle's archive and adds the names of its files to `bundle`. Throws on errors, and if
  /// shallStop returns true; the unpacked files are then deleted.
  void Stage(DLCBundle& bundle, const std::string& password, const std::function<bool()>& shallStop) const;
  /// Installs staged bundles, and removes those for other client versions and most of those that `remote`
  /// doesn't list. If bundles share a file, the last one in `remote` provides it. Returns true if any file
  /// may have changed.
  bool Promote(DLCManifest& local, const DLCManifest& remote, const std::vector<DLCBundle>& staged);

  /// Lists the path and everything below it. Folders follow their contents.
  static std::vector<std::filesystem::path> List(const std::filesystem::path& path);

 private:
  using Names = std::set<std::string>;
  std::optional<std::filesystem::path> PathOf(const std::string& file) const;
  std::filesystem::path UnpackedPath(const DLCBundle& bundle) const;
  bool DeleteAll(const std::function<bool(const std::filesystem::path&)>& isUnwanted);
  /// Also takes the installed files out of `removed`.
  void Install(DLCBundle bundle, DLCManifest& local, const DLCManifest& remote, Names& removed) const;
  void SaveManifest(const DLCManifest& manifest) const;

  std::filesystem::path _root;
};
