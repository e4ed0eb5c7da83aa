/*
 * Manages the fragments in the player's document and spends them on diamond boxes. Gift adds
 * through AddFragments, and DeductDiamondBoxAmount takes off a price that depends on whether a box
 * has been opened before.
 */
#include "meta/player/DiamondFragmentInventoryModule.h"

#include "meta/player/PlayerData.h"

int DiamondFragmentInventoryModule::GetFragments() const {
  return _account.GetPlayerData()->DiamondFragmentInventory.Amount;
}

void DiamondFragmentInventoryModule::SetFragments(int amount) {
  // Sets the balance alone; the lifetime total stays as it was.
  _account.GetPlayerData()->DiamondFragmentInventory.Amount = amount;
}

bool DiamondFragmentInventoryModule::HasOpenedADiamondBox() const {
  return _account.GetPlayerData()->DiamondFragmentInventory.HasOpenedADiamondBoxAtLeastOnce;
}

void DiamondFragmentInventoryModule::AddFragments(int amount) {
  if (amount < 0) return;
  auto& inventory = _account.GetPlayerData()->DiamondFragmentInventory;
  inventory.Amount += amount;
  // Spending doesn't lower this total.
  inventory.LifeTimeTotalFragments += amount;
}

bool DiamondFragmentInventoryModule::Gift(int amount, const std::string&) {
  if (amount < 1) return false;
  AddFragments(amount);
  return true;
}

bool DiamondFragmentInventoryModule::DeductDiamondBoxAmount() {
  // The cost is read before the flag below is set, since the flag raises it from 2 to 6. With 7
  // fragments the first box leaves 5, and a second one is refused.
  const int cost = DiamondBoxRequiredFragments();
  if (GetFragments() < cost) return false;
  auto& inventory = _account.GetPlayerData()->DiamondFragmentInventory;
  inventory.Amount -= cost;
  inventory.HasOpenedADiamondBoxAtLeastOnce = true;
  return true;
}

void DiamondFragmentInventoryModule::ClearForDebug() {
  _account.GetPlayerData()->DiamondFragmentInventory = DiamondFragmentInventory();
}
