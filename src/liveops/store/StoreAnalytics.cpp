#include "liveops/store/StoreAnalytics.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AttributesService.h"
#include "framework/economy/RewardablesManager.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/HistoryData.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/rewards/RewardIds.h"

namespace {

using Events = KQAnalyticsEventOptions;
using Parameters = KQAnalyticsParameterOptions;
using Base = BaseAnalytics::Parameters;

constexpr const char* spendDeliveryTimeExtension = "spend_delivery-time-extension";

bool IsExtraMoves(const Product& product) {
  return product.Identifier.find(Product::ExtraMoves) != std::string::npos;
}

/// The event of a product that doesn't tell by its rewards what it is. Empty for others.
std::string EventOfService(const Product& product) {
  if (product.Identifier == Product::GateSkip) return Events::SpendBossSkip;
  if (product.Identifier == Product::MissionSkip) return Events::SpendMissionSkip;
  if (product.Identifier == Product::DeliveryTimeExtension) return spendDeliveryTimeExtension;
  return IsExtraMoves(product) ? Events::SpendExtraMoves : "";
}

/// Empty for a bundle.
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
  return product.Rewards.size() == 1 ? events.Get(product.Rewards[0].Id, "") : "";
}

/// Each product once, the latest last.
void RememberPurchase(std::vector<std::string>& purchases, const std::string& id) {
  constexpr size_t Tracked = 100;
  if (id.empty()) return;
  std::erase(purchases, id);
  if (purchases.size() >= Tracked) purchases.erase(purchases.begin());
  purchases.push_back(id);
}

}  // namespace

void StoreAnalytics::SendCoinSpend(const Product& product, const std::string& source, HistoryData& history) {
  auto& purchased = history.Spend.NumberOfRewardsPurchased;
  for (const RewardGrant& reward : product.Rewards) purchased[reward.Id] += reward.Amount;
  const std::string service = EventOfService(product);
  if (!service.empty()) ++purchased[product.Identifier];
  const std::string event = service.empty() ? EventOfReward(product) : service;

  AnalyticsParameters parameters = {
      {Parameters::TrackingUid, product.GetTrackingUid()},
      {Parameters::SpendCoinsAmount, product.GetCost()},
      {Base::ItemName, product.Identifier},
      {Base::Value, product.GetCost()},
      {Base::ItemGroup, RewardablesManager::BuildItemGroupString(product.Rewards)},
      {Parameters::BundleName, product.GetTitle()},
      {Parameters::SpendPoint, source},
      {Base::Quantity, 0}};
  if (!event.empty() && product.Rewards.size() == 1) {
    parameters.Set(Base::Quantity, product.Rewards[0].Amount);
    if (service.empty()) parameters.Set(Base::ItemName, product.Rewards[0].Id);
  }
  if (event == Events::SpendLives) parameters.Set(Base::ItemName, "lives");
  if (event == Events::SpendBossSkip) {
    parameters.Set(Parameters::SpendPoint, SpendCoinEntryPointOptions::PreLevel);
  }
  if (event == Events::SpendExtraMoves) {
    parameters.Set(Parameters::LevelOOMNumber, ClientSessionData::NumberOfOutOfMovesAttempts.load());
  }
  AnalyticsEventService::Send(event.empty() ? Events::SpendSoftBundle : event, parameters);
  AnalyticsEventService::Send(Events::SpendAll, parameters);
  RememberPurchase(history.Purchase.PurchaseList, product.GetTrackingUid());
  AttributesService::Update(true);
}

void StoreAnalytics::SendFailedPurchase(const std::string& source, const std::string& error) {
  AnalyticsEventService::Send(Events::PurchaseCoinsFailed,
                              {{Base::ErrorCode, error}, {Base::Quantity, 0}, {Base::Source, source}});
}
