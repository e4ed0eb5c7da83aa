/*
 * Passes each call of the social interface on to one of six services and keeps no state of its
 * own. Facebook connection, inviteable friends and shares go to the network service, lives and
 * invitations to the inbox, and friends' documents to the back end. Callbacks are moved along, so
 * the answer comes from the service that did the work and not through this class.
 */
#include "services/social/SocialServiceFacade.h"

#include "framework/core/SafeInvoke.h"
#include "services/online/AuthenticationService.h"
#include "services/online/GameSparksService.h"
#include "services/social/AchievementService.h"
#include "services/social/FacebookService.h"
#include "services/social/GooglePlayService.h"
#include "services/social/InboxService.h"

bool SocialServiceFacade::IsLoggedIntoFacebook() const {
  return _network.IsConnected();
}

// A separate question from IsLoggedIntoFacebook, answered by another function of the same service,
// so one must not stand in for the other.
bool SocialServiceFacade::IsLoggedIntoFacebookSdk() const {
  return _network.SdkIsLoggedIn();
}

std::optional<SocialUser> SocialServiceFacade::GetFacebookUser() const {
  return _network.GetFacebookUser();
}

bool SocialServiceFacade::IsLoggedIntoGooglePlay() const {
  return _gameServices.IsLoggedIn();
}

std::optional<SocialUser> SocialServiceFacade::GetGooglePlayUser() const {
  return _gameServices.GetGooglePlayUser();
}

void SocialServiceFacade::ConnectToFacebook(const std::string& entryPoint, Success callback) {
  _network.ConnectToFacebook(entryPoint, std::move(callback));
}

// Goes to the authentication service, although ConnectToFacebook goes to the Facebook service.
void SocialServiceFacade::DisconnectFacebook(Completion callback) {
  _accounts.DisconnectFacebook(std::move(callback));
}

void SocialServiceFacade::ConnectToGooglePlay(Success callback) {
  _gameServices.Authenticate(std::move(callback));
}

void SocialServiceFacade::DisconnectGooglePlay() {
  _gameServices.SignOut();
}

// ShowLeaderboard is handed to SafeInvoke as a callable instead of being called here. The
// achievements below work the same way.
void SocialServiceFacade::OpenGooglePlayLeaderboards() {
  SafeInvoke(_gameServices.ShowLeaderboard);
}

void SocialServiceFacade::OpenGooglePlayAchievements() {
  SafeInvoke(_gameServices.ShowAchievements);
}

void SocialServiceFacade::GetFriends(std::function<void(std::optional<FriendDocuments>)> callback) {
  _backEnd.Documents.GetFriends(std::move(callback));
}

// Uses the same back-end call as GetFriends with the account as an extra argument. The callback
// therefore has the same type and must also handle an empty optional.
void SocialServiceFacade::GetFriend(const std::string& account,
                                    std::function<void(std::optional<FriendDocuments>)> callback) {
  _backEnd.Documents.GetFriends(std::move(callback), account);
}

void SocialServiceFacade::GetInviteableFriends(std::function<void(Friends)> callback) {
  _network.GetInvitiableFriends(std::move(callback));
}

void SocialServiceFacade::SendLives(int count, const Friends& friends, Success callback) {
  _inbox.SendLives(count, friends, std::move(callback));
}

void SocialServiceFacade::AskForLives(int count, const Friends& friends, Success callback) {
  _inbox.AskForLives(count, friends, std::move(callback));
}

void SocialServiceFacade::InviteFriends(const Friends& friends, Success callback) {
  _inbox.InviteFriends(friends, std::move(callback));
}

void SocialServiceFacade::ShareLevelWin(const std::string& levelNumber, const std::string& levelMode,
                                        Success callback) {
  _network.FeedShare(levelNumber, levelMode, std::move(callback));
}

void SocialServiceFacade::UnlockAchievement(const std::string& id) {
  _achievements.UnlockAchievement(id);
}

void SocialServiceFacade::CheckAchievements() {
  _achievements.CheckAchievements();
}
