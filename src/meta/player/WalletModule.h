#pragma once

#include <string>

#include "meta/player/IPlayerAccount.h"

/// The player's coins.
class WalletModule {
 public:
  explicit WalletModule(IPlayerAccount& account) : _account(account) {}

  int GetCoins() const;
  void SetCoins(int coins);
  bool CanAfford(int cost) const { return GetCoins() >= cost; }
  /// Returns false if there aren't enough coins, or if the cost is negative.
  bool Pay(int cost);
  /// sourceOfGift is reported to analytics. Returns false for amounts below one.
  bool Gift(int amount, const std::string& sourceOfGift);
  /// For example "12 345".
  std::string DisplayFormat() const;

 private:
  IPlayerAccount& _account;
};
