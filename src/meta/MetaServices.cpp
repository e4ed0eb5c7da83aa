/*
 * Creates the services for account, catalogue, player, rewards and playthroughs, links them, and
 * adds the steps that initialise them later. PlayerManager gets the account in its constructor,
 * while the account reaches back through a function and a signal that are set here.
 */
#include "meta/MetaServices.h"

#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "context/StartSteps.h"
#include "framework/core/Services.h"
#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/PlaythroughManager.h"
#include "meta/progress/AppRatingManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "meta/social/PlayerFriendsManager.h"

void MakeMetaServices(ApplicationContext& context, StartSteps& steps) {
  const auto accounts = std::make_shared<AccountManager>(
      Services::Need<KQDataStore>(), ApplicationContext::Instance()->AsyncThread, DeviceInfo::GetIDFV);
  AccountManager& account = context.Set(accounts);
  // Registers the same object under a second type, so that users of IPlayerSaving work with the
  // account manager's own state.
  context.Set<IPlayerSaving>(accounts);
  steps.Add("AccountManager::Initialize",
            [&account](AsyncSeries::Callback done) { account.Initialize(std::move(done)); });

  auto& catalogue =
      context.Set(std::make_shared<UniverseAccessor>(ApplicationContext::Instance()->AsyncThread));
  steps.Add("UniverseAccessor", catalogue);
  context.Set(std::make_shared<ClientSessionData>());
  auto& player = context.Set(std::make_shared<PlayerManager>(account));
  // The account is created before PlayerManager but needs it to make players, so the link is added
  // afterwards. The captured reference requires the manager to live as long as the account can
  // call it.
  account.MakeNewPlayer = [&player](const std::string& id) { return player.NewPlayer(id); };
  account.PlayerSwitched.ListenForever([&player] { player.NotifyListenersSomethingAboutThePlayerChanged(); });
  steps.Add("PlayerManager", player);
  // Tells listeners about the player at the start, even if no switch of players has sent the
  // signal.
  steps.Add("PlayerManager::NotifyListenersSomethingAboutThePlayerChanged",
            [&player] { player.NotifyListenersSomethingAboutThePlayerChanged(); });

  context.Set(std::make_shared<RewardableItemSettings>());
  const auto rewards = std::make_shared<KQRewardablesManager>(player);
  context.Set(rewards);
  // MakeStoreServices asks for the base type, so the object has to be registered under it as well.
  context.Set<RewardablesManager>(rewards);
  steps.Add("RewardablesManager", *rewards);

  auto& playthroughs = context.Set(std::make_shared<PlaythroughManager>(account));
  steps.Add("PlaythroughManager::Initialize", [&playthroughs] { playthroughs.Initialize(); });
  context.Set(std::make_shared<PlayerFriendsManager>(player));
  context.Set(std::make_shared<AppRatingManager>(player));
}
