#pragma once

#include "sdk/online/OnlineClient.h"

/// Client for downloadable content, which the online service offers (`ContentRequests`).
class DownloadsClient : public OnlineClient {
 public:
  using OnlineClient::OnlineClient;

  /// Calls back with the manifest's text. All versions get the same manifest.
  void GetDlcMetaData(int version, std::function<void(OnlineAnswer<std::string>)> answer);
  /// Calls back with the URL of the bundle.
  void GetDownloadable(const std::string& shortCode, std::function<void(OnlineAnswer<std::string>)> answer);
};
