#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "meta/player/FacebookGiftData.h"
#include "meta/social/SocialService.h"

class FacebookService;

/// An invitation, a request for lives, or a gift of lives. The social network keeps it until the recipient's
/// game deletes it, but only the latest ones of each sender.
struct AppRequest {
  std::string MessageLocKey, TitleLocKey;
  SocialEventType EventType = SocialEventType::Invite;
  /// Empty: nothing is added to the friend's inbox.
  std::optional<GiftType> Gift;
  int Count = 0;

  static AppRequest Invite() {
    return {"INVITE_NOTIFICATION", "INVITE_FRIENDS_TITLE", SocialEventType::Invite, std::nullopt, 0};
  }
  static AppRequest SendLives(int count) {
    return {"SEND_LIVES_MESSAGE", "SEND_LIVES_TITLE", SocialEventType::SendLives, GiftType::Lives, count};
  }
  static AppRequest AskForLives(int count) {
    return {"ASK_FOR_LIVES_MESSAGE", "ASK_FOR_LIVES_TITLE", SocialEventType::AskForLives,
            GiftType::AskForLives, count};
  }
};

/// Sends requests and reads those from friends. Main thread only.
class AppRequestHelper {
 public:
  using Success = ISocialService::Success;

  /// service must outlive this object.
  explicit AppRequestHelper(FacebookService& service) : _service(service) {}

  /// id: identifies the request, so that sending it again creates no duplicates. The callback is called
  /// before the social event is sent.
  void SendAppRequest(const AppRequest& request, const ISocialService::Friends& friends,
                      const std::string& senderName, const std::string& id, Success callback);
  /// Calls back with an empty list if there are none or the request fails.
  void GetAppRequests(std::function<void(std::vector<FacebookGiftData>)> callback);
  void DeleteAppRequest(const std::string& id, Success callback);

  /// Data attached to the request. Empty without a gift.
  static std::string MakeData(const AppRequest& request);
  /// Parses the network's response. Ignores requests without a gift.
  static std::vector<FacebookGiftData> ReadRequests(const std::string& answer);

 private:
  FacebookService& _service;
};
