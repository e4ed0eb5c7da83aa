#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "framework/core/OrderedMap.h"

struct HttpRequest {
  std::string Url = {};
  std::string Method = "GET";
  OrderedMap<std::string, std::string> Headers = {};
  std::string Body = {};
  /// Empty: the answer's body comes in memory. Otherwise the file is there only once it is complete.
  std::filesystem::path SaveAs = {};
  /// For everything, from the connection to the last byte.
  std::chrono::milliseconds Timeout = std::chrono::seconds(30);
  int64_t MostBytes = 64 << 20;
  bool FollowsRedirects = true;
};

struct HttpResponse {
  /// 0 when no answer came: the request may have arrived all the same.
  int Status = 0;
  /// Names in small letters.
  OrderedMap<std::string, std::string> Headers = {};
  std::string Body = {};
  /// Why there is no whole answer; empty when there is, whatever its status.
  std::string Error = {};

  bool IsSuccess() const { return Error.empty() && Status >= 200 && Status < 300; }
};

/// Asks all addresses that the game knows: `https:`, `http:` on this machine only, and `file:` inside one
/// folder, where GET reads a file and POST adds a line to it. Requests run side by side on a thread of the
/// client's own.
class HttpClient {
 public:
  using Callback = std::function<void(HttpResponse)>;

  /// Without a folder, `file:` addresses are refused.
  explicit HttpClient(std::filesystem::path filesRoot = {});
  /// Breaks off what is under way; nobody is called back for it.
  ~HttpClient();
  HttpClient(const HttpClient&) = delete;
  HttpClient& operator=(const HttpClient&) = delete;

  /// Calls back once, always later and on the main thread. From any thread.
  void Send(HttpRequest request, Callback callback);
  /// Holds up the thread that calls; not for the main thread.
  HttpResponse SendAndWait(HttpRequest request) const;

  /// Of all answers since the game was started.
  static inline std::atomic<int64_t> BytesReceived = 0;
  /// For the log: what follows the path may hold keys.
  static std::string WithoutQuery(const std::string& url);

 private:
  class Worker;
  std::filesystem::path _filesRoot;
  std::unique_ptr<Worker> _worker;
};
