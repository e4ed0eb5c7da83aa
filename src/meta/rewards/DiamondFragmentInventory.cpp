/*
 * Combines three copies of the fragment inventory into one and describes its fields. All three
 * results are worked out before any field is written, so an argument may be the same object as the
 * target. The amount goes through MergeInt alone, while the flag and the lifetime total normally
 * keep what any side has reached.
 */
#include "meta/rewards/DiamondFragmentInventory.h"

#include "context/DeviceInfo.h"
#include "framework/profiles/MergeUtils.h"

void DiamondFragmentInventory::Merge(const DiamondFragmentInventory& local,
                                     const DiamondFragmentInventory& cache,
                                     const DiamondFragmentInventory& remote) {
  // The debug tools can clear the inventory, which a merge must not undo.
  const bool canBeCleared = DeviceInfo::ShowDebug();
  const int32_t amount = MergeUtils::MergeInt(local.Amount, cache.Amount, remote.Amount);
  const bool hasOpened =
      local.HasOpenedADiamondBoxAtLeastOnce ||
      (!canBeCleared && (cache.HasOpenedADiamondBoxAtLeastOnce || remote.HasOpenedADiamondBoxAtLeastOnce));
  const auto total = [](const DiamondFragmentInventory& side) { return side.LifeTimeTotalFragments; };
  int32_t merged = 0;
  if (total(local) != 0 || !canBeCleared) {
    // The maximum sets a floor: totals of 5, 3 and 4 give at least 5, whatever MergeInt returns.
    merged = std::max({MergeUtils::MergeInt(total(local), total(cache), total(remote)), total(local),
                       total(cache), total(remote)});
  }
  Amount = amount;
  HasOpenedADiamondBoxAtLeastOnce = hasOpened;
  LifeTimeTotalFragments = merged;
}

void DiamondFragmentInventory::Describe(Fields& fields) {
  fields("Amount", Amount);
  fields("HasOpenedADiamondBoxAtLeastOnce", HasOpenedADiamondBoxAtLeastOnce);
  fields("LifeTimeTotalFragments", LifeTimeTotalFragments);
}
