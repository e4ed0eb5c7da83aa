/*
 * Checks whether a request may be sent, hands it to the back end and directs the response to one
 * of two callbacks. A request that fails a check gets a locally made error response instead,
 * through the same error callback, so callers need only one way of handling failures.
 */
#include "services/online/GSTypedRequestExt.h"

#include "context/Debugging.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/threading/ThreadUtil.h"
#include "framework/values/Clock.h"
#include "meta/account/DeviceGameSettings.h"
#include "sdk/backend/BackEnd.h"

namespace {
const Logger logger("GSTypedRequestExt");
}

void GSTypedRequestExt::SafeSend(const BackEndRequest& request, Callback callback, Callback errorCallback,
                                 const char* file, int line) {
  // Stored as text for the response, which arrives when the caller is no longer on the stack.
  const std::string place = fmt::format("{}:{}", file, line);
  if (!errorCallback) {
    errorCallback = [place](const BackEndResponse& response) {
      logger.Error("{0}\n---stack---\n{1}", response.ErrorText(), place);
    };
  }
  // Posted even though the failure is already known, so that the error callback doesn't run inside
  // the caller's own call.
  const auto fail = [&](const char* problem) {
    ThreadUtil::ExecuteOnMainThread([errorCallback, problem] { errorCallback(MakeError(problem)); });
  };
  BackEnd& backEnd = Services::Need<BackEnd>();
  if (!backEnd.IsAvailable()) return fail("gamesparks is not available");
  if (!backEnd.IsAuthenticated() && !IsAuthRequest(request))
    return fail("gamesparks user is not authenticated");
  if (KQConstants::Debugging::IsUsingPersistantOption(KQConstants::Debugging::ForceGamesparksEventsToFail)) {
    return fail("fake gamesparks error");
  }
  backEnd.Send(request, [=](const BackEndResponse& response) {
    try {
      // Comes before the callback, so the clock's offset is stored even if the callback throws.
      UpdateClock(response);
      SafeInvoke(response.HasErrors() ? errorCallback : callback, response);
    } catch (const std::exception& error) {
      logger.Error("{0}\n------- outer stack -------\n{1}\n", error.what(), place);
    }
  });
}

// Decides by the C++ type, not by the request's name. A log-in built as a plain `BackEndRequest`
// would be refused while nobody is logged in.
bool GSTypedRequestExt::IsAuthRequest(const BackEndRequest& request) {
  return dynamic_cast<const AuthenticationRequest*>(&request) != nullptr;
}

void GSTypedRequestExt::UpdateClock(const BackEndResponse& response) {
  if (response.Time != 0) Services::Need<DeviceGameSettings>().SaveServerTimeOffset(Clock::Offset);
}
