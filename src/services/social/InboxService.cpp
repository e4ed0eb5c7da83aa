/*
 * Exchanges lives with friends through the network's app requests and keeps incoming ones in the
 * player's Inbox. Outgoing gifts and requests for lives pass through Send, which counts them only
 * after they were sent. Incoming messages go from Sync through Receive to AddMessage, are saved,
 * and are then deleted on the network. ReadRequests holds their ids until that deletion is
 * confirmed, so a message that is fetched twice is added once. DeleteMessages removes handled
 * messages and starts another Sync if some were left waiting.
 */
#include "services/social/InboxService.h"

#include <algorithm>
#include <utility>

#include "context/Debugging.h"
#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/values/Guid.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "sdk/backend/BackEnd.h"
#include "service/requests/SocialRequests.h"
#include "services/online/GSTypedRequestExt.h"
#include "services/online/LogEventRequests.h"
#include "services/social/FacebookService.h"

using Events = KQAnalyticsEventOptions;
using Parameters = KQAnalyticsParameterOptions;

namespace {

// Keeps the lists of unique friends free of duplicates. Callers pass an empty id if a gift has no
// sender, and such an id is ignored.
void AddOnce(std::vector<std::string>& ids, const std::string& id) {
  if (!id.empty() && std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
}

/// Lets the friend's game fetch the message immediately if it is running.
void NotifyFriend(const FacebookFriend& who) {
  if (who.gameSparksId.empty()) return;
  GSTypedRequestExt::SafeSend(LogEventRequest_InboxUpdatedEvent().Set_inboxPlayerId(who.gameSparksId));
}

}  // namespace

void InboxService::AsyncInitialize(Completion callback) {
  using Debugging = KQConstants::Debugging;
  if (!Debugging::IsUsingPersistantOption(Debugging::DisableFacebook)) {
    // The text of the notification isn't used. It only signals that something has arrived, and
    // Sync then fetches the list.
    _inboxUpdates = _network.Network().Store().Listen(BackEnd::InboxUpdatedMessage,
                                                      [this](const std::string&) { Sync(nullptr); });
  }
  callback();
}

void InboxService::SendLives(int count, const Friends& friends, Success callback) {
  // The member pointers tell Send which counter and which list of friends to update, so gifts and
  // requests share one path but are counted apart.
  Send(AppRequest::SendLives(count),
       {&SocialHistoryData::LifetimeSentLives, &SocialHistoryData::UniqueFriendsSentLivesTo,
        Events::FacebookLivesSend},
       friends, std::move(callback));
}

void InboxService::AskForLives(int count, const Friends& friends, Success callback) {
  Send(AppRequest::AskForLives(count),
       {&SocialHistoryData::LifetimeRequestedLives, &SocialHistoryData::UniqueFriendsHaveRequestedLivesTo,
        Events::FacebookLivesRequestSent},
       friends, std::move(callback));
}

void InboxService::InviteFriends(const Friends& friends, Success callback) {
  // Invitations don't pass through Send, so they change no history. Each gets a new GUID, which
  // makes a repeated invitation a separate request.
  _requests.SendAppRequest(AppRequest::Invite(), friends, _player.PlayerData().DisplayName.value_or(""),
                           MakeGuid(), std::move(callback));
}

void InboxService::Send(const AppRequest& request, const Counts& counts, Friends friends, Success callback) {
  // Friends without an id can't receive requests.
  std::erase_if(friends, [](const FacebookFriend& who) { return who.facebookId.empty(); });
  const PlayerData& player = _player.PlayerData();
  // The id doesn't change until the request is known to have arrived, so a lost response can't cause a second
  // gift.
  const std::string id = fmt::format("{}_{}_{}_{}", request.Gift == GiftType::Lives ? "lives" : "ask",
                                     _account.AccountData.DeviceId, player.gameSparksId.value_or(""),
                                     player.History.Social.*counts.Times);
  _requests.SendAppRequest(
      request, friends, player.DisplayName.value_or(""), id,
      [this, friends, counts, count = request.Count, callback = std::move(callback)](bool isSent) {
        if (isSent) {
          SocialHistoryData& history = _player.PlayerData().History.Social;
          // Gives the next request a new id. If the counter is 10 and the count is 5, the id ends
          // in 10. A failed attempt leaves the counter alone, so a retry has the same id; after a
          // success the counter is 15 and so is the end of the next id.
          history.*counts.Times += count;
          for (const FacebookFriend& who : friends) {
            AddOnce(history.*counts.Friends, who.facebookId);
            NotifyFriend(who);
          }
          // Saved immediately: if the counter were lost, the next request would have the same id and be
          // ignored.
          _account.SaveNow();
          AnalyticsEventService::Send(counts.Event,
                                      {{Parameters::NumberOfFriends, static_cast<int>(friends.size())}});
        }
        SafeInvoke(callback, isSent);
      });
}

const std::vector<FacebookGiftData>& InboxService::GetMessages() const {
  return _player.PlayerData().Inbox;
}

int InboxService::NumberOfCurrentMessagesOfType(GiftType type) const {
  return static_cast<int>(std::ranges::count(GetMessages(), type, &FacebookGiftData::type));
}

void InboxService::Sync(Completion callback) {
  // Shared by all ways out of Sync: listeners are notified and the callback runs even if no
  // account is connected or the answer is dropped.
  const auto finish = [this, callback = std::move(callback)] {
    _player.NotifyListenersSomethingAboutThePlayerChanged();
    SafeInvoke(callback);
  };
  if (!_network.IsConnected()) return finish();
  // The user's id is remembered for the comparison below. IsConnected has just returned true, so
  // there is a user to read it from.
  _requests.GetAppRequests([this, finish, asked = _network.GetFacebookUser()->Id](const auto& gifts) {
    // Another user may be connected by now.
    const auto user = _network.GetFacebookUser();
    if (user && user->Id == asked) Receive(gifts);
    finish();
  });
}

void InboxService::Receive(const std::vector<FacebookGiftData>& gifts) {
  const int before = NumberOfCurrentMessagesOfType(GiftType::Lives);
  Ids& read = _account.AccountData.ReadRequests;
  Ids kept;
  for (const FacebookGiftData& gift : gifts) {
    const std::string id = gift.id.value_or("");
    // Messages that were already fetched aren't added again, since the player may have deleted them from the
    // inbox.
    const bool isRead = std::ranges::find(read, id) != read.end();
    // The limit holds back only new messages. One that was already read needs no space, so it is
    // still deleted on the network while the inbox is full.
    if (!isRead && GetMessages().size() >= MaxMessages) continue;
    // AddMessage also refuses messages that are in the inbox or were accepted. These still count
    // as kept, so that they are deleted on the network.
    if (!isRead && AddMessage(gift)) read.push_back(id);
    kept.push_back(id);
  }
  // More may be waiting if some messages found no space or if the answer was as long as a request
  // allows. With 499 messages in the inbox and three new gifts, one is added and two are skipped:
  // kept has 1 of 3 entries, and the flag is set.
  _isMoreWaiting = kept.size() < gifts.size() || gifts.size() >= SocialRequests::MaxRequests;
  if (gifts.empty()) return;
  // Stores the changed inbox and ReadRequests. If this fails, the messages stay on the network,
  // and the next Sync recognizes their ids and tries to delete them again.
  _account.SaveNow();
  // Messages are deleted on the network only after they were saved on this device.
  if (!_account.IsSavingFailing()) {
    for (const std::string& id : kept) DeleteAtNetwork(id);
  }
  // Comparing the counts leaves out gifts that were skipped or refused.
  const int received = NumberOfCurrentMessagesOfType(GiftType::Lives) - before;
  if (received < 1) return;
  AnalyticsEventService::Send(
      Events::FacebookLivesReceivedInInbox,
      {{Parameters::InboxNewLivesReceived, received}, {Parameters::InboxLivesBalance, before}});
}

void InboxService::DeleteAtNetwork(const std::string& id) {
  _requests.DeleteAppRequest(id, [this, id](bool isDeleted) {
    // Forgotten only after a confirmed deletion. Otherwise the network could deliver the message
    // again after the player has removed it from the inbox.
    if (isDeleted) std::erase(_account.AccountData.ReadRequests, id);
  });
}

bool InboxService::AddMessage(const FacebookGiftData& gift) {
  PlayerData& player = _player.PlayerData();
  if (std::ranges::find(player.Inbox, gift.id, &FacebookGiftData::id) != player.Inbox.end()) return false;
  // Another device has accepted it, or the service was restored from a backup.
  if (player.AcceptedGifts.Contains(gift.id.value_or(""))) return false;
  player.Inbox.push_back(gift);
  if (gift.type == GiftType::Lives) {
    ++player.History.Social.LifetimeReceivedLives;
    AddOnce(player.History.Social.UniqueFriendsHaveReceivedLivesFrom, gift.fromId.value_or(""));
  }
  return true;
}

int InboxService::DeleteMessages(const Ids& ids) {
  PlayerData& player = _player.PlayerData();
  SocialHistoryData& history = player.History.Social;
  const auto deleted = std::erase_if(player.Inbox, [&](const FacebookGiftData& gift) {
    // Goes through the inbox, not through the ids, so unknown ids are ignored and a repeated id
    // doesn't count a gift twice.
    if (std::ranges::find(ids, gift.id.value_or("")) == ids.end()) return false;
    if (gift.type == GiftType::Lives) {
      ++history.LifetimeAcceptedLives;
      AddOnce(history.UniqueFriendsHaveAcceptedLivesFrom, gift.fromId.value_or(""));
    }
    return true;
  });
  _player.NotifyListenersSomethingAboutThePlayerChanged();
  // Fetches only if the deletion made space. The flag is cleared before the call because Receive
  // sets it again if messages still remain.
  if (deleted > 0 && std::exchange(_isMoreWaiting, false)) Sync(nullptr);
  return static_cast<int>(deleted);
}

void InboxService::DeleteLivesMessageBatch(const Ids& ids) {
  // Has to be counted before the deletion. If 5 of 12 lives messages are deleted, the event
  // reports a balance of 12, 5 collected and 7 left.
  const int before = NumberOfCurrentMessagesOfType(GiftType::Lives);
  const int collected = DeleteMessages(ids);
  if (collected < 1) return;
  AnalyticsEventService::Send(Events::FacebookLivesAccepted,
                              {{Parameters::InboxLivesBalance, before},
                               {Parameters::InboxLivesCollected, collected},
                               {Parameters::InboxLivesLeft, NumberOfCurrentMessagesOfType(GiftType::Lives)}});
}
