#pragma once

#include <functional>

#include "sdk/backend/BackEndRequest.h"

/// The one way to send something to the back end.
class GSTypedRequestExt {
 public:
  using Callback = std::function<void(const BackEndResponse&)>;

  /// One of the callbacks is called, once, later on the main thread. Without a logged-in player only log-ins
  /// are sent. Errors that nobody takes are logged, with the place that sent the request.
  static void SafeSend(const BackEndRequest& request, Callback callback = nullptr,
                       Callback errorCallback = nullptr, const char* file = __builtin_FILE(),
                       int line = __builtin_LINE());
  static BackEndResponse MakeError(const std::string& message) { return BackEndResponse::MakeError(message); }
  static bool IsAuthRequest(const BackEndRequest& request);
  /// Takes over the service's time and keeps how far the device's is from it.
  static void UpdateClock(const BackEndResponse& response);
};
