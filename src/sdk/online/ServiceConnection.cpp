/*
 * Sends each request as an HTTP POST with a JSON body and turns the status and body of the
 * response into a result. `Ask` sets up one reused curl handle, then `Perform` drives it through a
 * multi handle, so that `Wake` can interrupt the wait and a cancelled request ends early. Both
 * handles and `AnswerTime` are shared by successive requests, so only one request may run at a
 * time.
 */
#include "sdk/online/ServiceConnection.h"

#include <curl/curl.h>
#include <strings.h>

#include "framework/core/Json.h"
#include "service/OnlineDatabase.h"

namespace {

constexpr size_t MaxAnswerBytes = 64 << 20;
constexpr long SecondsToConnect = 5;

size_t ReceiveAnswer(char* bytes, size_t size, size_t count, void* target) {
  auto& body = *static_cast<std::string*>(target);
  // Returning fewer bytes than were delivered makes curl abort the transfer, so `Perform` throws
  // instead of collecting more than 64 MiB.
  if (body.size() + size * count > MaxAnswerBytes) return 0;
  body.append(bytes, size * count);
  return size * count;
}

size_t ReceiveHeader(char* bytes, size_t size, size_t count, void* time) {
  // curl's header lines aren't null-terminated, so the line is copied before C string functions
  // read it.
  const std::string line(bytes, size * count);
  constexpr std::string_view name = "Time: ";
  // Header names may arrive in any case. For "time: 1500" the number is read from offset 6, which
  // gives 1500.
  if (strncasecmp(line.c_str(), name.data(), name.size()) == 0) {
    *static_cast<int64_t*>(time) = std::atoll(line.c_str() + name.size());
  }
  return size * count;
}

/// Removes the request from the multi handle in any case.
struct RunningRequest {
  RunningRequest(CURLM* multi, CURL* request) : Multi(multi), Request(request) {
    curl_multi_add_handle(Multi, Request);
  }
  // The handle must be removed before the next request can add it again, even after an exception.
  ~RunningRequest() { curl_multi_remove_handle(Multi, Request); }
  CURLM* Multi;
  CURL* Request;
};

}  // namespace

ServiceConnection::ServiceConnection(ServerAddress address, std::string run, bool hasOwnTime)
    : _address(std::move(address)),
      _run(std::move(run)),
      _hasOwnTime(hasOwnTime),
      _curl(curl_easy_init()),
      _multi(curl_multi_init()) {}

ServiceConnection::~ServiceConnection() {
  curl_easy_cleanup(_curl);
  curl_multi_cleanup(_multi);
}

AnyValue::Map ServiceConnection::Ask(const std::string& name, const AnyValue::Map& said,
                                     const std::string& credentials, std::chrono::seconds timeout) {
  const std::string url = _address.Url + "/" + name, text = WriteJson(AnyValue(said));
  std::string body;
  curl_slist* lines = curl_slist_append(nullptr, "Content-Type: application/json");
  // Otherwise long requests wait for the server's consent.
  lines = curl_slist_append(lines, "Expect:");
  lines = curl_slist_append(lines, ("Run: " + _run).c_str());
  if (!credentials.empty())
    lines = curl_slist_append(lines, ("Authorization: Bearer " + credentials).c_str());
  const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers(lines, &curl_slist_free_all);
  // Thrown before anything is sent, so a refused address receives neither the body nor the
  // credentials.
  if (!ServerAddress::IsAllowed(url)) throw OnlineFailure("refused address");
  curl_easy_setopt(_curl, CURLOPT_URL, url.c_str());
  _address.Verify(_curl);
  curl_easy_setopt(_curl, CURLOPT_PROTOCOLS_STR, "https,http");
  curl_easy_setopt(_curl, CURLOPT_NOSIGNAL, 1L);
  // The end of the game doesn't wait for the lookup of the server's name.
  curl_easy_setopt(_curl, CURLOPT_QUICK_EXIT, 1L);
  curl_easy_setopt(_curl, CURLOPT_TIMEOUT, static_cast<long>(timeout.count()));
  curl_easy_setopt(_curl, CURLOPT_CONNECTTIMEOUT, SecondsToConnect);
  curl_easy_setopt(_curl, CURLOPT_HTTPHEADER, headers.get());
  curl_easy_setopt(_curl, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(text.size()));
  // curl keeps only the pointer, so `text` must live until `Perform` returns.
  curl_easy_setopt(_curl, CURLOPT_POSTFIELDS, text.c_str());
  curl_easy_setopt(_curl, CURLOPT_WRITEFUNCTION, &ReceiveAnswer);
  curl_easy_setopt(_curl, CURLOPT_WRITEDATA, &body);
  // Without this, a response that lacks the header would report the time of the previous one.
  AnswerTime = 0;
  curl_easy_setopt(_curl, CURLOPT_HEADERFUNCTION, &ReceiveHeader);
  curl_easy_setopt(_curl, CURLOPT_HEADERDATA, &AnswerTime);
  Perform();
  if (_hasOwnTime) AnswerTime = 0;
  long status = 0;
  curl_easy_getinfo(_curl, CURLINFO_RESPONSE_CODE, &status);
  // An HTTP error status doesn't make `Perform` throw, so it is evaluated here together with the
  // body.
  return Read(static_cast<int>(status), body);
}

void ServiceConnection::Perform() {
  const RunningRequest running(_multi, _curl);
  int count = 1;
  while (true) {
    // Checked again after each wait. A wake-up that comes between this check and the poll isn't
    // lost, because curl then ends the next poll immediately.
    if (IsCancelled()) throw OnlineFailure("the request was cancelled");
    if (curl_multi_perform(_multi, &count) != CURLM_OK) throw OnlineFailure("the request can't be sent");
    if (count == 0) break;
    curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
  }
  // From here `count` receives the number of remaining messages, no longer that of running
  // transfers.
  const CURLMsg* message = curl_multi_info_read(_multi, &count);
  if (!message || message->data.result != CURLE_OK) {
    throw OnlineFailure(message ? curl_easy_strerror(message->data.result) : "there is no answer");
  }
}

// curl allows this call from another thread while `Perform` is polling.
void ServiceConnection::Wake() {
  curl_multi_wakeup(_multi);
}
