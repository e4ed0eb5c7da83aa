#pragma once

#include "sdk/backend/BackEndRequest.h"

/// Logs in as this device.
class KQDeviceAuthenticationRequest : public AuthenticationRequest {
 public:
  static constexpr const char* LoginDeviceIdKey = "DeviceId";

  KQDeviceAuthenticationRequest() : AuthenticationRequest("DeviceAuthenticationRequest") {
    Data.Set("deviceId", GetDeviceId());
  }
  /// Stays the same once it was used.
  static std::string GetDeviceId();
};
