#pragma once

#include <string>

#include "meta/player/IPlayerAccount.h"

/// The player's fragments for diamond boxes.
class DiamondFragmentInventoryModule {
 public:
  static constexpr int Normal_DiamondBoxRequiredAmount = 6;
  /// Number of fragments for the first box.
  static constexpr int Tutorial_DiamondBoxRequiredAmount = 2;

  explicit DiamondFragmentInventoryModule(IPlayerAccount& account) : _account(account) {}

  int GetFragments() const;
  void SetFragments(int amount);
  bool HasOpenedADiamondBox() const;
  int DiamondBoxRequiredFragments() const {
    return HasOpenedADiamondBox() ? Normal_DiamondBoxRequiredAmount : Tutorial_DiamondBoxRequiredAmount;
  }
  void AddFragments(int amount);
  /// Returns false for amounts below one.
  bool Gift(int amount, const std::string& sourceOfGift);
  /// Uses the fragments for a box. Returns false if there aren't enough.
  bool DeductDiamondBoxAmount();
  void ClearForDebug();

 private:
  IPlayerAccount& _account;
};
