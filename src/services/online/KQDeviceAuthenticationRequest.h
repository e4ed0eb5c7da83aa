#pragma once

#include "sdk/backend/BackEndRequest.h"

/// Logs in as this device. The service recognises it by a secret, because documents contain device ids.
class KQDeviceAuthenticationRequest : public AuthenticationRequest {
 public:
  static constexpr const char* LoginDeviceIdKey = "DeviceId";
  static constexpr const char* DeviceSecretKey = "DeviceSecret";

  KQDeviceAuthenticationRequest() : AuthenticationRequest("DeviceAuthenticationRequest") {
    Data.Set("deviceId", GetDeviceId());
    Data.Set("deviceSecret", GetDeviceSecret());
  }
  /// Determined on first use and then stored in the preferences.
  static std::string GetDeviceId();
  /// Differs for each server. Derived from a text in the preferences, which is created on first use.
  static std::string GetDeviceSecret();
};
