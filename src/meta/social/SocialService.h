#pragma once

#include <functional>
#include <string>

/// The social network that a player can connect the game to.
class ISocialService {
 public:
  virtual ~ISocialService() = default;
  /// The player has to log in, for the first time or again, before friends can be shown.
  virtual bool WillConnectOrReconnect() const = 0;
  /// Lets the player log in. The action runs at the end, however it went. The entry point stands in
  /// analytics.
  virtual void Connect(const std::string& entryPoint, std::function<void()> onEnd) = 0;
};

/// The way to it. The game is connected to none yet, so there is no instance, and nobody speaks of friends.
struct SocialService {
  static inline ISocialService* Instance = nullptr;
};
