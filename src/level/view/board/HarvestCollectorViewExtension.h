/*
 * Declares the view extension that gives harvest collectors their own entrance, by joining the
 * element extension interface with the entrance interface.
 */
#pragma once

#include "level/view/board/CellElementViewExtension.h"
#include "level/view/board/IElementEntranceExtension.h"

/// Hides harvest collectors until the board's entrance wave reaches them.
class HarvestCollectorViewExtension : public CellElementViewExtension, public IElementEntranceExtension {
 public:
  std::unique_ptr<CellElementViewExtension> Make() const override {
    return std::make_unique<HarvestCollectorViewExtension>();
  }
  bool Supports(const CellElement& element) const override;
  // Attributes and destruction get no special treatment here: both methods do nothing and return
  // false.
  bool ApplyAttributes(const CellElementPtr&, bool) override { return false; }
  bool HandleDestroyAnimation(const CellElementPtr&) override { return false; }
  void PrepareForEntranceAnimation(const WatcherPtr& watcher, bool willEnter) override;
  void DoEntranceAnimation(const WatcherPtr& watcher) override;
};
