/*
 * Gives the game one object behind ISocialService, so callers need not know which service answers
 * a request. The object holds nothing but references to its six services, and its methods hand
 * over their arguments without checking them. Answers come back either as return values or through
 * the callback that the caller passes in.
 */
#pragma once

#include "meta/social/SocialService.h"

// Forward declarations suffice because this header only binds and stores references. The source
// file includes the full headers, which it needs for the calls.
class AchievementService;
class AuthenticationService;
class FacebookService;
class GameSparksService;
class GooglePlayService;
class InboxService;

/// Forwards each function to the responsible service. Owned by the application context.
class SocialServiceFacade : public ISocialService {
 public:
  /// All arguments must outlive this object.
  SocialServiceFacade(FacebookService& network, InboxService& inbox, GooglePlayService& gameServices,
                      AchievementService& achievements, AuthenticationService& accounts,
                      GameSparksService& backEnd)
      : _network(network),
        _inbox(inbox),
        _gameServices(gameServices),
        _achievements(achievements),
        _accounts(accounts),
        _backEnd(backEnd) {}

  bool IsLoggedIntoFacebook() const override;
  bool IsLoggedIntoFacebookSdk() const override;
  std::optional<SocialUser> GetFacebookUser() const override;
  bool IsLoggedIntoGooglePlay() const override;
  std::optional<SocialUser> GetGooglePlayUser() const override;
  void ConnectToFacebook(const std::string& entryPoint, Success callback) override;
  void DisconnectFacebook(Completion callback) override;
  void ConnectToGooglePlay(Success callback) override;
  void DisconnectGooglePlay() override;
  void OpenGooglePlayLeaderboards() override;
  void OpenGooglePlayAchievements() override;
  // The optional lets the callback receive no documents at all, so callers must test it before
  // use.
  void GetFriends(std::function<void(std::optional<FriendDocuments>)> callback) override;
  void GetFriend(const std::string& account,
                 std::function<void(std::optional<FriendDocuments>)> callback) override;
  void GetInviteableFriends(std::function<void(Friends)> callback) override;
  void SendLives(int count, const Friends& friends, Success callback) override;
  void AskForLives(int count, const Friends& friends, Success callback) override;
  void InviteFriends(const Friends& friends, Success callback) override;
  void ShareLevelWin(const std::string& levelNumber, const std::string& levelMode, Success callback) override;
  void UnlockAchievement(const std::string& id) override;
  void CheckAchievements() override;

 private:
  // Being references, these are set once in the constructor and can't be exchanged later. The
  // facade doesn't own the services and doesn't keep them alive.
  FacebookService& _network;
  InboxService& _inbox;
  GooglePlayService& _gameServices;
  AchievementService& _achievements;
  AuthenticationService& _accounts;
  GameSparksService& _backEnd;
};
