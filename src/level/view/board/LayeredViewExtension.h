#pragma once

#include "level/view/board/CellElementViewExtension.h"

class KQCellElementView;

// The looks that follow from what an element is.

/// Shows how many layers an obstacle has left.
class LayeredViewExtension : public CellElementViewExtension {
 public:
  std::unique_ptr<CellElementViewExtension> Make() const override {
    return std::make_unique<LayeredViewExtension>();
  }
  bool Supports(const CellElement& element) const override;
  bool ApplyAttributes(const CellElementPtr& element, bool refreshOnly) override;
  bool HandleDestroyAnimation(const CellElementPtr&) override { return false; }

  /// The shown number stays as it is.
  bool AreLayersLocked = false;

 private:
  /// Packages may arrive late: a number only falls, until the element is full again.
  int _previousLayers = std::numeric_limits<int>::max();
};

/// The pose of an element that falls.
class MoverViewExtension : public CellElementViewExtension {
 public:
  std::unique_ptr<CellElementViewExtension> Make() const override {
    return std::make_unique<MoverViewExtension>();
  }
  bool Supports(const CellElement& element) const override;
  bool ApplyAttributes(const CellElementPtr&, bool) override { return false; }
  bool HandleDestroyAnimation(const CellElementPtr&) override { return false; }
  void BeginMove(int direction);
  void EndMove();
};

/// Turns elements that lie along a pair of directions. Line clears have a drawing for each.
class ParallelDirectionViewExtension : public CellElementViewExtension {
 public:
  std::unique_ptr<CellElementViewExtension> Make() const override {
    return std::make_unique<ParallelDirectionViewExtension>();
  }
  bool Supports(const CellElement& element) const override;
  bool ApplyAttributes(const CellElementPtr& element, bool refreshOnly) override;
  bool HandleDestroyAnimation(const CellElementPtr&) override { return false; }
};

/// Draws an element that covers several cells in their middle.
class MultiCellViewExtension : public CellElementViewExtension {
 public:
  std::unique_ptr<CellElementViewExtension> Make() const override {
    return std::make_unique<MultiCellViewExtension>();
  }
  bool Supports(const CellElement& element) const override;
  bool ApplyAttributes(const CellElementPtr&, bool) override { return false; }
  bool HandleDestroyAnimation(const CellElementPtr&) override { return false; }
  void RespondToReposition() override;
};
