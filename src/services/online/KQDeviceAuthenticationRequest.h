#pragma once

#include "sdk/backend/BackEndRequest.h"

/// Logs in with the device's id.
class KQDeviceAuthenticationRequest : public AuthenticationRequest {
 public:
  static constexpr const char* LoginDeviceIdKey = "DeviceId";

  KQDeviceAuthenticationRequest() : AuthenticationRequest("DeviceAuthenticationRequest") {
    Data.Set("deviceId", GetDeviceId());
  }
  /// Determined on first use and then stored in the preferences.
  static std::string GetDeviceId();
};
