#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "framework/storage/IDataStore.h"
#include "services/content/DLCManifest.h"

/// The downloaded content on this device: the installed files, their manifest and, in a folder of its own,
/// what has been downloaded and waits to be installed. JSON files and the manifest are stored encrypted.
/// Names in bundles and manifests come from outside, so none leads out of the folder.
///
/// One thread at a time may change it; `Load` may be called from any thread meanwhile.
class ContentFolder {
 public:
  explicit ContentFolder(std::filesystem::path root);
  const std::filesystem::path& Root() const { return _root; }
  std::filesystem::path StagingFolder() const;

  /// The decrypted text of an installed file; nothing when there is none or it can't be read.
  std::optional<std::string> Load(const std::string& file) const;
  /// An empty one when there is none that can be read.
  DLCManifest LoadManifest() const;

  /// Empties a folder that was not marked by this game.
  void DeleteInsecureFiles();
  /// Drops the bundles that this client must not use, that the service no longer lists, and every file that
  /// belongs to none. True when something was deleted.
  bool DeleteOldFiles(DLCManifest& local, const DLCManifest* remote);
  /// Everything.
  void DeleteAll();

  /// Whether this version of the bundle is installed, with all its files.
  bool IsInstalled(const DLCManifest& local, const DLCBundle& bundle) const;
  /// Where the bundle's archive is to be saved. Nothing for a name that can't be a file's.
  std::optional<std::filesystem::path> ArchivePath(const DLCBundle& bundle) const;
  /// Unpacks the bundle's archive and notes its files. When that throws, nothing of it is left; it does so,
  /// too, when it shall stop.
  void Stage(DLCBundle& bundle, const std::string& password, const std::function<bool()>& shallStop) const;
  /// Installs staged bundles. True when any file may have changed.
  bool Promote(DLCManifest& local, const DLCManifest& remote, const std::vector<DLCBundle>& staged);

  /// The files and folders below a path, each folder after what is in it, and the path itself.
  static std::vector<std::filesystem::path> List(const std::filesystem::path& path);

 private:
  using Names = std::set<std::string>;
  std::optional<std::filesystem::path> PathOf(const std::string& file) const;
  std::filesystem::path UnpackedPath(const DLCBundle& bundle) const;
  bool DeleteAll(const std::function<bool(const std::filesystem::path&)>& isUnwanted);
  void Install(DLCBundle bundle, DLCManifest& local, Names& installed) const;
  void SaveManifest(const DLCManifest& manifest) const;

  std::filesystem::path _root;
};
