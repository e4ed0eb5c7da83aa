/*
 * Answers at once, as for a player who is connected to nothing. Login queries return false and
 * users are absent. Requests with a callback call it before they return, with a failure or an
 * empty result where it takes one, so a test needn't wait and nothing stays pending. Requests
 * without a callback do nothing.
 */
#pragma once

#include "meta/social/SocialService.h"

/// Social service for a player without a connected account.
class NoFriends : public ISocialService {
 public:
  bool IsLoggedIntoFacebook() const override { return false; }
  bool IsLoggedIntoFacebookSdk() const override { return false; }
  std::optional<SocialUser> GetFacebookUser() const override { return std::nullopt; }
  bool IsLoggedIntoGooglePlay() const override { return false; }
  std::optional<SocialUser> GetGooglePlayUser() const override { return std::nullopt; }
  void ConnectToFacebook(const std::string&, Success done) override { done(false); }
  void DisconnectFacebook(Completion done) override { done(); }
  void ConnectToGooglePlay(Success done) override { done(false); }
  void DisconnectGooglePlay() override {}
  void OpenGooglePlayLeaderboards() override {}
  void OpenGooglePlayAchievements() override {}
  // The braces become an optional without a value, which a caller can tell from documents that are
  // present but empty.
  void GetFriends(std::function<void(std::optional<FriendDocuments>)> done) override { done({}); }
  void GetFriend(const std::string&, std::function<void(std::optional<FriendDocuments>)> done) override {
    done({});
  }
  void GetInviteableFriends(std::function<void(Friends)> done) override { done({}); }
  void SendLives(int, const Friends&, Success done) override { done(false); }
  void AskForLives(int, const Friends&, Success done) override { done(false); }
  void InviteFriends(const Friends&, Success done) override { done(false); }
  void ShareLevelWin(const std::string&, const std::string&, Success done) override { done(false); }
  void UnlockAchievement(const std::string&) override {}
  void CheckAchievements() override {}
};
