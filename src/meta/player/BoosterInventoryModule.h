#pragma once

#include <string>
#include <vector>

#include "meta/player/IPlayerAccount.h"

/// The player's boosters, and those picked for the next level.
class BoosterInventoryModule {
 public:
  explicit BoosterInventoryModule(IPlayerAccount& account) : _account(account) {}

  /// Whether there is one.
  bool IsBoosterAvailableForSelection(const std::string& id) const {
    return GetBoosterInventoryAmount(id) > 0;
  }
  /// False when there is none or it was picked before.
  bool SelectBooster(const std::string& id);
  /// For one that is free at the moment.
  void SelectBoosterForInfiniteUse(const std::string& id);
  /// False when it was not picked.
  bool DeselectBooster(const std::string& id) { return std::erase(_selectedBoosters, id) > 0; }
  void ClearSelections() { _selectedBoosters.clear(); }
  const std::vector<std::string>& GetSelections() const { return _selectedBoosters; }

  int GetBoosterInventoryAmount(const std::string& id) const;
  int GetBoosterTotal() const;
  /// The source stands in analytics.
  void GiftBooster(const std::string& id, const std::string& sourceOfbooster, int amount);
  /// False when there is none.
  bool ConsumeBooster(const std::string& id);
  /// Consumes one for the level that is about to begin; false when there is none.
  bool TakeAlong(const std::string& id);
  /// Gives back what was taken along into a level that ended before its first move, or never began.
  void GiveBackUnused();
  void DebugMenuRefillAllBoosters();

 private:
  IPlayerAccount& _account;
  std::vector<std::string> _selectedBoosters;
};
