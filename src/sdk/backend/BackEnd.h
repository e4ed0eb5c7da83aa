#pragma once

#include <atomic>

#include "sdk/backend/BackEndRequest.h"
#include "sdk/online/OnlineClient.h"
#include "service/ServiceProtocol.h"

/// The game's hosted back end: accounts, their player documents (`AccountRequests`), and the game's own
/// events. The service has a handler for each request, see `OnlineRequests`.
class BackEnd : public OnlineClient, public ServiceProtocol {
 public:
  explicit BackEnd(OnlineStore& store) : OnlineClient(store) {}

  bool IsAvailable() const { return Store().IsAvailable(); }
  bool IsAuthenticated() const { return !User().empty(); }
  /// Id of the logged-in user, or empty.
  std::string User() const;
  void LogOut() { Store().SetSession({}); }

  /// Logs requests and responses, but no passwords.
  std::atomic<bool> IsDebug = false;

  /// Any thread. The response arrives later on the main thread.
  void Send(const BackEndRequest& request, std::function<void(const BackEndResponse&)> answer);
};
