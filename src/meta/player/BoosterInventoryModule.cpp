/*
 * Keeps the player's booster stock, which lives in the account's player data, apart from the ids
 * selected for the next level, which live only in this object. Selecting leaves the stock as it
 * is. ConsumeBooster lowers it by one, and TakeAlong also notes the id in the playthrough data, so
 * that GiveBackUnused can return it later. Gifts, consumption and returns refresh the analytics
 * attributes after the stock has changed.
 */
#include "meta/player/BoosterInventoryModule.h"

#include <algorithm>

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/analytics/AttributesService.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlaythroughData.h"

bool BoosterInventoryModule::SelectBooster(const std::string& id) {
  // An id is held at most once, so selecting the same booster twice fails even if the player has
  // several of it.
  if (!IsBoosterAvailableForSelection(id) || std::ranges::count(_selectedBoosters, id)) return false;
  _selectedBoosters.push_back(id);
  return true;
}

// Skips the stock check that SelectBooster makes, but still keeps the list free of duplicates.
void BoosterInventoryModule::SelectBoosterForInfiniteUse(const std::string& id) {
  if (!std::ranges::count(_selectedBoosters, id)) _selectedBoosters.push_back(id);
}

int BoosterInventoryModule::GetBoosterInventoryAmount(const std::string& id) const {
  return _account.GetPlayerData()->BoosterInventory.Get(id);
}

int BoosterInventoryModule::GetBoosterTotal() const {
  int total = 0;
  for (const auto& [id, amount] : _account.GetPlayerData()->BoosterInventory) total += amount;
  return total;
}

void BoosterInventoryModule::GiftBooster(const std::string& id, const std::string& sourceOfbooster,
                                         int amount) {
  using Parameters = KQAnalyticsParameterOptions;
  // The stock must grow before the event is built, because the balances in it are read from the
  // inventory: with 2 in stock and a gift of 3, the event reports 5.
  _account.GetPlayerData()->BoosterInventory[id] += amount;
  const auto stock = [this](const char* booster) { return GetBoosterInventoryAmount(booster); };
  AnalyticsEventService::Send(
      KQAnalyticsEventOptions::CollectBooster,
      {{BaseAnalytics::Parameters::Source,
        sourceOfbooster.empty() ? "Booster Source Not Set" : sourceOfbooster},
       {BaseAnalytics::Parameters::Quantity, amount},
       {BaseAnalytics::Parameters::ItemName, id},
       {Parameters::BalancePowerUpColumnBlast, stock(BoosterOptions::Column)},
       {Parameters::BalancePowerUpFacePop, stock(BoosterOptions::FacePop)},
       {Parameters::BalancePowerUpRainbowSno, stock(BoosterOptions::SnowCone)},
       {Parameters::BalancePowerUpRowBlast, stock(BoosterOptions::Row)},
       {Parameters::BalancePowerUpSingleBlast, stock(BoosterOptions::TilePop)},
       {Parameters::BalancePowerUpExtraMovesBooster, stock(BoosterOptions::PostGameExtraMoves)}});
  AttributesService::Update(true);
}

bool BoosterInventoryModule::ConsumeBooster(const std::string& id) {
  // This check keeps the stock from going below zero.
  if (!IsBoosterAvailableForSelection(id)) return false;
  --_account.GetPlayerData()->BoosterInventory[id];
  AttributesService::Update(true);
  return true;
}

bool BoosterInventoryModule::TakeAlong(const std::string& id) {
  if (!ConsumeBooster(id)) return false;
  _account.GetPlaythroughData().BoostersTakenAlong.push_back(id);
  return true;
}

void BoosterInventoryModule::GiveBackUnused() {
  if (_account.GetPlaythroughData().PlayerCurrentlyInLevelSession) return;
  // Empties the list while taking it over, so a second call finds nothing and can't give the same
  // boosters back twice.
  const auto unused = std::exchange(_account.GetPlaythroughData().BoostersTakenAlong, {});
  // An id that was taken along twice is in the list twice and gives back two.
  for (const std::string& id : unused) ++_account.GetPlayerData()->BoosterInventory[id];
  if (!unused.empty()) AttributesService::Update(true);
}

void BoosterInventoryModule::DebugMenuRefillAllBoosters() {
  // Reaches only boosters that already have an entry in the inventory.
  for (auto& [id, amount] : _account.GetPlayerData()->BoosterInventory) amount = 10;
}
