#pragma once

#include <string>
#include <vector>

#include "meta/player/IPlayerAccount.h"

/// The player's boosters, and those selected for the next level.
class BoosterInventoryModule {
 public:
  explicit BoosterInventoryModule(IPlayerAccount& account) : _account(account) {}

  /// Returns whether the player has at least one.
  bool IsBoosterAvailableForSelection(const std::string& id) const {
    return GetBoosterInventoryAmount(id) > 0;
  }
  /// Returns false if the player has none or has already selected it.
  bool SelectBooster(const std::string& id);
  /// Selects a booster that is free at the moment, even if the player has none.
  void SelectBoosterForInfiniteUse(const std::string& id);
  /// Returns false if it wasn't selected.
  bool DeselectBooster(const std::string& id) { return std::erase(_selectedBoosters, id) > 0; }
  void ClearSelections() { _selectedBoosters.clear(); }
  const std::vector<std::string>& GetSelections() const { return _selectedBoosters; }

  int GetBoosterInventoryAmount(const std::string& id) const;
  int GetBoosterTotal() const;
  /// sourceOfbooster is reported to analytics.
  void GiftBooster(const std::string& id, const std::string& sourceOfbooster, int amount);
  /// Returns false if the player has none.
  bool ConsumeBooster(const std::string& id);
  /// Consumes a booster for the level that is about to start. Returns false if the player has none.
  bool TakeAlong(const std::string& id);
  /// Gives back the boosters taken along to a level in which the player made no move.
  void GiveBackUnused();
  void DebugMenuRefillAllBoosters();

 private:
  IPlayerAccount& _account;
  std::vector<std::string> _selectedBoosters;
};
