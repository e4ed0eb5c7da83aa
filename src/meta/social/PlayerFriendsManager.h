#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/Services.h"
#include "framework/core/Signal.h"
#include "meta/catalogue/NodeLocation.h"
#include "meta/player/FacebookFriend.h"

class PlayerData;
class PlayerManager;
class SagaMapProgressProfile;

/// A friend as the list of worlds shows them.
struct FriendDataForWorld {
  std::string FacebookId, FirstName;
  /// The one that is next.
  int DisplayLevel = 0;
  bool IsAtGate = false;
};

/// One row of a level's ranking.
struct SocialPlayerRankingData {
  bool IsCurrentPlayer = false;
  int HighScore = 0;
  std::string ProfileImageID;
  std::string PlayerName;
  /// Among all friends, counted from 1; 0 for the friends themselves.
  int PlayerRank = 0;
};

/// Knows the player's friends who play, too: where they are on the map, their best scores, and who may be
/// asked for a life or sent one today. Empty while the account isn't linked to the social network. Owned by
/// the application context. Main thread only.
class PlayerFriendsManager {
 public:
  using FriendsByNode = OrderedMap<NodeLocation, std::vector<std::string>>;
  using FriendList = std::vector<FacebookFriend>;

  /// The player must outlive it.
  explicit PlayerFriendsManager(PlayerManager& player) : _player(player) {}
  PlayerFriendsManager(const PlayerFriendsManager&) = delete;
  /// Null before the game's services are made.
  static PlayerFriendsManager* Instance() { return Services::Get<PlayerFriendsManager>(); }

  /// After the friends were refreshed.
  Signal<> Listeners;

  void RefreshFriendsData(std::function<void()> callback);
  /// Takes the place of all that was known.
  void ProcessFriendsData(const std::vector<std::shared_ptr<PlayerData>>& friends);
  void ClearFriendsList();

  /// The friends' social ids, by the last node that is open to them.
  const FriendsByNode& GetFriendsForSagaMapDisplay() const { return _friendsByNode; }
  /// Null when nobody who plays has this social id.
  const FacebookFriend* GetFriendWhoPlaysByID(const std::string& id) const { return _friends.Find(id); }
  /// Those who are in this world, in the order of its levels; those at gates come last.
  std::vector<FriendDataForWorld> GetFriendsInfoForWorldID(int world) const;
  /// The player and the best of the friends, the highest score first.
  std::vector<SocialPlayerRankingData> GetTopFriendScoresForLevelWithPlayerScore(
      const LevelLocation& level, int score, int maxFriendsToInclude) const;

  /// Once in a day each.
  FriendList GetFriendsPlayerMaySendALife() const { return GetFriendsLimitedBy(false); }
  FriendList GetFriendsPlayerMayAskALife() const { return GetFriendsLimitedBy(true); }
  bool CanPlayerAskOrSendLifeFromFriend(bool isAsk, const std::string& id) const;
  void MarkListOfFriendsSentOrAskedLifeDateAsNow(bool isAsk, const FriendList& friends);

 private:
  struct FriendScore {
    std::string Id;
    int Score = 0;
  };
  FriendList GetFriendsLimitedBy(bool isAsk) const;
  void AddScores(const std::string& id, const SagaMapProgressProfile& progress);
  void AddToWorld(const FacebookFriend& who, SagaMapProgressProfile& progress);

  PlayerManager& _player;
  /// By their social ids.
  OrderedMap<std::string, FacebookFriend> _friends;
  FriendsByNode _friendsByNode;
  /// The highest score first; equal ones in an order that chance made.
  OrderedMap<LevelLocation, std::vector<FriendScore>> _scores;
  OrderedMap<int, std::vector<FriendDataForWorld>> _worlds;
};
