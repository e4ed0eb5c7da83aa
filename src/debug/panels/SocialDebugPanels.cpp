/*
 * Drives the social, inbox and notification services by hand and shows their state as rows. The
 * Facebook page asks for the friends on its first frame, keeps them in the panel and rebuilds its
 * rows when the answer arrives. What it offers depends on the login: connecting and a kept token
 * without one, messages, friends and gifts with one. Accepting a gift or changing a notification
 * setting ends by loading the page again, the latter with a message for the first row.
 */
#include "debug/panels/SocialDebugPanels.h"

#include "context/KQAnalyticsOptions.h"
#include "context/OSNotification.h"
#include "debug/DevToken.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "presentation/popups/SocialPopups.h"
#include "services/social/AchievementService.h"
#include "services/social/FacebookService.h"
#include "services/social/InboxService.h"
#include "services/social/LocalNotifications.h"

namespace {

const Logger logger("SocialDebugPanels");

ISocialService& Social() {
  return Services::Need<ISocialService>();
}

std::string DescribeGift(const FacebookGiftData& gift) {
  // Absent values become empty text, and the type's name is picked by the enum's number, so the
  // names must be kept in enum order.
  return fmt::format(
      "Type:{0}, Count:{1} From:{2}({3})", EnumNames<GiftType>::Names[static_cast<int>(gift.type)],
      gift.count ? std::to_string(*gift.count) : "", gift.from.value_or(""), gift.fromId.value_or(""));
}

void Invite() {
  Social().GetInviteableFriends([](const auto& friends) {
    std::string names;
    // The comma comes before each name but the first: A and B give "A,B".
    for (const FacebookFriend& who : friends) names += (names.empty() ? "" : ",") + who.name;
    logger.Debug("invite list={0}", names);
    Social().InviteFriends(friends, nullptr);
  });
}

}  // namespace

void FacebookDebugPanel::OnFirstFrame() {
  SimpleDebugWindowPanel::OnFirstFrame();
  if (!Social().IsLoggedIntoFacebookSdk()) return;
  // The answer may arrive after the page has closed, so the callback holds a handle and gives up
  // if the panel is gone or no list came.
  Social().GetFriends([self = Handle(this)](const auto& documents) {
    if (!self || !documents) return;
    for (const auto& data : *documents) {
      self->_friends.push_back({data->DisplayName.value_or(data->FacebookShortName.value_or("")),
                                data->facebookId.value_or(""), data->gameSparksId.value_or(""), ""});
    }
    self->Load();
  });
}

void FacebookDebugPanel::AddOptions() {
  PanelOption<GooglePlayDebug>("Game Services", "Game Services");
  const DevToken kept(Services::Need<SocialNetwork>());
  if (!Social().IsLoggedIntoFacebookSdk()) {
    ActionOption("Connect", [] {
      SocialPopups::DoConnectToFacebookPopupFlow(FacebookConnectEntryPointOptions::Debug, nullptr);
    });
    // Without a token there is nothing to load or delete. Both ways out of this block skip the
    // rows that need a login.
    if (!kept.Exists()) return;
    ActionOption("Load Dev Token", [this, kept] {
      kept.Load();
      Load();
    });
    return ActionOption("Delete Dev Token", [this, kept] {
      kept.Delete();
      Load();
    });
  }
  ActionOption("Save Dev Token", [kept] { kept.Save(); });
  const PlayerData& player = Services::Need<PlayerManager>().PlayerData();
  ActionOption(player.DisplayName.value_or("") + " (" + Services::Need<FacebookService>().UserId() + ")");
  ActionOption("Disconnect", [] { Social().DisconnectFacebook(nullptr); });
  ActionOption("Send Lives", [this] { Social().SendLives(1, _friends, nullptr); });
  ActionOption("Request Lives", [this] { Social().AskForLives(1, _friends, nullptr); });
  ActionOption("Invite Friends", Invite);
  AddFriends();
  AddGifts();
}

void FacebookDebugPanel::AddFriends() {
  ActionOption(fmt::format("{} friends", _friends.size()));
  for (const FacebookFriend& who : _friends) ActionOption(who.name);
}

void FacebookDebugPanel::AddGifts() {
  const auto gifts = Services::Need<InboxService>().GetMessages();
  ActionOption(fmt::format("{} gifts", gifts.size()));
  for (const FacebookGiftData& gift : gifts) {
    // The gift is captured by value, because the list belongs to this call.
    ActionOption(DescribeGift(gift), [this, gift] { Accept(gift); });
  }
}

void FacebookDebugPanel::Accept(const FacebookGiftData& gift) {
  // Every gift counts as a life here.
  LivesModule& lives = Services::Need<PlayerManager>().LivesModule;
  // If no life could be added, the gift stays in the inbox for a later try.
  if (!lives.AddSingleRestrictedLife("debug")) return;
  // The life is taken back if no message was deleted, or the same gift could be accepted again for
  // another one.
  if (Services::Need<InboxService>().DeleteMessages({gift.id.value_or("")}) == 0) return lives.LoseLife();
  Load();
}

void FeedShare::AddOptions() {
  ActionOption("Link:");
  FieldOption(_link, [this](const std::string& text) { _link = text; });
  ActionOption("Submit", [this] { Submit(); });
}

void FeedShare::Submit() const {
  const size_t scheme = _link.find("://");
  if (scheme == std::string::npos || scheme + 3 == _link.size())
    return logger.Warn("'{}' is no address", _link);
  logger.Debug("FeedShare\nlink={0}", _link);
  Services::Need<FacebookService>().Network().FeedShare(_link, [](const SocialResult& result) {
    logger.Debug("FeedShare canceled={0} error={1}", result.IsCancelled, result.Error);
  });
}

void GooglePlayDebug::AddOptions() {
  ActionOption("Authenticate", [] { Social().ConnectToGooglePlay(nullptr); });
  ActionOption("Unlock Achievement", [] { Social().UnlockAchievement(AchievementService::LevelTen); });
  ActionOption("Sign Out", [] { Social().DisconnectGooglePlay(); });
}

void NotificationsDebugPanel::AddOptions() {
  LocalNotifications& notices = Services::Need<LocalNotifications>();
  // Filled only when the page is first built; later loads keep the text set by Tell.
  if (_message.empty()) {
    _message =
        notices.DidLaunchFromNotification() ? "APP STARTED BY NOTIFICATION!" : "Application Started Normally";
  }
  ActionOption(_message);
  ActionOption(fmt::format("Active Notifications: {}", notices.NotificationCount()));
  ActionOption(fmt::format("Seconds until hearts are replenished: {}",
                           Services::Need<PlayerManager>().LivesModule.SecondsLeftToFullHearts()));
  ActionOption("Schedule All", [this, &notices] {
    notices.ScheduleAll();
    Tell("Scheduling ALL notifications");
  });
  ActionOption("Cancel All", [this, &notices] {
    notices.CancelAll();
    Tell("Canceling ALL notifications");
  });
  ActionOption("Seconds between notifications; 0: as for players");
  FieldOption(std::to_string(notices.DebugDelaySeconds), [this](const std::string& text) { SetDelay(text); });
  ActionOption("Toggle Service", [this] { ToggleService(); });
  ActionOption("Ask For Permission", [this] { AskForPermission(); });
}

void NotificationsDebugPanel::Tell(std::string message) {
  _message = std::move(message);
  Load();
}

void NotificationsDebugPanel::SetDelay(const std::string& seconds) {
  int& delay = Services::Need<LocalNotifications>().DebugDelaySeconds;
  // Text that isn't a number gives 0 and negative input is raised to 0, so "abc" and "-5" both
  // bring back the timing used for players.
  delay = std::max(0, std::atoi(seconds.c_str()));
  Tell(fmt::format("Notification test delay set to {} seconds.", delay));
}

void NotificationsDebugPanel::ToggleService() {
  LocalNotifications& notices = Services::Need<LocalNotifications>();
  notices.IsOn = !notices.IsOn;
  Tell(notices.IsOn ? "Service enabled" : "Service disabled");
}

void NotificationsDebugPanel::AskForPermission() {
  // Sets the permission first, so that the check below reports the state after the request.
  OSNotification::SetPermission(NotificationPermission::ACCEPTED);
  Tell(Services::Need<LocalNotifications>().CheckPermission() ? "PermissionGranted" : "PermissionDenied");
}
