#pragma once

#include "sdk/online/OnlineClient.h"

/// Where the online service keeps content for the game: the folder "downloads", with a manifest that lists
/// the bundles and with the bundles themselves, named by their short codes. A bundle that lies elsewhere has
/// its "Url" in the manifest.
class DownloadsClient : public OnlineClient {
 public:
  static constexpr const char* FolderName = "downloads";
  static constexpr const char* ManifestName = "manifest.json";
  /// Of a service that has nothing to offer.
  static constexpr const char* EmptyManifest = R"({"serverVersion":0,"bundles":[]})";

  explicit DownloadsClient(OnlineStore& store) : OnlineClient(store, "Downloads", {}) {}

  /// The manifest's text, for a client of this content version.
  void GetDlcMetaData(int version, std::function<void(OnlineAnswer<std::string>)> answer);
  /// Returns the URL of the bundle.
  void GetDownloadable(const std::string& shortCode, std::function<void(OnlineAnswer<std::string>)> answer);
};
