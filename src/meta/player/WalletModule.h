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
  /// False when there are too few coins, and for a negative cost.
  bool Pay(int cost);
  /// The source stands in analytics. False for less than one coin.
  bool Gift(int amount, const std::string& sourceOfGift);
  /// As "12 345".
  std::string DisplayFormat() const;

 private:
  IPlayerAccount& _account;
};
