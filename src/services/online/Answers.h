#pragma once

#include "framework/core/MapValue.h"
#include "framework/threading/ThreadUtil.h"
#include "services/online/GSTypedRequestExt.h"
#include "services/online/OnlineError.h"

// Common functions of the back end's client for reading responses and passing on errors.

/// Returns the data added by the server's scripts, or null.
inline const AnyValue::Map* ScriptDataOf(const BackEndResponse& response) {
  return FindIn<AnyValue::Map>(*response.Data, "scriptData");
}

inline GSTypedRequestExt::Callback PassOn(std::function<void()> action) {
  return [action = std::move(action)](const BackEndResponse&) { SafeInvoke(action); };
}

inline GSTypedRequestExt::Callback PassOnError(ErrorAction action) {
  return [action = std::move(action)](const BackEndResponse& response) {
    SafeInvoke(action, OnlineError{response.ErrorText(), response.MayHaveArrived});
  };
}
