#include "services/content/BundlePublisher.h"

#include <fcntl.h>
#include <spdlog/fmt/fmt.h>
#include <spdlog/fmt/ranges.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>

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
  explicit PublishingLock(const fs::path& folder)
      : _folder(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    if (_folder >= 0) flock(_folder, LOCK_EX);
  }
  ~PublishingLock() {
    if (_folder >= 0) close(_folder);
  }
  PublishingLock(const PublishingLock&) = delete;
  PublishingLock& operator=(const PublishingLock&) = delete;

 private:
  const int _folder;
};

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
    for (const auto byte : bytes) hash = (hash ^ static_cast<uint8_t>(byte)) * 1099511628211u;
  };
  for (const BundleArchive::File& file : files) {
    add(file.Name + '\0' + std::to_string(file.Content.size()) + '\0');
    add(file.Content);
  }
  return fmt::format("{:016x}", hash);
}

DLCManifest ReadManifest(const fs::path& path) {
  DLCManifest manifest;
  if (!fs::exists(path)) return manifest;
  const Bytes bytes = Disk::Local()->Read(path);
  const AnyValue value =
      ParseJson(std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size()));
  JsonReader(value).Visit(manifest);
  return manifest;
}

/// Replaces the bundle in the manifest, or removes it if `bundle` is null.
void Replace(const fs::path& folder, const std::string& name, const DLCBundle* bundle) {
  const fs::path path = folder / ContentRequests::ManifestName;
  DLCManifest manifest = ReadManifest(path);
  const DLCBundle* known = manifest.Find(name);
  const std::string oldArchive = known ? known->ShortCode : "";
  std::erase_if(manifest.bundles, [&](const DLCBundle& old) { return old.Name == name; });
  if (bundle) manifest.bundles.push_back(*bundle);
  ++manifest.serverVersion;
  const std::string text = WriteJson(manifest, {.IsIndented = true});
  Disk::Local()->Write(path, Bytes(text.begin(), text.end()));
  // The server may belong to another user.
  fs::permissions(path, fs::perms::group_read | fs::perms::others_read, fs::perm_options::add);
  if (!oldArchive.empty() && (!bundle || bundle->ShortCode != oldArchive)) fs::remove(folder / oldArchive);
}

}  // namespace

BundlePublisher::BundlePublisher(const fs::path& onlineFolder)
    : _folder(onlineFolder / ContentRequests::DownloadsFolder) {}

void BundlePublisher::Publish(const std::string& name, const fs::path& files, int priority) const {
  if (name.empty() || name.starts_with('.') || name.find_first_of("/\\") != std::string::npos) {
    throw std::invalid_argument("a bundle can't be named \"" + name + "\"");
  }
  const auto packed = ReadFiles(files);
  if (packed.empty()) throw std::invalid_argument("there is no file in " + files.string());
  DLCBundle bundle;
  bundle.Name = name;
  bundle.Priority = priority;
  // Events go on in earlier versions of the game. Other files would replace different ones there.
  const bool hasEvents = std::ranges::any_of(
      packed, [](const auto& file) { return file.Name.starts_with("Data/LiveOps/Actions/"); });
  bundle.MinVersion = hasEvents ? Constants::MinimumSupportedVersion : Constants::DlcVersion;
  bundle.MaxVersion = Constants::DlcVersion;
  bundle.FileHash = HashOf(packed);
  bundle.ShortCode = name + "-" + bundle.FileHash + ".zip";
  fs::create_directories(_folder);
  const PublishingLock lock(_folder);
  BundleArchive::Write(_folder / bundle.ShortCode, BundleArchive::BuildPassword(), packed);
  Replace(_folder, name, &bundle);
}

std::vector<BundlePublisher::SharedFile> BundlePublisher::FindSharedFiles(const std::string& name,
                                                                          const fs::path& files) const {
  std::vector<SharedFile> shared;
  for (const DLCBundle& other : ReadManifest(_folder / ContentRequests::ManifestName).bundles) {
    if (other.Name == name) continue;
    try {
      BundleArchive::Read(_folder / other.ShortCode, BundleArchive::BuildPassword(),
                          [&](const BundleArchive::File& file) {
                            const std::string path = fs::path(file.Name).lexically_relative("Data");
                            if (fs::is_regular_file(files / path)) shared.push_back({path, other.Name});
                          });
    } catch (const std::exception&) {
      // Archives that can't be read are skipped, since games can't read them either.
    }
  }
  return shared;
}

void BundlePublisher::Withdraw(const std::string& name) const {
  const PublishingLock lock(_folder);
  const DLCManifest manifest = ReadManifest(_folder / ContentRequests::ManifestName);
  if (!manifest.Find(name)) {
    std::vector<std::string> offered;
    for (const DLCBundle& bundle : manifest.bundles) offered.push_back(bundle.Name);
    throw std::invalid_argument(
        fmt::format("there is no bundle \"{}\" (offered: {})", name, fmt::join(offered, ", ")));
  }
  Replace(_folder, name, nullptr);
}
