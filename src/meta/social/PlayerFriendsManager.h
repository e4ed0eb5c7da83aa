#pragma once

#include <string>
#include <vector>

#include "framework/core/Signal.h"
#include "meta/catalogue/NodeLocation.h"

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

/// Knows the player's friends who play, too, and where they are on the map. They come from the social
/// network; as long as the game is connected to none, nobody has any. Owned by the application context. Main
/// thread only.
class PlayerFriendsManager {
 public:
  using FriendsByNode = OrderedMap<NodeLocation, std::vector<std::string>>;

  PlayerFriendsManager() { _instance = this; }
  virtual ~PlayerFriendsManager() {
    if (_instance == this) _instance = nullptr;
  }
  PlayerFriendsManager(const PlayerFriendsManager&) = delete;
  /// Null before the game's services are made.
  static PlayerFriendsManager* GetInstance() { return _instance; }

  /// After the friends were refreshed.
  Signal<> Listeners;

  /// The friends' social ids, by the last node that is open to them.
  virtual FriendsByNode GetFriendsForSagaMapDisplay() const { return {}; }
  /// Those who are in this world, in the order of its levels.
  virtual std::vector<FriendDataForWorld> GetFriendsInfoForWorldID(int world) const { return {}; }
  /// The player and the best of the friends, the highest score first.
  virtual std::vector<SocialPlayerRankingData> GetTopFriendScoresForLevelWithPlayerScore(
      const LevelLocation& level, float score, int maxFriendsToInclude) const {
    return {{true, static_cast<int>(score), "", "", 1}};
  }

 private:
  static inline PlayerFriendsManager* _instance = nullptr;
};
