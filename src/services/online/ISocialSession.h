#pragma once

#include <string>

/// Information about the social network's session for logging in to the back end. Implemented by a higher
/// module, which registers it: `services.Set<ISocialSession>(facebook)`.
class ISocialSession {
 public:
  virtual ~ISocialSession() = default;
  /// Returns whether this device has a session.
  virtual bool SdkIsLoggedIn() const = 0;
  virtual std::string AccessToken() const = 0;
  /// Empty if nobody is logged in.
  virtual std::string UserId() const = 0;
  /// As entered in this run of the game, otherwise empty.
  virtual std::string UserName() const = 0;
  /// The player is currently connecting.
  virtual bool Connecting() const = 0;
  virtual void Logout() = 0;
};
