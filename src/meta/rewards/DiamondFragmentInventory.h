/*
 * Holds the current fragments and two facts about the past, which Merge treats by stricter rules
 * than the amount.
 */
#pragma once

#include "framework/profiles/Dto.h"

/// Fragments for diamond boxes.
class DiamondFragmentInventory : public PlayerRecord<DiamondFragmentInventory> {
 public:
  int32_t Amount = 0;
  bool HasOpenedADiamondBoxAtLeastOnce = false;
  // Outside debug mode, a merge doesn't lower it below any side's total.
  int32_t LifeTimeTotalFragments = 0;

  void Merge(const DiamondFragmentInventory& local, const DiamondFragmentInventory& cache,
             const DiamondFragmentInventory& remote) override;
  void Describe(Fields& fields) override;
};
