#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "framework/core/Signal.h"

class HttpClient;
class Sprite;

/// Downloads each player's picture once and keeps it while the game is running. Owned by the application
/// context. Main thread only.
class FacebookImageDownloadManager {
 public:
  using Callback = std::function<void(std::shared_ptr<Sprite>)>;
  static constexpr int Resolution = 200;
  static constexpr int64_t MaxBytes = 2 << 20;

  /// Sent when the server is available again. Views then request the pictures that they still lack.
  Signal<> ServerReturned;

  /// host: base address of the social network's pictures. http must outlive this object.
  FacebookImageDownloadManager(HttpClient& http, std::string host) : _http(http), _host(std::move(host)) {}

  std::string GetUrlForFacebookId(const std::string& id) const;
  /// Calls back immediately if the picture is cached, and never if the download fails. With an empty address
  /// the social network's picture is used.
  void StartImageDownload(const std::string& id, Callback callback, const std::string& alternateAddress);

 private:
  HttpClient& _http;
  std::string _host;
  OrderedMap<std::string, std::shared_ptr<Sprite>> _pictures;
  /// Callbacks for each running download.
  OrderedMap<std::string, std::vector<Callback>> _waiting;
};
