#pragma once

#include "sdk/online/OnlineClient.h"

/// Client for downloadable content. The online folder's subfolder "downloads" contains a manifest and the
/// bundles, named by their short codes. Bundles that are stored elsewhere have a "Url" in the manifest.
class DownloadsClient : public OnlineClient {
 public:
  static constexpr const char* FolderName = "downloads";
  static constexpr const char* ManifestName = "manifest.json";
  /// Manifest that is returned if the folder has none.
  static constexpr const char* EmptyManifest = R"({"serverVersion":0,"bundles":[]})";

  explicit DownloadsClient(OnlineStore& store) : OnlineClient(store, "Downloads", {}) {}

  /// Calls back with the manifest's text. All versions get the same manifest.
  void GetDlcMetaData(int version, std::function<void(OnlineAnswer<std::string>)> answer);
  /// Calls back with the URL of the bundle.
  void GetDownloadable(const std::string& shortCode, std::function<void(OnlineAnswer<std::string>)> answer);
};
