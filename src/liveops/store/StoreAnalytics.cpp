/*
 * Turns purchases into analytics events and keeps the player's purchase history in step with them.
 * A coin purchase gets its event from the product's identifier or else from its single reward.
 * Steps of a payment with real money arrive with their event already chosen, and only the
 * confirmed one changes the history. The senders share one set of product parameters and then set
 * more on top, so the order of the Set calls decides which value is sent. The attributes are
 * updated last, after the history has changed.
 */
#include "liveops/store/StoreAnalytics.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AttributesService.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/values/TimeUtils.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/HistoryData.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/rewards/RewardIds.h"

namespace {

using Events = KQAnalyticsEventOptions;
using Parameters = KQAnalyticsParameterOptions;
using Base = BaseAnalytics::Parameters;

constexpr const char* SpendDeliveryTimeExtension = "spend_delivery-time-extension";

bool IsExtraMoves(const Product& product) {
  // Searches within the identifier, so variants with other text around the name count as extra
  // moves too.
  return product.Identifier.find(Product::ExtraMoves) != std::string::npos;
}

/// Returns the event for skips, time extensions and extra moves, or an empty text.
std::string EventOfService(const Product& product) {
  if (product.Identifier == Product::GateSkip) return Events::SpendBossSkip;
  if (product.Identifier == Product::MissionSkip) return Events::SpendMissionSkip;
  if (product.Identifier == Product::DeliveryTimeExtension) return SpendDeliveryTimeExtension;
  return IsExtraMoves(product) ? Events::SpendExtraMoves : "";
}

/// Returns an empty text for bundles and unknown rewards.
std::string EventOfReward(const Product& product) {
  static const OrderedMap<std::string, const char*> events = {
      {BoosterOptions::Moves, Events::SpendExtraMovesBooster},
      {RewardIds::LivesRegeneratable, Events::SpendLives},
      {RewardIds::LivesUnrestricted, Events::SpendLives},
      {BoosterOptions::Column, Events::SpendPowerUpColumnBlast},
      {BoosterOptions::Row, Events::SpendPowerUpRowBlast},
      {BoosterOptions::TilePop, Events::SpendPowerUpSingleBlast},
      {BoosterOptions::SnowCone, Events::SpendPowerUpRainbowSno},
      {BoosterOptions::FacePop, Events::SpendPowerUpFacePop}};
  // A product without rewards also gets an empty text. SendCoinSpend then falls back to the bundle
  // event.
  return product.Rewards.size() == 1 ? events.Get(product.Rewards[0].Id, "") : "";
}

/// Parameters that describe the product.
AnalyticsParameters ParamsForProduct(const Product& product) {
  AnalyticsParameters parameters = {
      {Parameters::TrackingUid, product.GetTrackingUid()},
      {Base::Value, product.GetCost()},
      {Base::ItemGroup, RewardablesManager::BuildItemGroupString(product.Rewards)},
      {Parameters::BundleName, product.GetTitle()}};
  // The price is sent under a different parameter for each currency. Only coin products get an
  // item name here, which SendCoinSpend may replace.
  if (product.CostType == CostType::RealCurrency) {
    parameters.Set(Parameters::PurchasePrice, product.GetCost());
    parameters.Set(Parameters::PurchaseProductID, product.Sku);
  } else {
    parameters.Set(Parameters::SpendCoinsAmount, product.GetCost());
    parameters.Set(Base::ItemName, product.Identifier);
  }
  return parameters;
}

}  // namespace

void StoreAnalytics::SendCoinSpend(const Product& product, const std::string& source, HistoryData& history) {
  SpendingHistoryData& spent = history.Spend;
  for (const RewardGrant& reward : product.Rewards) {
    spent.IncrementNumberOfRewardPurchased(reward.Id, reward.Amount);
  }
  const std::string service = EventOfService(product);
  // Counted in addition to the rewards above: extra moves with one reward of 5 add 5 under the
  // reward's id and 1 under the product's identifier.
  if (!service.empty()) spent.IncrementNumberOfRewardPurchased(product.Identifier, 1);
  const std::string event = service.empty() ? EventOfReward(product) : service;

  AnalyticsParameters parameters = ParamsForProduct(product);
  parameters.Set(Parameters::SpendPoint, source);
  parameters.Set(Base::Quantity, 0);
  // The quantity stays 0 for bundles and for rewards without an event of their own. A service
  // keeps its identifier as the item name, while a single reward replaces it with the reward's id.
  if (!event.empty() && product.Rewards.size() == 1) {
    parameters.Set(Base::Quantity, product.Rewards[0].Amount);
    if (service.empty()) parameters.Set(Base::ItemName, product.Rewards[0].Id);
  }
  // Both kinds of lives share this event, so one common name replaces the reward's id.
  if (event == Events::SpendLives) parameters.Set(Base::ItemName, "lives");
  // A gate skip reports this fixed entry point, whatever source the caller gave.
  if (event == Events::SpendBossSkip) {
    parameters.Set(Parameters::SpendPoint, SpendCoinEntryPointOptions::PreLevel);
  }
  if (event == Events::SpendExtraMoves) {
    parameters.Set(Parameters::LevelOOMNumber,
                   Services::Need<ClientSessionData>().NumberOfOutOfMovesAttempts.load());
  }
  // Each purchase is sent twice with the same parameters: under its own event, and under the one
  // that covers all coin spending.
  AnalyticsEventService::Send(event.empty() ? Events::SpendSoftBundle : event, parameters);
  AnalyticsEventService::Send(Events::SpendAll, parameters);
  // The price is 0 because coins aren't real money; SendIap passes the product's cost instead.
  history.Purchase.AddPurchase(product.GetTrackingUid(), 0);
  AttributesService::Update(true);
}

void StoreAnalytics::SendMessagePurchase(const Product& product, const std::string& messageKey) {
  AnalyticsParameters parameters = ParamsForProduct(product);
  parameters.Set(Parameters::MessageId, messageKey);
  parameters.Set(Base::Quantity, 0);
  AnalyticsEventService::Send(Events::MessagesActionPurchase, parameters);
}

void StoreAnalytics::SendIap(const Product* product, const std::string& event, const std::string& source,
                             const std::string& error, HistoryData& history) {
  // A null product passes this check. Its event is then sent without product parameters and with 0
  // coins.
  if (product && product->CostType != CostType::RealCurrency) return;
  int coins = 0;
  for (const RewardGrant& reward : product ? product->Rewards : std::vector<RewardGrant>()) {
    // Sums all coin rewards, so a bundle with 100 and 50 coins reports 150.
    if (reward.Id == RewardIds::Coin) coins += reward.Amount;
  }
  AnalyticsParameters parameters = product ? ParamsForProduct(*product) : AnalyticsParameters();
  const bool isConfirmed = product && event == Events::PurchasedConfirmed;
  if (isConfirmed) {
    PurchaseHistoryData& bought = history.Purchase;
    ++bought.NumberOfCoinIAPPackagesPurchased;
    bought.NumberOfCoinsPurchased += coins;
    bought.TimeOfLastCoinInAppPurchase = TimeUtils::GetTimeNowInMilliseconds();
    bought.AddPurchase(product->GetTrackingUid(), product->GetCost());
    // Read after the addition above, so it includes this purchase: 500 coins before and 100 now
    // give 600.
    parameters.Set(Parameters::QuantityCumulative, bought.NumberOfCoinsPurchased);
  }
  if (!error.empty()) parameters.Set(Base::ErrorCode, error);
  parameters.Set(Base::Quantity, coins);
  parameters.Set(Base::Source, source);
  AnalyticsEventService::Send(event, parameters);
  if (isConfirmed) AttributesService::Update(true);
}
