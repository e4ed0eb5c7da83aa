#pragma once

#include "debug/menu/SimpleDebugWindowPanel.h"
#include "meta/player/FacebookGiftData.h"
#include "meta/social/SocialService.h"

/// Tests of social functions without the map.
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

  /// Friends loaded when the page was opened. Messages are sent to all of them.
  ISocialService::Friends _friends;
};

/// Posts a link on the player's page.
class FeedShare : public SimpleDebugWindowPanel {
 public:
  static constexpr const char* ClassName = "FeedShare";

 protected:
  void AddOptions() override;

 private:
  void Submit() const;
  std::string _link = "https://";
};

/// Signs in to and out of the device's game services.
class GooglePlayDebug : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};

/// Tests of desktop notifications.
class NotificationsDebugPanel : public SimpleDebugWindowPanel {
 public:
  static constexpr const char* ClassName = "NotificationsDebugPanel";

 protected:
  void AddOptions() override;

 private:
  /// Shows the message in the first row.
  void Tell(std::string message);
  void SetDelay(const std::string& seconds);
  void ToggleService();
  void AskForPermission();

  std::string _message;
};
