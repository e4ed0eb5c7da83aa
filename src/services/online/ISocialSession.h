#pragma once

#include <string>

/// What logging in to the back end needs to know of the social network. Its service stands above; it gives
/// itself to the services under this name: `services.Set<ISocialSession>(facebook)`.
class ISocialSession {
 public:
  virtual ~ISocialSession() = default;
  /// The network knows this device's player.
  virtual bool SdkIsLoggedIn() const = 0;
  virtual std::string AccessToken() const = 0;
  /// Empty for nobody.
  virtual std::string UserId() const = 0;
  /// The player is just connecting.
  virtual bool Connecting() const = 0;
  virtual void Logout() = 0;
};
