#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"

class HttpClient;
class Sprite;

/// Fetches the pictures of players once each, and keeps them while the game runs. Owned by the application
/// context. Main thread only.
class FacebookImageDownloadManager {
 public:
  using Callback = std::function<void(std::shared_ptr<Sprite>)>;
  static constexpr int Resolution = 200;
  static constexpr int64_t MostBytes = 2 << 20;

  /// The host of the network's pictures. The client must outlive it.
  FacebookImageDownloadManager(HttpClient& http, std::string host) : _http(http), _host(std::move(host)) {}

  std::string GetUrlForFacebookId(const std::string& id) const;
  /// Calls back at once with a picture that is there, and never when there is none. The address may be empty:
  /// then it is the network's own.
  void StartImageDownload(const std::string& id, Callback callback, const std::string& alternateAddress);

 private:
  HttpClient& _http;
  std::string _host;
  OrderedMap<std::string, std::shared_ptr<Sprite>> _pictures;
  /// Who waits for each picture that is on its way.
  OrderedMap<std::string, std::vector<Callback>> _waiting;
};
