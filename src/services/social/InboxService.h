#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/threading/AsyncSeries.h"
#include "meta/player/SocialHistoryData.h"
#include "services/social/AppRequests.h"

class AccountManager;
class PlayerManager;

/// Sends lives to friends and requests lives from them. Messages from friends are stored in the player's
/// document until the player has handled them. Owned by the application context. Main thread only.
class InboxService : public IAsyncInitializable {
 public:
  using Friends = ISocialService::Friends;
  using Success = ISocialService::Success;
  using Completion = ISocialService::Completion;
  using Ids = std::vector<std::string>;
  /// Limit for the inbox, which is part of the player's document. Further messages stay on the network until
  /// there is space.
  static constexpr size_t MaxMessages = 500;

  /// All arguments must outlive this object.
  InboxService(FacebookService& network, PlayerManager& player, AccountManager& account)
      : _network(network), _requests(network), _player(player), _account(account) {}

  /// Subscribes to notifications of new messages.
  void AsyncInitialize(Completion callback) override;

  void SendLives(int count, const Friends& friends, Success callback);
  void AskForLives(int count, const Friends& friends, Success callback);
  void InviteFriends(const Friends& friends, Success callback);

  /// Valid until the inbox changes.
  const std::vector<FacebookGiftData>& GetMessages() const;
  int NumberOfCurrentMessagesOfType(GiftType type) const;
  /// Fetches new messages. They are saved on this device before they are deleted on the network.
  void Sync(Completion callback);
  /// Returns false if it is already in the inbox or was accepted.
  bool AddMessage(const FacebookGiftData& gift);
  /// Returns the number of deleted messages.
  int DeleteMessages(const Ids& ids);
  /// Deletes messages whose lives were added to the player, and reports them to analytics.
  void DeleteLivesMessageBatch(const Ids& ids);

 private:
  /// History counters and analytics event for a kind of request.
  struct Counts {
    int32_t SocialHistoryData::*Times;
    std::vector<std::string> SocialHistoryData::*Friends;
    const char* Event;
  };
  void Send(const AppRequest& request, const Counts& counts, Friends friends, Success callback);
  void Receive(const std::vector<FacebookGiftData>& gifts);
  void DeleteAtNetwork(const std::string& id);

  FacebookService& _network;
  AppRequestHelper _requests;
  PlayerManager& _player;
  AccountManager& _account;
  Subscription _inboxUpdates;
  bool _isMoreWaiting = false;
};
