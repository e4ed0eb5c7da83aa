#pragma once

#include "sdk/backend/BackEndRequest.h"

/// Logs in with the device's id.
class KQDeviceAuthenticationRequest : public AuthenticationRequest {
 public:
  static constexpr const char* LoginDeviceIdKey = "DeviceId";

  KQDeviceAuthenticationRequest() : AuthenticationRequest("DeviceAuthenticationRequest") {
    Data.Set("deviceId", GetDeviceId());
  }
  /// Never changes after the first use.
  static std::string GetDeviceId();
};
