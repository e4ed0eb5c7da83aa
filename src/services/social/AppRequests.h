#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "meta/player/FacebookGiftData.h"
#include "meta/social/SocialService.h"

class FacebookService;

/// What the player can send to friends through the social network, which keeps it until their games have read
/// it.
struct AppRequest {
  std::string MessageLocKey, TitleLocKey;
  SocialEventType EventType = SocialEventType::Invite;
  /// None: the request has nothing for the friend's inbox.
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

/// Sends requests, and reads those that friends have sent. Main thread only.
class AppRequestHelper {
 public:
  using Success = ISocialService::Success;

  /// It must outlive the helper.
  explicit AppRequestHelper(FacebookService& service) : _service(service) {}

  /// The id makes sure that it arrives once, however often it is sent. The callback comes before the social
  /// event.
  void SendAppRequest(const AppRequest& request, const ISocialService::Friends& friends,
                      const std::string& senderName, const std::string& id, Success callback);
  /// Empty when there are none or the network can't be asked.
  void GetAppRequests(std::function<void(std::vector<FacebookGiftData>)> callback);
  void DeleteAppRequest(const std::string& id, Success callback);

  /// What travels with the request; empty without a gift.
  static std::string MakeData(const AppRequest& request);
  /// From the network's answer. What holds no gift is left out.
  static std::vector<FacebookGiftData> ReadRequests(const std::string& answer);

 private:
  FacebookService& _service;
};
