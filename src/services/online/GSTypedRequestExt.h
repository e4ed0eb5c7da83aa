#pragma once

#include <functional>

#include "sdk/backend/BackEndRequest.h"

/// Sends all requests to the back end.
class GSTypedRequestExt {
 public:
  using Callback = std::function<void(const BackEndResponse&)>;

  /// Calls one of the callbacks once, later, on the main thread. Without a logged-in player, only log-ins are
  /// sent. Errors without a callback are logged with the position of the caller.
  static void SafeSend(const BackEndRequest& request, Callback callback = nullptr,
                       Callback errorCallback = nullptr, const char* file = __builtin_FILE(),
                       int line = __builtin_LINE());
  static BackEndResponse MakeError(const std::string& message) { return BackEndResponse::MakeError(message); }
  static bool IsAuthRequest(const BackEndRequest& request);
  /// Sets the game's clock to the server's time, and stores the difference to the device's clock.
  static void UpdateClock(const BackEndResponse& response);
};
