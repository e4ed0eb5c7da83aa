/*
 * Reads and changes the coin balance in the player's data, where Pay and Gift check their amounts
 * before they use SetCoins.
 */
#include "meta/player/WalletModule.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/values/NormalNumberFormatter.h"
#include "meta/player/PlayerData.h"

namespace {
const Logger logger("WalletModule");
}

int WalletModule::GetCoins() const {
  return _account.GetPlayerData()->CoinBalance;
}

// Replaces the balance without a check or an analytics event.
void WalletModule::SetCoins(int coins) {
  _account.GetPlayerData()->CoinBalance = coins;
}

// A cost of 0 succeeds and leaves the balance as it is; a refused payment changes nothing.
bool WalletModule::Pay(int cost) {
  if (cost < 0) {
    logger.Error("a cost of {} coins would add to the balance", cost);
    return false;
  }
  if (!CanAfford(cost)) return false;
  SetCoins(GetCoins() - cost);
  return true;
}

// The balance is already raised when the event is sent, and a rejected amount sends none.
bool WalletModule::Gift(int amount, const std::string& sourceOfGift) {
  if (amount < 1) return false;
  SetCoins(GetCoins() + amount);
  AnalyticsEventService::Send(
      KQAnalyticsEventOptions::CollectCoins,
      {{BaseAnalytics::Parameters::Source, sourceOfGift}, {BaseAnalytics::Parameters::Quantity, amount}});
  return true;
}

std::string WalletModule::DisplayFormat() const {
  return SpaceNumberFormatter::DisplayInt(GetCoins(), "n0");
}
