#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "framework/core/OrderedMap.h"
#include "framework/network/ServerAddress.h"

struct HttpRequest {
  std::string Url = {};
  std::string Method = "GET";
  OrderedMap<std::string, std::string> Headers = {};
  std::string Body = {};
  /// File for the response body. Only created or replaced after a complete, successful response. If empty,
  /// the body is returned in memory.
  std::filesystem::path SaveAs = {};
  /// From connecting to the last byte. Requests may have to wait for a free connection before.
  std::chrono::milliseconds Timeout = std::chrono::seconds(30);
  int64_t MaxBytes = 64 << 20;
  bool FollowsRedirects = true;
};

struct HttpResponse {
  /// 0 if no response was received. The server may have processed the request nevertheless.
  int Status = 0;
  /// Names are in lower case.
  OrderedMap<std::string, std::string> Headers = {};
  std::string Body = {};
  /// Reason if no complete response was received or saved. Empty for complete responses with an error status,
  /// such as 404.
  std::string Error = {};

  bool IsSuccess() const { return Error.empty() && Status >= 200 && Status < 300; }
};

/// Sends requests to `https:` URLs and to `http:` URLs on this machine. Also reads `file:` URLs within a
/// single folder.
class HttpClient {
 public:
  using Callback = std::function<void(HttpResponse)>;

  /// Without a folder, `file:` URLs are rejected.
  explicit HttpClient(std::filesystem::path filesRoot = {});
  /// Cancels running requests without calling back.
  ~HttpClient();
  HttpClient(const HttpClient&) = delete;
  HttpClient& operator=(const HttpClient&) = delete;

  /// Any thread. Calls back once, on the main thread.
  void Send(HttpRequest request, Callback callback);
  /// Blocks the calling thread; don't use it on the main thread.
  HttpResponse SendAndWait(HttpRequest request) const;

  /// Server of the online service, which may have a key in place of a certificate. Set before the first
  /// request.
  static inline ServerAddress OwnServer;
  /// Total size of all response bodies since the start of the game.
  static inline std::atomic<int64_t> BytesReceived = 0;
  /// Removes the query and fragment. Log URLs only in this form, since queries may contain keys.
  static std::string WithoutQuery(const std::string& url);

 private:
  class Worker;
  std::filesystem::path _filesRoot;
  std::unique_ptr<Worker> _worker;
};
