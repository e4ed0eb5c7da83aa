/*
 * Creates the store's services and adds the start steps of StoreManager and StoreIapProcessor, in
 * this order, so that the handlers for payments are set before the processor starts. The player,
 * reward, account and online services must be registered before.
 */
#include "liveops/store/StoreServices.h"

#include "context/ApplicationContext.h"
#include "context/StartSteps.h"
#include "framework/core/Services.h"
#include "liveops/store/AndroidIapProvider.h"
#include "liveops/store/OutOfMovesControlsManager.h"
#include "liveops/store/StoreIapProcessor.h"
#include "liveops/store/StoreManager.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "services/online/GameSparksService.h"

void MakeStoreServices(ApplicationContext& context, StartSteps& steps) {
  auto& store = context.Set(
      std::make_shared<StoreManager>(Services::Need<PlayerManager>(), Services::Need<RewardablesManager>()));
  steps.Add("StoreManager", store);
  context.Set(std::make_shared<OutOfMovesControlsManager>());

  auto& plugin = context.Set(std::make_shared<BillingPlugin>(Services::Need<OnlineStore>()));
  // Purchases are recorded under internal ids, so the prefix is removed first. Without a recorded
  // purchase, or if its title is empty, the product id itself serves as the title.
  plugin.GetTitle = [](const std::string& productId) {
    // The catalogue lacks the products of events, but each purchase is recorded with its product.
    const auto purchase = Services::Need<AccountManager>().PlayerData->History.Purchase.GetRecentTransaction(
        StoreIapProcessor::GetInternalProductId(productId));
    const std::string title = purchase ? purchase->Product->GetTitle() : "";
    return title.empty() ? productId : title;
  };
  // The function refers to the plugin without owning it, so the context has to keep the plugin
  // while the processor can create providers.
  auto& processor = context.Set(std::make_shared<StoreIapProcessor>(
      Services::Need<AccountManager>(), Services::Need<GameSparksService>(),
      [&plugin] { return std::make_unique<AndroidIapProvider>(plugin); }));
  steps.Add("StoreIapProcessor", processor);
}
