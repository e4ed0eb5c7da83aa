/*
 * Sends HTTP requests with libcurl and answers file URLs from a local folder. Send gives a
 * Transfer to the Worker, whose thread starts it once its server has a free connection, drives the
 * running transfers through one multi handle and passes each result to the callback by way of
 * TaskQueue. SendAndWait runs a Transfer on the calling thread instead, outside the connection
 * limit. The waiting queue is shared between threads under a lock, while the list of running
 * transfers is used by the worker's thread.
 */
#include "framework/network/HttpClient.h"

#include <curl/curl.h>

#include <algorithm>
#include <deque>
#include <fstream>
#include <list>
#include <mutex>
#include <system_error>
#include <thread>

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/network/AddressText.h"
#include "framework/network/ServerAddress.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/OutsideName.h"
#include "framework/threading/TaskQueue.h"

namespace {

const Logger logger("HttpClient");

constexpr long SecondsWithoutData = 60;
/// Servers limit the connections of a network address, and a list of friends has many pictures.
constexpr int ConnectionsPerServer = 2;

bool IsFile(const std::string& url) {
  return url.starts_with("file:");
}

/// Returns the URL's scheme, host and port.
std::string_view ServerOf(std::string_view url) {
  // The search starts behind "://", whose slashes would otherwise end the result too early.
  return url.substr(0, url.find_first_of("/?#", url.find("://") + 3));
}

/// Receives the response body in memory or in a file. The file gets its final name when it is complete.
class Body {
 public:
  Body(const HttpRequest& request, std::string& memory)
      : _memory(memory), _maxBytes(request.MaxBytes), _saveAs(request.SaveAs) {}
  ~Body() { DeleteUnfinished(); }
  Body(const Body&) = delete;
  Body& operator=(const Body&) = delete;

  void DeleteUnfinished() {
    // After a completed Finish the file is closed, so this call leaves it alone. A file that is
    // still open belongs to a broken or unsuccessful download.
    if (!_file.is_open()) return;
    _file.close();
    std::error_code ignored;
    std::filesystem::remove(Unfinished(), ignored);
  }

  /// Returns false if the response is too long or can't be written; `Error` contains the reason.
  bool Add(const char* bytes, size_t count) {
    _bytes += static_cast<int64_t>(count);
    HttpClient::BytesReceived += static_cast<int64_t>(count);
    // Counts the whole body, not the single chunk, and checks before storing: with a limit of 100,
    // chunks of 60 and 50 bytes fail at the second.
    if (_bytes > _maxBytes) return Fail("the answer is longer than " + std::to_string(_maxBytes) + " bytes");
    if (_saveAs.empty()) {
      _memory.append(bytes, count);
      return true;
    }
    return Open() &&
           (_file.write(bytes, static_cast<std::streamsize>(count)) || Fail("can't write the file"));
  }
  void Finish() {
    // Open is needed for an empty body, for which Add may never have been called; the target then
    // becomes an empty file.
    if (_saveAs.empty() || !Open()) return;
    // Closing writes out what is still buffered and can fail, so the stream is tested after it and
    // before the rename replaces the target.
    _file.close();
    std::error_code failed;
    if (_file) std::filesystem::rename(Unfinished(), _saveAs, failed);
    if (!_file || failed) Fail("can't write the file");
  }
  std::string Error;

 private:
  // Returns false so that callers can write it behind "||" or return it directly.
  bool Fail(std::string error) {
    Error = std::move(error);
    return false;
  }
  bool Open() {
    if (_file.is_open()) return true;
    std::error_code ignored;
    std::filesystem::create_directories(_saveAs.parent_path(), ignored);
    _file.open(Unfinished(), std::ios::binary | std::ios::trunc);
    // Copies of personal data are downloaded, too.
    std::filesystem::permissions(
        Unfinished(), std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, ignored);
    return _file.is_open() || Fail("can't write the file");
  }
  std::filesystem::path Unfinished() const { return _saveAs.string() + ".part"; }

  std::string& _memory;
  int64_t _maxBytes;
  int64_t _bytes = 0;
  std::filesystem::path _saveAs;
  std::ofstream _file;
};

/// A running request.
class Transfer {
 public:
  // _body keeps a reference to Response.Body and reads its settings from Request, so both must
  // stay declared before it. This is also why a Transfer can't be copied or moved.
  Transfer(HttpRequest request, HttpClient::Callback callback)
      : Request(std::move(request)), Callback(std::move(callback)), _body(Request, Response.Body) {}
  ~Transfer() {
    // The handle still refers to the header list, so it is released first. If it was added to a
    // multi handle, it must have been removed there before.
    if (_curl) curl_easy_cleanup(_curl);
    curl_slist_free_all(_headers);
  }
  Transfer(const Transfer&) = delete;
  Transfer& operator=(const Transfer&) = delete;

  /// Returns null if the request can't be sent; `Response.Error` contains the reason.
  CURL* Prepare() {
    if (!ServerAddress::IsAllowed(Request.Url)) {
      Response.Error = "refused address";
      return nullptr;
    }
    _curl = curl_easy_init();
    for (const auto& [name, value] : Request.Headers) {
      // A line break would end the header and let the rest of the value become further header
      // lines.
      if ((name + value).find_first_of("\r\n") != std::string::npos) {
        Response.Error = "refused header " + name;
        return nullptr;
      }
      // libcurl omits headers without a value unless they end with ";".
      _headers = curl_slist_append(_headers, (name + (value.empty() ? ";" : ": " + value)).c_str());
    }
    Set(CURLOPT_URL, Request.Url.c_str());
    const ServerAddress& own = HttpClient::OwnServer;
    // The slash marks the end of the server's address. Without it, a longer host name with the
    // same beginning would match too.
    if (!own.Url.empty() && Request.Url.starts_with(own.Url + "/")) {
      own.Verify(_curl);
      // Other servers have other keys.
      Request.FollowsRedirects = false;
    }
    Set(CURLOPT_PROTOCOLS_STR, "https,http");
    // A request may start with http, but a redirect is followed only to https.
    Set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
    Set(CURLOPT_FOLLOWLOCATION, Request.FollowsRedirects ? 1L : 0L);
    Set(CURLOPT_MAXREDIRS, 5L);
    Set(CURLOPT_NOSIGNAL, 1L);
    // The end of the game doesn't wait for the lookup of a server's name.
    Set(CURLOPT_QUICK_EXIT, 1L);
    Set(CURLOPT_TIMEOUT_MS, static_cast<long>(Request.Timeout.count()));
    // Ends a long download whose connection is lost, but not one on a slow line.
    Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    Set(CURLOPT_LOW_SPEED_TIME, SecondsWithoutData);
    Set(CURLOPT_HTTPHEADER, _headers);
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_WRITEFUNCTION, &OnBody);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_HEADERFUNCTION, &OnHeader);
    Set(CURLOPT_HEADERDATA, this);
    if (Request.Method == "HEAD") {
      Set(CURLOPT_NOBODY, 1L);
    } else if (Request.Method != "GET" || !Request.Body.empty()) {
      // The size is given explicitly because the body may contain zero bytes. libcurl doesn't copy
      // the data of CURLOPT_POSTFIELDS, so Request.Body must stay unchanged until the transfer
      // ends.
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(Request.Body.size()));
      Set(CURLOPT_POSTFIELDS, Request.Body.c_str());
      // CURLOPT_POSTFIELDS implies POST; this puts the requested method in its place, for example
      // PUT.
      Set(CURLOPT_CUSTOMREQUEST, Request.Method.c_str());
    }
    return _curl;
  }

  void Finish(CURLcode result) {
    long status = 0;
    curl_easy_getinfo(_curl, CURLINFO_RESPONSE_CODE, &status);
    Response.Status = static_cast<int>(status);
    if (result != CURLE_OK) {
      // When OnBody refuses data, libcurl knows just that writing failed, while _body.Error has
      // the actual reason.
      Response.Error = _body.Error.empty() ? curl_easy_strerror(result) : _body.Error;
    } else {
      FinishBody();
    }
  }

  /// Reads the file of a `file:` URL, and sets an HTTP status like a server.
  void ReadFile(const std::filesystem::path& root) {
    const std::filesystem::path named = PathOfFileAddress(HttpClient::WithoutQuery(Request.Url)).value_or("");
    // An empty root refuses every file URL, and so does an address from which PathOfFileAddress
    // gets no path.
    const auto path = root.empty() || named.empty()
                          ? std::nullopt
                          : PathInside(root, named.lexically_relative(root).string());
    if (!path) {
      Response.Error = "refused address";
      return;
    }
    const auto bytes = TextResources::ReadFile(*path);
    // A file that can't be read is reported by the status alone, like a server's 404;
    // Response.Error stays empty.
    Response.Status = bytes ? 200 : 404;
    if (bytes) _body.Add(bytes->data(), bytes->size());
    Response.Error = _body.Error;
    FinishBody();
  }

  /// Call it when the transfer is finished.
  HttpResponse TakeResponse() {
    _body.DeleteUnfinished();
    if (!Response.Error.empty()) {
      logger.Debug("{0} {1}: {2}", Request.Method, HttpClient::WithoutQuery(Request.Url), Response.Error);
      // Part of a body must not pass for a complete answer.
      Response.Body.clear();
    }
    return std::move(Response);
  }
  void Answer() {
    // Callback and response move into the task, so the Transfer can be destroyed right after this
    // call, as End does.
    TaskQueue::AddTask([callback = std::move(Callback), response = TakeResponse()]() mutable {
      SafeInvoke(callback, std::move(response));
    });
  }

  HttpRequest Request;
  HttpClient::Callback Callback;
  HttpResponse Response;

 private:
  template <class Value>
  void Set(CURLoption option, Value value) {
    curl_easy_setopt(_curl, option, value);
  }
  /// Replaces an existing file only after a successful response.
  void FinishBody() {
    // The unfinished file of an unsuccessful response stays open here, and TakeResponse then
    // deletes it.
    if (!Response.IsSuccess()) return;
    _body.Finish();
    Response.Error = _body.Error;
  }
  static size_t OnBody(char* bytes, size_t size, size_t count, void* target) {
    // Any count other than the one received makes libcurl abort the transfer, which is how the
    // size limit ends a download.
    return static_cast<Transfer*>(target)->_body.Add(bytes, size * count) ? size * count : 0;
  }
  static size_t OnHeader(char* bytes, size_t size, size_t count, void* target) {
    const std::string_view line(bytes, size * count);
    auto& headers = static_cast<Transfer*>(target)->Response.Headers;
    // Each response starts with a status line. After a redirect, only the headers of the last response are
    // kept.
    if (line.starts_with("HTTP/")) headers = {};
    const size_t colon = line.find(':');
    if (colon == line.npos) return line.size();
    std::string name(line.substr(0, colon));
    // Header names are case-insensitive, so they are stored in small letters and must be looked up
    // that way.
    std::transform(name.begin(), name.end(), name.begin(),
                   [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; });
    const size_t start = std::min(line.find_first_not_of(" \t", colon + 1), line.size());
    const size_t end = line.find_last_not_of(" \t\r\n") + 1;
    // In "X: \r\n" the value is empty: start is 3 and end is 2, and their difference would wrap
    // around to a huge length.
    headers.Set(std::move(name), std::string(line.substr(start, end > start ? end - start : 0)));
    return line.size();
  }

  Body _body;
  CURL* _curl = nullptr;
  curl_slist* _headers = nullptr;
};

}  // namespace

/// The thread and its running requests.
class HttpClient::Worker {
 public:
  explicit Worker(std::filesystem::path filesRoot)
      : _filesRoot(std::move(filesRoot)), _multi(curl_multi_init()), _thread([this] { Run(); }) {}
  ~Worker() {
    // The order matters. The wakeup ends a poll that could last ten seconds, and the multi handle
    // may be released only after the thread has stopped using it. Requests that are still waiting
    // or running are dropped without a call of their callbacks.
    _isEnding = true;
    curl_multi_wakeup(_multi);
    _thread.join();
    curl_multi_cleanup(_multi);
  }

  void Add(std::unique_ptr<Transfer> transfer) {
    {
      const std::lock_guard lock(_lock);
      _waiting.push_back(std::move(transfer));
    }
    // Called from other threads while Run uses the same handle, which libcurl permits for this
    // function.
    curl_multi_wakeup(_multi);
  }

 private:
  void Run() {
    while (!_isEnding) {
      while (auto next = TakeNext()) Start(std::move(next));
      // Waits for network activity, a new request or the shutdown.
      curl_multi_poll(_multi, nullptr, 0, 10000, nullptr);
      int running = 0;
      curl_multi_perform(_multi, &running);
      int left = 0;
      while (CURLMsg* message = curl_multi_info_read(_multi, &left)) {
        // Both values are read before End runs, since the message becomes invalid when the handle
        // is removed.
        if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
      }
    }
    // The handles must leave the multi handle before it is cleaned up and before the transfers
    // release them.
    for (const auto& transfer : _running) curl_multi_remove_handle(_multi, transfer.first);
  }

  /// Returns the first transfer for which a connection is free, or null. The others aren't given to libcurl
  /// yet, since their timeouts would begin.
  std::unique_ptr<Transfer> TakeNext() {
    const std::lock_guard lock(_lock);
    // Passes over transfers whose server is busy, so they don't hold up requests to other servers.
    // Those for the same server keep their order.
    const auto next = std::ranges::find_if(
        _waiting, [this](const auto& transfer) { return HasFreeConnection(transfer->Request.Url); });
    if (next == _waiting.end()) return nullptr;
    auto taken = std::move(*next);
    _waiting.erase(next);
    return taken;
  }

  bool HasFreeConnection(const std::string& url) const {
    // Compares scheme, host and port, so two ports of one host have separate limits.
    return std::ranges::count_if(_running, [server = ServerOf(url)](const auto& running) {
             return ServerOf(running.second->Request.Url) == server;
           }) < ConnectionsPerServer;
  }

  void Start(std::unique_ptr<Transfer> transfer) {
    if (IsFile(transfer->Request.Url)) {
      transfer->ReadFile(_filesRoot);
      transfer->Answer();
    } else if (CURL* const curl = transfer->Prepare()) {
      curl_multi_add_handle(_multi, curl);
      _running.emplace_back(curl, std::move(transfer));
    } else {
      // A refused request is answered in the usual way, so its callback receives the error from
      // Prepare.
      transfer->Answer();
    }
  }

  void End(CURL* curl, CURLcode result) {
    curl_multi_remove_handle(_multi, curl);
    const auto found =
        std::find_if(_running.begin(), _running.end(), [&](auto& one) { return one.first == curl; });
    // Finish completes the response before Answer moves it away. Erasing the entry then destroys
    // the Transfer and its handle, which has already left the multi handle.
    found->second->Finish(result);
    found->second->Answer();
    _running.erase(found);
  }

  std::filesystem::path _filesRoot;
  CURLM* _multi;
  std::atomic<bool> _isEnding = false;
  std::mutex _lock;
  std::deque<std::unique_ptr<Transfer>> _waiting;
  std::list<std::pair<CURL*, std::unique_ptr<Transfer>>> _running;
  // Must remain the last member: the thread starts during construction and uses the others at
  // once.
  std::thread _thread;
};

HttpClient::HttpClient(std::filesystem::path filesRoot) : _filesRoot(std::move(filesRoot)) {
  // The static variable makes this run once per process, however many clients there are, and
  // before the first Worker uses libcurl.
  static const CURLcode isReady = curl_global_init(CURL_GLOBAL_DEFAULT);
  if (isReady != CURLE_OK) logger.Error("no network: {0}", curl_easy_strerror(isReady));
  _worker = std::make_unique<Worker>(_filesRoot);
}

HttpClient::~HttpClient() = default;

void HttpClient::Send(HttpRequest request, Callback callback) {
  _worker->Add(std::make_unique<Transfer>(std::move(request), std::move(callback)));
}

HttpResponse HttpClient::SendAndWait(HttpRequest request) const {
  // Needs no callback, because Answer isn't called here. If Prepare refuses the request,
  // TakeResponse returns the response with its error.
  Transfer transfer(std::move(request), nullptr);
  if (IsFile(transfer.Request.Url)) {
    transfer.ReadFile(_filesRoot);
  } else if (CURL* const curl = transfer.Prepare()) {
    transfer.Finish(curl_easy_perform(curl));
  }
  return transfer.TakeResponse();
}

std::string HttpClient::WithoutQuery(const std::string& url) {
  return url.substr(0, url.find_first_of("?#"));
}
