#include "sdk/downloads/DownloadsClient.h"

#include <filesystem>

#include "framework/core/Json.h"
#include "framework/network/AddressText.h"
#include "framework/storage/OutsideFile.h"
#include "framework/storage/OutsideName.h"

namespace {

struct ListedBundle {
  std::string ShortCode, Url;
  void Describe(Fields& fields) {
    fields("ShortCode", ShortCode);
    fields("Url", Url);
  }
};

struct ListedBundles {
  std::vector<ListedBundle> Bundles;
  void Describe(Fields& fields) { fields("bundles", Bundles); }
};

std::string ReadManifest(const std::filesystem::path& folder) {
  constexpr size_t longest = 10 << 20;
  return ReadOutsideFile(folder / DownloadsClient::ManifestName, longest)
      .value_or(DownloadsClient::EmptyManifest);
}

}  // namespace

void DownloadsClient::GetDlcMetaData(int version, std::function<void(OnlineAnswer<std::string>)> answer) {
  const auto folder = std::filesystem::path(Store().Folder()) / FolderName;
  Send<std::string>(
      "GetDlcMetaData", [folder](OnlineDatabase&) { return ReadManifest(folder); }, std::move(answer));
}

void DownloadsClient::GetDownloadable(const std::string& shortCode,
                                      std::function<void(OnlineAnswer<std::string>)> answer) {
  const auto folder = std::filesystem::absolute(Store().Folder()) / FolderName;
  Send<std::string>(
      "GetDownloadable",
      [folder, shortCode](OnlineDatabase&) {
        ListedBundles listed;
        const AnyValue manifest = ParseJson(ReadManifest(folder));
        JsonReader(manifest).Visit(listed);
        for (const ListedBundle& bundle : listed.Bundles) {
          if (bundle.ShortCode == shortCode && !bundle.Url.empty()) return bundle.Url;
        }
        const auto path = PathInside(folder, shortCode);
        if (!path || !std::filesystem::is_regular_file(*path)) throw OnlineRefusal("no such file");
        return FileAddress(path->string());
      },
      std::move(answer));
}
