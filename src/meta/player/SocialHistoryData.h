/*
 * Keeps one record of a player's social exchanges, as lifetime counters beside lists of friends.
 * Describe hands the members to Fields under text names, and Merge combines a local, a cached and
 * a remote copy of the record into this object.
 */
#pragma once

#include "framework/profiles/Dto.h"

/// Requests and gifts between the player and friends. Friends are listed by social id, without duplicates.
class SocialHistoryData : public PlayerRecord<SocialHistoryData> {
 public:
  int32_t NumberOfFriendsPlayingTheGame = 0;
  int32_t NumberOfInviteClicks = 0;
  int32_t LifetimeSuccessfullShares = 0;
  // Since a friend is listed once, the length of such a list can't stand in for the lifetime
  // counter that follows it.
  std::vector<std::string> UniqueFriendsHaveAcceptedLivesFrom;
  int32_t LifetimeAcceptedLives = 0;
  std::vector<std::string> UniqueFriendsHaveReceivedLivesFrom;
  int32_t LifetimeReceivedLives = 0;
  std::vector<std::string> UniqueFriendsHaveRequestedLivesTo;
  int32_t LifetimeRequestedLives = 0;
  std::vector<std::string> UniqueFriendsSentLivesTo;
  int32_t LifetimeSentLives = 0;

  void Merge(const SocialHistoryData& local, const SocialHistoryData& cache,
             const SocialHistoryData& remote) override;
  // A new member must be added here as well, or code that works through Fields won't see it.
  void Describe(Fields& fields) override {
    fields("NumberOfFriendsPlayingTheGame", NumberOfFriendsPlayingTheGame);
    fields("NumberOfInviteClicks", NumberOfInviteClicks);
    fields("LifetimeSuccessfullShares", LifetimeSuccessfullShares);
    fields("UniqueFriendsHaveAcceptedLivesFrom", UniqueFriendsHaveAcceptedLivesFrom);
    fields("LifetimeAcceptedLives", LifetimeAcceptedLives);
    fields("UniqueFriendsHaveReceivedLivesFrom", UniqueFriendsHaveReceivedLivesFrom);
    fields("LifetimeReceivedLives", LifetimeReceivedLives);
    fields("UniqueFriendsHaveRequestedLivesTo", UniqueFriendsHaveRequestedLivesTo);
    fields("LifetimeRequestedLives", LifetimeRequestedLives);
    fields("UniqueFriendsSentLivesTo", UniqueFriendsSentLivesTo);
    fields("LifetimeSentLives", LifetimeSentLives);
  }
};
