/*
 * Builds the social services in the order in which they depend on each other, registers them and
 * adds their start steps. The steps passed in by the caller set up single services, while those of
 * PlayerInitializer do the work that follows a log-in. The lambdas of the steps refer to the
 * registered objects, so these must still exist when a step runs.
 */
#include "services/social/SocialServices.h"

#include "context/StartSteps.h"
#include "engine/core/Engine.h"
#include "framework/core/Services.h"
#include "framework/network/ServerAddress.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/social/PlayerFriendsManager.h"
#include "sdk/notifications/DesktopNotifications.h"
#include "service/ServiceProtocol.h"
#include "services/online/AuthenticationService.h"
#include "services/online/GameSparksService.h"
#include "services/online/PlayerInitializer.h"
#include "services/social/AchievementService.h"
#include "services/social/FacebookService.h"
#include "services/social/GooglePlayService.h"
#include "services/social/InboxService.h"
#include "services/social/LocalNotifications.h"
#include "services/social/SocialServiceFacade.h"

void MakeSocialServices(Services& services, StartSteps& steps) {
  OnlineStore& store = Services::Need<OnlineStore>();
  PlayerManager& player = Services::Need<PlayerManager>();
  AccountManager& account = Services::Need<AccountManager>();
  Preferences& device = Engine::Current().GetPreferences();

  auto& network = services.Set(std::make_shared<SocialNetwork>(store, device));
  auto& accounts = Services::Need<AuthenticationService>();
  // Kept as a shared pointer because the same object is registered twice, under its own type and
  // as ISocialSession. Both entries share one state.
  const auto facebook = std::make_shared<FacebookService>(network, player, accounts);
  services.Set(facebook);
  services.Set<ISocialSession>(facebook);
  auto& inbox = services.Set(std::make_shared<InboxService>(*facebook, player, account));
  auto& platform = services.Set(std::make_shared<GameServices>(store));
  auto& gameServices = services.Set(std::make_shared<GooglePlayService>(platform, device));
  auto& achievements = services.Set(std::make_shared<AchievementService>(gameServices, player));
  services.Set<ISocialService>(std::make_shared<SocialServiceFacade>(
      *facebook, inbox, gameServices, achievements, accounts, Services::Need<GameSparksService>()));
  PlayerFriendsManager& friends = Services::Need<PlayerFriendsManager>();
  auto& desktop = services.Set(
      std::make_shared<DesktopNotifications>(Engine::Current().Options().PersistentFolder + "/notices.json"));
  auto& reminders = services.Set(std::make_shared<LocalNotifications>(desktop, player));

  steps.Add("FacebookService", *facebook);
  steps.Add("InboxService", inbox);
  steps.Add("AchievementService", achievements);
  // Reminders needs a named function because its set-up is a method of its own, unlike the three
  // services above, which are passed as objects.
  steps.Add("LocalNotificationsManager::InitializeService", [&reminders] { reminders.InitializeService(); });

  StartSteps& online = Services::Need<PlayerInitializer>().Steps;
  // Friends share the line that starts the game. It contains the code of their circle, which players who are
  // already connected join after the first log-in. Others find it in the login window.
  const auto circle =
      std::make_shared<std::string>(ServerAddress::Parse(Engine::Current().Options().OnlineService).Circle);
  // The code is held by a shared string so that the step and the later answer to JoinCircle work
  // on the same value, even after this function has returned.
  online.Add("SocialNetwork::JoinCircle", [&network, &facebook = *facebook,
                                           circle](AsyncSeries::Callback done) {
    // Takes the code out before anything else, so a repeated log-in finds an empty string and
    // finishes at once, unless the answer below has put the code back.
    const std::string code = std::exchange(*circle, "");
    if (code.empty() || !network.IsLoggedIn()) return done();
    network.JoinCircle(code, [&facebook, circle, code, done = std::move(done)](const SocialResult& result) {
      // Must be tested before the general failure. An unknown circle stays unknown, so the code is
      // dropped and the player is told, while other errors restore it. After a success it stays
      // empty.
      if (result.Error == ServiceProtocol::UnknownCircleError) {
        SafeInvoke(facebook.ShowOldInvitation);
      } else if (!result) {
        *circle = code;  // The next log-in tries again.
      }
      // Called after success and failure alike, since the series waits for it and a failed join
      // must not hold up the steps that follow.
      done();
    });
  });
  online.Add("InboxService::Sync", [&inbox](AsyncSeries::Callback done) { inbox.Sync(std::move(done)); });
  online.Add("FacebookService::SyncFacebookExtended", [&network = *facebook](AsyncSeries::Callback done) {
    network.SyncFacebookExtended(std::move(done));
  });
  online.Add("PlayerFriendsManager::RefreshFriendsData",
             [&friends](AsyncSeries::Callback done) { friends.RefreshFriendsData(std::move(done)); });
  online.Add("GooglePlayService::AuthenticateAgain", [&gameServices] { gameServices.AuthenticateAgain(); });
}
