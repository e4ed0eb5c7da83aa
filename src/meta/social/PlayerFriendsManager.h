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

/// A friend in the list of worlds.
struct FriendDataForWorld {
  std::string FacebookId, FirstName;
  /// Number of the friend's next level. At a gate, the level's position in the gate.
  int DisplayLevel = 0;
  bool IsAtGate = false;
};

/// A row of a level's ranking.
struct SocialPlayerRankingData {
  bool IsCurrentPlayer = false;
  int HighScore = 0;
  std::string ProfileImageID;
  std::string PlayerName;
  /// The player's rank among all friends, starting at 1. 0 in the rows of friends.
  int PlayerRank = 0;
};

/// The player's friends who play the game: their positions on the map, their best scores, and whether they
/// can be asked for or sent a life today. Empty if the account isn't linked to the social network. Owned by
/// the application context. Main thread only.
class PlayerFriendsManager {
 public:
  using FriendsByNode = OrderedMap<NodeLocation, std::vector<std::string>>;
  using FriendList = std::vector<FacebookFriend>;

  /// player must outlive this object.
  explicit PlayerFriendsManager(PlayerManager& player) : _player(player) {}
  PlayerFriendsManager(const PlayerFriendsManager&) = delete;
  /// Returns null before the services are created.
  static PlayerFriendsManager* Instance() { return Services::Get<PlayerFriendsManager>(); }

  /// Sent after each refresh.
  Signal<> Listeners;

  void RefreshFriendsData(std::function<void()> callback);
  /// Adds or updates a single friend, or removes somebody who has left the circle.
  /// account: id in the back end.
  void RefreshFriend(const std::string& account);
  /// Replaces all friends.
  void ProcessFriendsData(const std::vector<std::shared_ptr<PlayerData>>& friends);
  void ClearFriendsList();

  /// Social ids of friends by their highest unlocked node.
  const FriendsByNode& GetFriendsForSagaMapDisplay() const { return _friendsByNode; }
  /// Returns null if no friend with this social id plays the game.
  const FacebookFriend* GetFriendWhoPlaysByID(const std::string& id) const { return _friends.Find(id); }
  /// Friends in this world, in the order of its levels. Those at gates come last.
  std::vector<FriendDataForWorld> GetFriendsInfoForWorldID(int world) const;
  /// The player and the friends with the best scores, highest score first.
  std::vector<SocialPlayerRankingData> GetTopFriendScoresForLevelWithPlayerScore(
      const LevelLocation& level, int score, int maxFriendsToInclude) const;

  /// Each friend can be sent one life and asked for one life per day.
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
  void AddFriends(const std::vector<std::shared_ptr<PlayerData>>& friends);
  /// Throws if the friend's document contains invalid locations.
  void AddFriend(const PlayerData& data);
  void RemoveFriend(const std::string& account);
  void AddScores(const std::string& id, const SagaMapProgressProfile& progress);
  void AddToWorld(const FacebookFriend& who, SagaMapProgressProfile& progress);

  PlayerManager& _player;
  /// Social id of the player to whom the friends belong.
  std::string _userId;
  /// By social id.
  OrderedMap<std::string, FacebookFriend> _friends;
  FriendsByNode _friendsByNode;
  /// Highest score first; equal scores in random order.
  OrderedMap<LevelLocation, std::vector<FriendScore>> _scores;
  OrderedMap<int, std::vector<FriendDataForWorld>> _worlds;
};
