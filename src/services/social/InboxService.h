#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/threading/AsyncSeries.h"
#include "meta/player/SocialHistoryData.h"
#include "services/social/AppRequests.h"

class AccountManager;
class PlayerManager;

/// Lives between friends: sends them, asks for them, and keeps what friends sent in the player's document
/// until the player has dealt with it. Owned by the application context. Main thread only.
class InboxService : public IAsyncInitializable {
 public:
  using Friends = ISocialService::Friends;
  using Success = ISocialService::Success;
  using Completion = ISocialService::Completion;
  using Ids = std::vector<std::string>;
  /// The inbox is part of the player's document. Further messages stay at the network until there is room.
  static constexpr size_t MostMessages = 500;

  /// All must outlive it.
  InboxService(FacebookService& network, PlayerManager& player, AccountManager& account)
      : _network(network), _requests(network), _player(player), _account(account) {}

  /// From here on, news arrive while the game runs.
  void AsyncInitialize(Completion callback) override;

  void SendLives(int count, const Friends& friends, Success callback);
  void AskForLives(int count, const Friends& friends, Success callback);
  void InviteFriends(const Friends& friends, Success callback);

  /// What friends have sent, the oldest first. Good until the inbox changes.
  const std::vector<FacebookGiftData>& GetMessages() const;
  int NumberOfCurrentMessagesOfType(GiftType type) const;
  /// Fetches what is new. The player has it on the disk before the network forgets it.
  void Sync(Completion callback);
  /// False when it is there already.
  bool AddMessage(const FacebookGiftData& gift);
  /// Says how many were there.
  int DeleteMessages(const Ids& ids);
  /// After their lives were added.
  void DeleteLivesMessageBatch(const Ids& ids);

 private:
  /// What is counted of a kind of request.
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
  Subscription _news;
  bool _isMoreWaiting = false;
};
