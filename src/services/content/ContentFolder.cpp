/*
 * Turns downloaded archives into installed files and clears away what no longer belongs.
 * FindMissing compares the installed manifest with the service's and picks what to download, Stage
 * unpacks an archive below the staging folder, and Promote moves the files to their place and
 * saves the manifest. The manifest decides what stays: DeleteOldFiles deletes whatever isn't
 * listed there, staged bundles included, so it mustn't run between Stage and Promote. PathOf
 * checks the names from bundles before files are read or installed under them.
 */
#include "services/content/ContentFolder.h"

#include <fstream>

#include "context/KQConstants.h"
#include "framework/core/Log.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/storage/EncryptedAccess.h"
#include "framework/storage/FileAccess.h"
#include "framework/storage/OutsideName.h"
#include "services/content/BundleArchive.h"

namespace fs = std::filesystem;

namespace {

const Logger logger("DLCManager");
using Constants = KQConstants::DlcConstants;

/// Subfolder of the staging folder. Its name can't be used by a bundle's archive.
constexpr const char* UnpackedFolder = ".unpacked";
/// Bundles that are kept even if the service no longer lists them. Only applies if the manifest's version is
/// higher than the client's.
const std::vector<std::string> PersistantBundles = {"Level Bundle", "Tutorial Data Bundle"};

bool IsEncrypted(const std::string& file) {
  return file.ends_with(".json");
}

std::optional<std::string> LoadEncryptedText(const fs::path& path) {
  const auto bytes = EncryptedAccess(std::make_shared<FileAccess>(path)).ReadData();
  if (!bytes) return std::nullopt;
  return std::string(bytes->begin(), bytes->end());
}

void Save(const fs::path& path, const Bytes& bytes, bool isEncrypted) {
  if (!isEncrypted || bytes.empty()) return Disk::Local()->Write(path, bytes);
  if (!EncryptedAccess(std::make_shared<FileAccess>(path)).WriteData(bytes)) {
    throw std::runtime_error("can't write " + path.string());
  }
}

bool Remove(const fs::path& path) {
  std::error_code failed;
  const bool isRemoved = fs::remove(path, failed);
  if (failed) logger.Warn("OTA | can't delete {0}: {1}", path.string(), failed.message());
  return isRemoved;
}

bool IsThere(const fs::path& path) {
  std::error_code ignored;
  return fs::is_regular_file(path, ignored);
}

/// Returns whether an installed bundle stays when the content of `remote` is installed. remote may be null.
bool IsKept(const DLCBundle& bundle, const DLCManifest& local, const DLCManifest* remote) {
  if (!bundle.FitsClient()) return false;
  const bool isPersistant = std::ranges::count(PersistantBundles, bundle.Name) > 0;
  // Without `remote` there is nothing to compare with, so a fitting bundle stays. When Promote
  // gets here, local.serverVersion is already that of the service.
  return !remote || remote->Find(bundle.Name) ||
         (isPersistant && local.serverVersion > Constants::DlcVersion);
}

/// Removes bundles that aren't kept or that `staged` replaces. Returns their files.
std::set<std::string> RemoveOldBundles(DLCManifest& local, const DLCManifest* remote,
                                       const std::vector<DLCBundle>& staged) {
  std::set<std::string> files;
  std::erase_if(local.bundles, [&](const DLCBundle& bundle) {
    const bool isReplaced = std::ranges::find(staged, bundle.Name, &DLCBundle::Name) != staged.end();
    const bool isKept = IsKept(bundle, local, remote);
    // A kept bundle still goes if a staged one has its name. Install adds the new entry, so the
    // manifest doesn't end up with both.
    if (isKept && !isReplaced) return false;
    if (!isKept)
      logger.Debug("OTA | Deleting out-versioned bundle shortCode={0}, server={1}, version={2}",
                   bundle.ShortCode, !remote || remote->Find(bundle.Name), bundle.FitsClient());
    files.insert(bundle.Files.begin(), bundle.Files.end());
    return true;
  });
  return files;
}

/// Deletes the folder on creation, and again on destruction unless `Keep` was called.
class Unpacking {
 public:
  explicit Unpacking(fs::path folder) : _folder(std::move(folder)) { Clear(); }
  ~Unpacking() {
    if (!_isKept) Clear();
  }
  void Keep() { _isKept = true; }

 private:
  void Clear() const {
    std::error_code ignored;
    fs::remove_all(_folder, ignored);
  }
  fs::path _folder;
  bool _isKept = false;
};

}  // namespace

ContentFolder::ContentFolder(fs::path root) : _root(std::move(root)) {
  std::error_code failed;
  fs::create_directories(_root, failed);
  if (failed) logger.Error("OTA | there can't be a folder {0}: {1}", _root.string(), failed.message());
}

fs::path ContentFolder::StagingFolder() const {
  return _root / Constants::DeviceTempFolder;
}

std::optional<fs::path> ContentFolder::PathOf(const std::string& file) const {
  // Files of the content folder itself can't be part of a bundle.
  const std::string top = file.substr(0, file.find('/'));
  // The first component is enough, since everything below the staging folder starts with that
  // folder's name. "." is refused because "./" in front of one of these names would hide it from
  // the comparison.
  if (top == Constants::DeviceManifestFile || top == Constants::SecureIndicatorFile ||
      top == Constants::DeviceTempFolder || top == ".") {
    return std::nullopt;
  }
  return PathInside(_root, file);
}

std::optional<std::string> ContentFolder::Load(const std::string& file) const {
  // Fast path: this is called for every profile that is loaded, and most of them were never downloaded.
  if (!IsThere(_root / file)) return std::nullopt;
  const auto path = PathOf(file);
  if (!path) return std::nullopt;
  auto text = LoadEncryptedText(*path);
  if (!text) logger.Error("OTA | failed to load DLC file={0}", path->string());
  return text;
}

DLCManifest ContentFolder::LoadManifest() const {
  const fs::path path = _root / Constants::DeviceManifestFile;
  // A missing, unreadable or unparsable manifest ends as an empty one. DeleteOldFiles then deletes
  // all installed files, and the next sync has to download the bundles again.
  const auto text = IsThere(path) ? LoadEncryptedText(path) : std::nullopt;
  const auto manifest = text ? JsonHelper::DeserializeObject<DLCManifest>(*text) : nullptr;
  return manifest ? *manifest : DLCManifest();
}

void ContentFolder::SaveManifest(const DLCManifest& manifest) const {
  const std::string text = JsonHelper::SerializeObject(manifest);
  Save(_root / Constants::DeviceManifestFile, Bytes(text.begin(), text.end()), true);
}

// Example: for a folder with a.json and a subfolder b that holds c.json, the result is a.json,
// b/c.json, b and the folder itself. DeleteAll relies on this order.
std::vector<fs::path> ContentFolder::List(const fs::path& path) {
  std::vector<fs::path> files, folders;
  std::error_code failed;
  // Links aren't followed. A link to a folder counts as a file, so a deletion removes the link and
  // not its target, and a circular link can't cause endless recursion.
  if (fs::is_directory(fs::symlink_status(path, failed))) {
    for (fs::directory_iterator at(path, failed), end; !failed && at != end; at.increment(failed)) {
      (fs::is_directory(at->symlink_status()) ? folders : files).push_back(at->path());
    }
  }
  for (const fs::path& folder : folders) {
    const auto inside = List(folder);
    files.insert(files.end(), inside.begin(), inside.end());
  }
  files.push_back(path);
  return files;
}

bool ContentFolder::DeleteAll(const std::function<bool(const fs::path&)>& isUnwanted) {
  bool didDelete = false;
  for (const fs::path& path : List(_root)) {
    if (path == _root || !isUnwanted(path)) continue;
    const bool isFolder = fs::is_directory(fs::symlink_status(path));
    // Contents come first, so a folder whose last file was just deleted is empty by now and goes
    // in the same pass. A folder with a kept file stays, although DeleteOldFiles names no folders
    // to keep.
    if (isFolder && !fs::is_empty(path)) continue;
    logger.Debug("OTA | deleting {0} {1}", isFolder ? "dir" : "file", path.string());
    // Deleting an empty folder doesn't count as a change.
    if (Remove(path) && !isFolder) didDelete = true;
  }
  return didDelete;
}

void ContentFolder::DeleteAll() {
  DeleteAll([](const fs::path&) { return true; });
}

void ContentFolder::DeleteInsecureFiles() {
  const fs::path marker = _root / Constants::SecureIndicatorFile;
  if (fs::exists(marker)) return;
  // The marker is created last. If the game ends during the deletion, the next start finds no
  // marker and repeats it.
  DeleteAll();
  std::ofstream file(marker);
}

bool ContentFolder::DeleteOldFiles(DLCManifest& local) {
  RemoveOldBundles(local, nullptr, {});
  // PathOf refuses both names, so bundles can't list them and they have to be added here. The
  // staging folder isn't added, which is why staged downloads are deleted.
  std::set<fs::path> kept = {_root / Constants::DeviceManifestFile, _root / Constants::SecureIndicatorFile};
  for (const DLCBundle& bundle : local.bundles) {
    for (const std::string& file : bundle.Files) {
      if (const auto path = PathOf(file)) kept.insert(*path);
    }
  }
  return DeleteAll([&](const fs::path& path) { return !kept.contains(path); });
}

std::vector<DLCBundle> ContentFolder::FindMissing(const DLCManifest& local, const DLCManifest& remote) const {
  // Example: A and B are installed and share x, and the service has a new A. x is then in
  // `leaving`, so B counts as incomplete and is downloaded as well, because the x on disk may be
  // A's.
  Names leaving;
  for (const DLCBundle& known : local.bundles) {
    const DLCBundle* offered = remote.Find(known.Name);
    const bool isReplaced = offered && !offered->IsSameVersion(known);
    if (isReplaced || !IsKept(known, local, &remote)) leaving.insert(known.Files.begin(), known.Files.end());
  }
  const auto isIntact = [&](const std::string& file) {
    const auto path = PathOf(file);
    return path && IsThere(*path) && !leaving.contains(file);
  };
  std::vector<DLCBundle> missing;
  std::ranges::copy_if(remote.bundles, std::back_inserter(missing), [&](const DLCBundle& bundle) {
    if (bundle.Name.empty() || !bundle.FitsClient()) return false;
    const DLCBundle* known = local.Find(bundle.Name);
    // Tests the installed bundle's file list, not the offered one, because Stage has added the
    // names found in the archive to it. An empty list counts as intact.
    return !known || !known->IsSameVersion(bundle) || !std::ranges::all_of(known->Files, isIntact);
  });
  return missing;
}

std::optional<fs::path> ContentFolder::ArchivePath(const DLCBundle& bundle) const {
  const bool isPlain = !bundle.Name.starts_with('.') && bundle.Name.find('/') == std::string::npos;
  return isPlain ? PathInside(StagingFolder(), bundle.Name) : std::nullopt;
}

// Doesn't check the name. ArchivePath must have accepted it, as it has for a bundle that went
// through Stage.
fs::path ContentFolder::UnpackedPath(const DLCBundle& bundle) const {
  return StagingFolder() / UnpackedFolder / bundle.Name;
}

void ContentFolder::Stage(DLCBundle& bundle, const std::string& password,
                          const std::function<bool()>& shallStop) const {
  const auto archive = ArchivePath(bundle);
  if (!archive) throw std::runtime_error("a bundle can't be named " + bundle.Name);
  const fs::path folder = UnpackedPath(bundle);
  Unpacking unpacking(folder);
  std::vector<std::string> files = bundle.Files;
  BundleArchive::Read(*archive, password, [&](BundleArchive::File file) {
    if (shallStop()) throw std::runtime_error("stopped before " + file.Name);
    // The file goes to the staging folder for now, but its name is tested as an installed path
    // because Install uses the same name below the root. One bad name rejects the whole bundle.
    if (!PathOf(file.Name)) throw std::runtime_error("a bundle must not have a file " + file.Name);
    logger.Debug("OTA | Extracting: {0}, {1}", file.Name, folder.string());
    Save(folder / file.Name, file.Content, IsEncrypted(file.Name));
    if (std::ranges::count(files, file.Name) == 0) files.push_back(std::move(file.Name));
  });
  bundle.Files = std::move(files);
  unpacking.Keep();
}

void ContentFolder::Install(DLCBundle bundle, DLCManifest& local, const DLCManifest& remote,
                            Names& removed) const {
  const fs::path from = UnpackedPath(bundle);
  const auto position = std::ranges::find(remote.bundles, bundle.Name, &DLCBundle::Name);
  // Example: the service lists A before B, both contain x, and B is already installed. A staged A
  // then leaves B's x in place. If B is installed after A in the same promotion, its rename
  // replaces A's x instead.
  const auto isOverridden = [&](const std::string& file) {
    return std::any_of(position, remote.bundles.end(), [&](const DLCBundle& later) {
      const DLCBundle* installed = local.Find(later.Name);
      return installed && std::ranges::find(installed->Files, file) != installed->Files.end();
    });
  };
  bool isComplete = true;
  std::erase_if(bundle.Files, [&](const std::string& file) {
    const auto target = PathOf(file);
    const fs::path source = from / file;
    if (target && isOverridden(file)) return false;
    removed.erase(file);
    if (!target || !IsThere(source)) {
      const bool isInstalled = target && IsThere(*target);
      if (isInstalled) {
        logger.Warn("OTA | File {0} was already moved.", source.string());
      } else {
        logger.Error("OTA | File {0} is missing.", source.string());
      }
      // A file that is neither staged nor installed leaves the list. Otherwise FindMissing would
      // find the bundle incomplete at the next sync and download it again.
      return !isInstalled;
    }
    logger.Debug("OTA | moving {0} to {1}", source.string(), target->string());
    std::error_code failed;
    fs::create_directories(target->parent_path(), failed);
    if (!failed) fs::rename(source, *target, failed);
    // The previous version of the file stays in use until the bundle is installed again.
    if (failed) {
      logger.Error("OTA | {0} can't be installed: {1}", file, failed.message());
      isComplete = false;
    }
    return false;
  });
  // Without `FileHash`, the next sync downloads the bundle again.
  if (!isComplete) bundle.FileHash.clear();
  // Added only now, so that isOverridden saw just the other bundles. It sees this one when the
  // next bundle is installed.
  local.bundles.push_back(std::move(bundle));
}

bool ContentFolder::Promote(DLCManifest& local, const DLCManifest& remote,
                            const std::vector<DLCBundle>& staged) {
  const bool isOtherVersion = local.serverVersion != remote.serverVersion;
  // Has to precede RemoveOldBundles, because IsKept reads this version to decide about
  // PersistantBundles. The comparison above needs the old value.
  local.serverVersion = remote.serverVersion;
  Names removed = RemoveOldBundles(local, &remote, staged);
  for (const DLCBundle& bundle : staged) {
    // It may have been withdrawn since its download.
    if (IsKept(bundle, local, &remote)) Install(bundle, local, remote, removed);
  }
  // The remaining files may be those of the removed bundles. They stay in use until the bundles that share
  // them are installed again.
  for (DLCBundle& bundle : local.bundles) {
    const auto isShared = [&](const std::string& file) { return removed.contains(file); };
    if (std::ranges::any_of(bundle.Files, isShared)) bundle.FileHash.clear();
  }
  // DeleteOldFiles is the first operand because `||` would skip it if bundles were staged. It also
  // clears the staging folder.
  const bool didChange = DeleteOldFiles(local) || !staged.empty();
  // Written after the files were moved. A new service version alone is saved, too, but isn't
  // reported as a change.
  if (didChange || isOtherVersion) SaveManifest(local);
  return didChange;
}
