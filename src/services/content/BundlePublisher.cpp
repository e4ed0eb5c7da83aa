/*
 * Packs a folder into archives for download and keeps the manifest that lists them. Publish splits
 * the files into events and others, writes an archive for each group, and then lets Replace swap
 * the entries and delete outdated archives. Withdraw uses the same Replace without new bundles.
 * Both hold the lock from before the manifest is read until it is written; FindSharedFiles only
 * reads and takes no lock.
 */
#include "services/content/BundlePublisher.h"

#include <fcntl.h>
#include <spdlog/fmt/fmt.h>
#include <spdlog/fmt/ranges.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <functional>
#include <limits>
#include <set>

#include "context/KQConstants.h"
#include "framework/core/Json.h"
#include "framework/storage/Disk.h"
#include "service/requests/ContentRequests.h"
#include "services/content/BundleArchive.h"
#include "services/content/BundleFiles.h"
#include "services/content/DLCManifest.h"

namespace fs = std::filesystem;

namespace {

using Constants = KQConstants::DlcConstants;

/// Locks the folder of the bundles until its destruction. Without the lock, two people who publish at the
/// same time would overwrite each other's entry in the manifest.
class PublishingLock {
 public:
  // Locks the folder itself, so no extra lock file is left behind, but the folder must exist
  // first. Waits while another process holds the lock, which only affects programs that also ask
  // for it.
  explicit PublishingLock(const fs::path& folder)
      : _folder(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    if (_folder >= 0) flock(_folder, LOCK_EX);
  }
  // Closing the descriptor releases the lock, also when an exception ends the publishing.
  ~PublishingLock() {
    if (_folder >= 0) close(_folder);
  }
  // A copy would close the same descriptor a second time.
  PublishingLock(const PublishingLock&) = delete;
  PublishingLock& operator=(const PublishingLock&) = delete;

 private:
  const int _folder;
};

// Puts "Data/" before each name, which Publish and FindSharedFiles rely on. The files come in
// sorted order, and HashOf depends on that.
std::vector<BundleArchive::File> ReadFiles(const fs::path& folder) {
  std::vector<BundleArchive::File> files;
  for (const std::string& name : ListBundleFiles(folder))
    files.push_back({"Data/" + name, Disk::Local()->Read(folder / name)});
  return files;
}

/// Returns the same hash for the same files on every machine.
std::string HashOf(const std::vector<BundleArchive::File>& files) {
  uint64_t hash = 14695981039346656037u;
  const auto add = [&](auto bytes) {
    // Unsigned multiplication wraps around at 64 bits by definition, and the cast makes bytes
    // independent of whether char is signed.
    for (const auto byte : bytes) hash = (hash ^ static_cast<uint8_t>(byte)) * 1099511628211u;
  };
  for (const BundleArchive::File& file : files) {
    // Name and size are closed off with a zero byte, so that moving a boundary changes the hash: a
    // file "a" with "bc" differs from a file "ab" with "c".
    add(file.Name + '\0' + std::to_string(file.Content.size()) + '\0');
    add(file.Content);
  }
  return fmt::format("{:016x}", hash);
}

DLCManifest ReadManifest(const fs::path& path) {
  DLCManifest manifest;
  // Before the first bundle is published there is no manifest, which counts as an empty one.
  if (!fs::exists(path)) return manifest;
  const Bytes bytes = Disk::Local()->Read(path);
  const AnyValue value =
      ParseJson(std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size()));
  JsonReader(value).Visit(manifest);
  return manifest;
}

/// `Publish` makes two bundles: one with the given name for events, and "<name>@<version of the game>" for
/// other files.
constexpr char VersionMark = '@';

// "map@120" and "map" both give "map". Publish refuses names with the mark, so the first one
// always starts the version in the names it makes.
std::string PublishedName(const DLCBundle& bundle) {
  return bundle.Name.substr(0, bundle.Name.find(VersionMark));
}

// Both limits are inclusive, so a bundle with equal limits fits exactly one version.
bool IsFor(int version, const DLCBundle& bundle) {
  return bundle.MinVersion <= version && bundle.MaxVersion >= version;
}

/// Replaces the unwanted bundles in the manifest, and deletes their archives.
void Replace(const fs::path& folder, const std::function<bool(const DLCBundle&)>& isUnwanted,
             const std::vector<DLCBundle>& bundles) {
  // Callers must hold the lock, since the manifest is read, changed and written back as a whole.
  const fs::path path = folder / ContentRequests::ManifestName;
  DLCManifest manifest = ReadManifest(path);
  std::set<std::string> oldArchives;
  std::erase_if(manifest.bundles, [&](const DLCBundle& old) {
    if (!isUnwanted(old)) return false;
    oldArchives.insert(old.ShortCode);
    return true;
  });
  manifest.bundles.insert(manifest.bundles.end(), bundles.begin(), bundles.end());
  ++manifest.serverVersion;
  const std::string text = WriteJson(manifest, {.IsIndented = true});
  // Written before the old archives are deleted, so the manifest on disk doesn't list one that is
  // already gone.
  Disk::Local()->Write(path, Bytes(text.begin(), text.end()));
  // The server may belong to another user.
  fs::permissions(path, fs::perms::group_read | fs::perms::others_read, fs::perm_options::add);
  // Publishing unchanged files gives the same hash and thus the same archive name, and that new
  // archive must stay. An empty name must be skipped because it would stand for the folder itself.
  for (const std::string& archive : oldArchives) {
    if (!archive.empty() && std::ranges::find(bundles, archive, &DLCBundle::ShortCode) == bundles.end())
      fs::remove(folder / archive);
  }
}

}  // namespace

BundlePublisher::BundlePublisher(const fs::path& onlineFolder, int version)
    : _folder(onlineFolder / ContentRequests::DownloadsFolder), _version(version) {}

void BundlePublisher::Publish(const std::string& name, const fs::path& files, int priority) const {
  // The name becomes part of a file name, so separators would lead to another folder, and "@" is
  // reserved for the version.
  if (name.empty() || name.starts_with('.') || name.find_first_of("/\\@") != std::string::npos) {
    throw std::invalid_argument("a bundle can't be named \"" + name + "\"");
  }
  std::vector<BundleArchive::File> events, others;
  for (BundleArchive::File& file : ReadFiles(files))
    (file.Name.starts_with("Data/LiveOps/Actions/") ? events : others).push_back(std::move(file));
  if (events.empty() && others.empty()) throw std::invalid_argument("there is no file in " + files.string());

  fs::create_directories(_folder);
  const PublishingLock lock(_folder);
  std::vector<DLCBundle> bundles;
  const auto add = [&](const std::string& bundleName, int minVersion, int maxVersion,
                       const std::vector<BundleArchive::File>& packed) {
    // An empty group gets no bundle, but Replace still removes its earlier entry. Publishing again
    // without events thus withdraws the old events.
    if (packed.empty()) return;
    DLCBundle& bundle = bundles.emplace_back();
    bundle.Name = bundleName;
    bundle.Priority = priority;
    bundle.MinVersion = minVersion;
    bundle.MaxVersion = maxVersion;
    bundle.FileHash = HashOf(packed);
    // Changed content gets a new file name, so the archive in the current manifest stays intact
    // until Replace has written the new one.
    bundle.ShortCode = bundleName + "-" + bundle.FileHash + ".zip";
    BundleArchive::Write(_folder / bundle.ShortCode, BundleArchive::BuildPassword(), packed);
  };
  const std::string ofVersion = name + VersionMark + std::to_string(_version);
  // Events fit all versions from the minimum up to 2147483647, while the other files fit only the
  // version they were published for.
  add(name, Constants::MinimumSupportedVersion, std::numeric_limits<int32_t>::max(), events);
  add(ofVersion, _version, _version, others);
  // Compares full names and not PublishedName, so publishing "map" for version 121 keeps "map@120"
  // for games of the older version.
  Replace(
      _folder, [&](const DLCBundle& old) { return old.Name == name || old.Name == ofVersion; }, bundles);
}

std::vector<BundlePublisher::SharedFile> BundlePublisher::FindSharedFiles(const std::string& name,
                                                                          const fs::path& files) const {
  std::vector<SharedFile> shared;
  for (const DLCBundle& other : ReadManifest(_folder / ContentRequests::ManifestName).bundles) {
    // Bundles for other versions don't matter, as no game loads them together with this one.
    if (PublishedName(other) == name || !IsFor(_version, other)) continue;
    try {
      BundleArchive::Read(_folder / other.ShortCode, BundleArchive::BuildPassword(),
                          [&](const BundleArchive::File& file) {
                            // "Data/Images/b.png" becomes "Images/b.png", the form of the paths in
                            // the given folder. A path that several bundles contain is reported
                            // once for each.
                            const std::string path = fs::path(file.Name).lexically_relative("Data");
                            if (fs::is_regular_file(files / path))
                              shared.push_back({path, PublishedName(other)});
                          });
    } catch (const std::exception&) {
      // Archives that can't be read are skipped, since games can't read them either.
    }
  }
  return shared;
}

void BundlePublisher::Withdraw(const std::string& name) const {
  const PublishingLock lock(_folder);
  std::set<std::string> offered;
  for (const DLCBundle& bundle : ReadManifest(_folder / ContentRequests::ManifestName).bundles)
    offered.insert(PublishedName(bundle));
  // Compares names without version, so "map" is accepted even if only "map@120" exists, and
  // "map@120" itself is refused.
  if (!offered.contains(name)) {
    throw std::invalid_argument(
        fmt::format("there is no bundle \"{}\" (offered: {})", name, fmt::join(offered, ", ")));
  }
  // Removes the bundles of all versions under this name, and their archives with them.
  Replace(_folder, [&](const DLCBundle& bundle) { return PublishedName(bundle) == name; }, {});
}
