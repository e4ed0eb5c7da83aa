/*
 * Serves pictures from a cache by id and merges simultaneous requests for the same id into one
 * download. Callers queue in _waiting until the response arrives; a decoded picture is cached and
 * passed to all of them, while a failure drops the queue.
 */
#include "presentation/views/FacebookImageDownloadManager.h"

#include "engine/graphics/Graphics.h"
#include "framework/core/Log.h"
#include "framework/network/HttpClient.h"

namespace {
const Logger logger("FacebookImageDownloadManager");
}

std::string FacebookImageDownloadManager::GetUrlForFacebookId(const std::string& id) const {
  return fmt::format("{0}/{1}/picture?width={2}&height={2}", _host, id, Resolution);
}

void FacebookImageDownloadManager::StartImageDownload(const std::string& id, Callback callback,
                                                      const std::string& alternateAddress) {
  if (const auto* picture = _pictures.Find(id)) return callback(*picture);
  auto& waiting = _waiting[id];
  waiting.push_back(std::move(callback));
  // Only the first caller sends a request, so its address also decides the picture for those who
  // join later.
  if (waiting.size() > 1) return;
  HttpRequest request;
  request.Url = alternateAddress.empty() ? GetUrlForFacebookId(id) : alternateAddress;
  request.MaxBytes = MaxBytes;
  _http.Send(request, [this, id, url = request.Url](const HttpResponse& response) {
    // The queue is copied and removed before the outcome is known. If it stayed after a failure,
    // later callers would join it and no new request would be sent.
    const auto callbacks = _waiting.Get(id);
    _waiting.Remove(id);
    const auto picture = response.IsSuccess() ? Graphics::Current().DecodeSprite(response.Body) : nullptr;
    // The next request will try again.
    if (!picture) {
      const std::string error = response.Error.empty() ? std::to_string(response.Status) : response.Error;
      return logger.Warn("Download from {0} FAILED with error: {1}", url, error);
    }
    logger.Debug("Download from {0} Succeeded", url);
    _pictures.Set(id, picture);
    for (const Callback& waits : callbacks) waits(picture);
  });
}
