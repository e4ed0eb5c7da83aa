#pragma once

#include "service/OnlineRequests.h"

/// Files that the game's operators edit in the service's folder, for all games:
///
///     downloads/manifest.json        the downloadable bundles, which are stored beside it
///     live-ops/variables.json        {"Store.Front": "Default_summer"}
///     live-ops/messages/<any name>   one message each, as "Default_summer_promo"
class ContentRequests {
 public:
  static void Add(OnlineRequests& requests, const std::string& folder);

  static constexpr const char* DownloadsFolder = "downloads";
  static constexpr const char* ManifestName = "manifest.json";
  /// Manifest that is returned if the folder has none.
  static constexpr const char* EmptyManifest = R"({"serverVersion":0,"bundles":[]})";
};
