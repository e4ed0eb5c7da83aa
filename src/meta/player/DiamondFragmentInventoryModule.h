#pragma once

#include <string>

#include "meta/player/IPlayerAccount.h"

/// The player's diamond fragments, which open diamond boxes.
class DiamondFragmentInventoryModule {
 public:
  static constexpr int Normal_DiamondBoxRequiredAmount = 6;
  /// Of the first one.
  static constexpr int Tutorial_DiamondBoxRequiredAmount = 2;

  explicit DiamondFragmentInventoryModule(IPlayerAccount& account) : _account(account) {}

  int GetFragments() const;
  void SetFragments(int amount);
  bool HasOpenedADiamondBox() const;
  int DiamondBoxRequiredFragments() const {
    return HasOpenedADiamondBox() ? Normal_DiamondBoxRequiredAmount : Tutorial_DiamondBoxRequiredAmount;
  }
  void AddFragments(int amount);
  /// False for less than one.
  bool Gift(int amount, const std::string& sourceOfGift);
  /// Pays for a box; false when there are too few.
  bool DeductDiamondBoxAmount();
  void ClearForDebug();

 private:
  IPlayerAccount& _account;
};
