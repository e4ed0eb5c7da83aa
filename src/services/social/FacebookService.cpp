/*
 * Links the player's account to Facebook and asks the network for profile data, permissions,
 * friends and shares. Two states are kept apart: the id stored in PlayerData, which
 * GetFacebookUser reads, and the session token of the SDK, which UserId reads.
 * ValidatePlayerAndToken ends the session if the two differ. ConnectToFacebook and FeedShare open
 * a window of the network, so they accept whichever comes first, the SDK's response or the
 * player's return to the game, which OnReturn reports. Both share the single _onReturn
 * subscription.
 */
#include "services/social/FacebookService.h"

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Json.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/network/AddressText.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/threading/Actions.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/TaskQueue.h"
#include "framework/threading/ThreadUtil.h"
#include "framework/values/Guid.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/social/PlayerFriendsManager.h"
#include "sdk/analytics/AppEventLog.h"
#include "service/ServiceProtocol.h"
#include "services/online/AuthenticationService.h"

using Debugging = KQConstants::Debugging;
using Events = KQAnalyticsEventOptions;

namespace {

const Logger logger("FacebookService");
constexpr int FramesToWaitAfterReturn = 10;

/// Returns nothing if the text isn't a JSON object.
std::optional<AnyValue::Map> ReadMap(const std::string& text) {
  // Malformed text makes ParseJson throw, whereas valid JSON of another kind, such as a list, only
  // fails the check for a map. Both end in nullopt, but only the first is logged.
  try {
    const AnyValue value = ParseJson(text);
    if (const auto* map = value.As<AnyValue::Map>()) return *map;
  } catch (const JsonError& error) {
    logger.Warn("the network's answer can't be read: {}", error.what());
  }
  return std::nullopt;
}

// Mirrors the nesting of the network's answer, where the address of the image is found at
// picture.data.url. The texts passed to fields are the JSON keys, so they have to match the answer
// and not the C++ names.
struct InvitableFriend {
  struct Picture {
    struct PictureData {
      std::string url;
      void Describe(Fields& fields) { fields("url", url); }
    } data;
    void Describe(Fields& fields) { fields("data", data); }
  } picture;
  std::string id, name;
  void Describe(Fields& fields) {
    fields("id", id);
    fields("name", name);
    fields("picture", picture);
  }
};
// A permission in this list isn't necessarily granted, so GetPermissions checks the status of each
// entry.
struct Permissions : Describable {
  struct Permission {
    std::string permission, status;
    void Describe(Fields& fields) {
      fields("permission", permission);
      fields("status", status);
    }
  };
  std::vector<Permission> data;
  void Describe(Fields& fields) override { fields("data", data); }
};
struct InvitableFriends : Describable {
  std::vector<InvitableFriend> data;
  void Describe(Fields& fields) override { fields("data", data); }
};

}  // namespace

void FacebookService::AsyncInitialize(Completion callback) {
  // Both cases call back at once and subscribe to nothing, so another call after the network was
  // initialized doesn't replace the listeners.
  if (Debugging::IsUsingPersistantOption(Debugging::DisableFacebook) || _network.IsInitialized()) {
    return callback();
  }
  _friendUpdates = _network.Store().Listen(
      ServiceProtocol::FriendUpdatedMessage,
      [](const std::string& account) { Services::Need<PlayerFriendsManager>().RefreshFriend(account); });
  _network.Initialize([this, callback = std::move(callback)] {
    // The pause listener below only hears about later returns to the game, so the activation at
    // the start is reported here.
    ReportActivation();
    _onPause = ApplicationLifecycle::ApplicationPauseListeners.Listen([](bool isPaused) {
      if (!isPaused) ReportActivation();
    });
    // Without a session there is no token to refresh or to compare with the player's account.
    if (!SdkIsLoggedIn()) return callback();
    _network.RefreshCurrentAccessToken([this, callback](const SocialResult& result) {
      if (!result) logger.Warn("RefreshCurrentAccessToken error={0}", result.Error);
      // Runs even if the refresh failed. The error is only logged, and initialization continues
      // either way.
      ValidatePlayerAndToken();
      callback();
    });
  });
}

void FacebookService::ReportActivation() {
  Services::Need<AppEventLog>().ActivateApp();
}

// Ends the session if it belongs to someone other than the linked user, or if no user is linked.
// The id in PlayerData stays: with a facebookId of "12" and a token for "34", the session is
// closed but IsConnected still returns true.
void FacebookService::ValidatePlayerAndToken() {
  const auto user = GetFacebookUser();
  if (!user || user->Id != UserId()) Logout();
}

// A missing id and an empty one both mean that no account is linked. The name is optional and may
// be empty in the result.
std::optional<SocialUser> FacebookService::GetFacebookUser() const {
  const PlayerData& player = _player.PlayerData();
  const std::string id = player.facebookId.value_or("");
  if (id.empty()) return std::nullopt;
  return SocialUser{id, player.DisplayName.value_or("")};
}

// Logs in through the SDK first and then links the account through the AuthenticationService. Both
// outcomes end in finish, which is called by the linking or, if there is no session after the
// log-in, directly with an error text.
void FacebookService::ConnectToFacebook(const std::string& entryPoint, Success callback) {
  _isConnecting = true;
  // Connections from the debug menu aren't reported to analytics.
  const bool isCounted = !(DeviceInfo::ShowDebug() && entryPoint == FacebookConnectEntryPointOptions::Debug);
  // Captures by value, because finish keeps a copy until the log-in has ended, when this method
  // has long returned.
  const auto send = [isCounted](const char* event, const char* parameter, const std::string& value) {
    if (isCounted) AnalyticsEventService::Send(event, {{parameter, value}});
  };
  send(Events::FacebookConnectClick, BaseAnalytics::Parameters::EntryPoint, entryPoint);
  const auto finish = [this, send, callback = std::move(callback)](bool isLinked,
                                                                   const std::string& message) {
    // Cleared before the callback runs, so the callback already sees Connecting() as false.
    _isConnecting = false;
    send(isLinked ? Events::FacebookConnectSuccess : Events::FacebookConnectFail,
         BaseAnalytics::Parameters::ErrorCode, message);
    SafeInvoke(callback, isLinked);
  };
  // Called by the SDK's response and by the return to the game; RunOnce lets only the first call
  // through. The session decides, not the error text: if there is one, the account is linked even
  // if an error was passed. An empty text without a session is replaced by the general message.
  const auto answer = Actions::RunOnce<std::string>([this, finish](const std::string& error) {
    if (SdkIsLoggedIn()) return _accounts.ConnectToFacebook(finish);
    finish(false, error.empty() ? "failed to login to facebook sdk" : error);
  });
  // Covers a log-in that is abandoned without any response. Otherwise _isConnecting would stay
  // true and the caller would wait forever.
  OnReturn([answer] { answer(""); });
  _network.LogInWithReadPermissions(
      {"public_profile", "email", "user_friends", "user_birthday"}, [answer](const SocialResult& result) {
        if (!result.Error.empty()) {
          logger.Warn("LogInWithReadPermissions response error={0}", result.Error);
        }
        answer(result.IsCancelled ? "cancelled" : result.Error);
      });
}

void FacebookService::OnReturn(std::function<void()> action) {
  _onReturn = Actions::RunOnUnPause([this, action = std::move(action)] {
    // The log-in window is part of the game, so returning to the game doesn't mean that it was closed.
    if (_network.IsAsking()) return OnReturn(action);
    // Leaves the SDK some frames to deliver its own response, which says more than the mere return
    // to the game. The counter lives in the mutable lambda: starting at 10, nine frames pass and
    // the action runs in the tenth.
    _onReturn = TaskQueue::AddEveryFrameTask([this, action, frames = FramesToWaitAfterReturn]() mutable {
      if (--frames > 0) return;
      _onReturn.Reset();
      action();
    });
  });
}

void FacebookService::SyncFacebookExtended(Completion callback) {
  // Needs both the link and the session, since a linked account alone provides no token on this
  // device.
  if (!IsConnected() || !SdkIsLoggedIn()) return callback();
  const FacebookExtendedData& known = _player.PlayerData().FacebookExtended;
  // The player may have connected a different social account since the last sync.
  const bool isOtherUser = known.GetField(FacebookExtendedData::Id) != UserId();
  if (!known.DoesNeedToSyncData() && !isOtherUser) return callback();
  _network.Get("/me?fields=" + FacebookExtendedData::GetRequestFieldString(),
               [this, callback = std::move(callback)](const SocialResult& result) {
                 // A failed request or an unreadable answer leaves the known data unchanged. The
                 // callback runs in these cases too, so it doesn't tell whether anything was
                 // updated.
                 const auto answer = result ? ReadMap(result.RawResult) : std::nullopt;
                 if (!result) logger.Warn("Facebook Extended Data Return Result Error: {}", result.Error);
                 PlayerData& player = _player.PlayerData();
                 if (answer) player.FacebookExtended.SyncData(*answer, player.FacebookShortName);
                 callback();
               });
}

// Escapes the words one by one and joins them with a plus sign, the form of a space in a query: "a
// b" becomes "a+b".
std::string FacebookService::UrlEscape(const std::string& text) {
  std::string escaped;
  for (const std::string_view word : Split<std::string_view>(text, ' ')) {
    // Only the first word starts at the address of the text itself; a later one has a space before
    // it. This relies on Split returning views into the text, not copies.
    if (word.data() != text.data()) escaped += '+';
    escaped += EscapeForAddress(word);
  }
  return escaped;
}

void FacebookService::FeedShare(const std::string& levelNumber, const std::string& levelMode,
                                Success callback) {
  // The environment's number serves as the index, so the order of the list has to match the order
  // of the enum.
  const auto& environment =
      KQConstants::GameSparksConstants::Envs()[static_cast<size_t>(DeviceInfo::GetServerEnvironment())];
  // The format comes from the environment and isn't a compile-time constant, hence fmt::runtime.
  // The arguments are language, level number, level mode and a new id, and a changed FeedShareUrl
  // has to respect this order.
  const std::string link = fmt::format(fmt::runtime(environment.FeedShareUrl),
                                       UrlEscape(LocalizationManager::Instance->GetCurrentLanguage()),
                                       UrlEscape(levelNumber), UrlEscape(levelMode), MakeGuid());
  const auto answer = Actions::RunOnce<bool>(std::move(callback));
  // Without a response from the network, the share counts as failed for the caller. A response
  // that comes later still updates the history and analytics, but doesn't reach the callback
  // again.
  OnReturn([answer] { answer(false); });
  _network.FeedShare(link, [this, answer](const SocialResult& result) {
    const bool isShared = static_cast<bool>(result);
    if (isShared) {
      ++_player.PlayerData().History.Social.LifetimeSuccessfullShares;
    } else {
      logger.Warn("FB.FeedShare Error: {0}", result.Error);
    }
    AnalyticsEventService::Send(Events::FacebookShare,
                                {{KQAnalyticsParameterOptions::Success, isShared ? "Yes" : "No"}});
    answer(isShared);
  });
}

void FacebookService::GetPermissions(std::function<void(std::vector<std::string>)> callback) {
  _network.Get("me/permissions", [callback = std::move(callback)](const SocialResult& result) {
    const auto answer = result ? JsonHelper::DeserializeObject<Permissions>(result.RawResult) : nullptr;
    if (!answer) logger.Warn("no list of permissions: {}", result.Error);
    std::vector<std::string> granted;
    // A missing answer is treated as an empty list, so the callback runs in any case. The loop
    // keeps the temporary vector alive until it ends.
    for (const auto& one : answer ? answer->data : std::vector<Permissions::Permission>()) {
      if (one.status == "granted") granted.push_back(one.permission);
    }
    callback(std::move(granted));
  });
}

void FacebookService::GetInvitiableFriends(std::function<void(ISocialService::Friends)> callback) {
  // No request is sent without a session. The empty list is handed over through ThreadUtil instead
  // of being passed to the callback right here.
  if (!SdkIsLoggedIn()) {
    return ThreadUtil::WaitForCount(1, [callback = std::move(callback)] { callback({}); });
  }
  // Asks for at most 100 people and fetches no further pages. The requested fields have to cover
  // what InvitableFriend describes.
  _network.Get("me/invitable_friends?limit=100&fields=id,name,picture.width(100).height(100).type(normal)",
               [callback = std::move(callback)](const SocialResult& result) {
                 ISocialService::Friends friends;
                 const auto answer =
                     result ? JsonHelper::DeserializeObject<InvitableFriends>(result.RawResult) : nullptr;
                 if (!answer) logger.Warn("no list of friends to invite: {}", result.Error);
                 for (const InvitableFriend& who : answer ? answer->data : std::vector<InvitableFriend>()) {
                   friends.push_back({who.name, who.id, "", who.picture.data.url});
                 }
                 callback(std::move(friends));
               });
}
