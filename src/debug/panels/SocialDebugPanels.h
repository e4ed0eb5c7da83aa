#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"
#include "meta/player/FacebookGiftData.h"
#include "meta/social/SocialService.h"

/// What developers try out with friends, without the map.
class FacebookDebugPanel : public SimpleDebugWindowPanel {
 public:
  static constexpr const char* ClassName = "FacebookDebugPanel";

 protected:
  void OnFirstFrame() override;
  void AddOptions() override;

 private:
  void AddFriends();
  void AddGifts();
  void Accept(const FacebookGiftData& gift);

  /// Those known at the first sight; all of them get what is sent.
  ISocialService::Friends _friends;
};

/// Posts a link where the player's friends see it.
class FeedShare : public SimpleDebugWindowPanel {
 public:
  static constexpr const char* ClassName = "FeedShare";

 protected:
  void AddOptions() override;

 private:
  void Submit() const;
  std::string _link = "https://";
};

/// Signs in and out of the device's game services.
class GooglePlayDebug : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};

/// The reminders on the desktop.
class NotificationsDebugPanel : public SimpleDebugWindowPanel {
 public:
  static constexpr const char* ClassName = "NotificationsDebugPanel";

 protected:
  void AddOptions() override;

 private:
  /// Shows what came of it above the rows.
  void Tell(std::string message);
  void SetDelay(const std::string& seconds);
  void ToggleService();
  void AskForPermission();

  std::string _message;
};
