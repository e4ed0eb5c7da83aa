#pragma once

#include "level/view/board/CellElementViewExtension.h"

class KQCellElementView;

// Extensions for elements with certain properties: layers, falling, directions or several cells.

/// Shows the remaining layers of an element.
class LayeredViewExtension : public CellElementViewExtension {
 public:
  std::unique_ptr<CellElementViewExtension> Make() const override {
    return std::make_unique<LayeredViewExtension>();
  }
  bool Supports(const CellElement& element) const override;
  bool ApplyAttributes(const CellElementPtr& element, bool refreshOnly) override;
  bool HandleDestroyAnimation(const CellElementPtr&) override { return false; }

  /// If set, the shown number of layers doesn't change.
  bool AreLayersLocked = false;

 private:
  /// Last number shown. Packages may arrive out of order, so increases are ignored, except when an energizer
  /// or dispenser is refilled.
  int _previousLayers = std::numeric_limits<int>::max();
};

/// Plays the animation of falling elements.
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

/// Rotates an element by the angle of its directions, for example in the curves of a conveyor belt. Line
/// clears have a picture for each axis instead.
class ParallelDirectionViewExtension : public CellElementViewExtension {
 public:
  std::unique_ptr<CellElementViewExtension> Make() const override {
    return std::make_unique<ParallelDirectionViewExtension>();
  }
  bool Supports(const CellElement& element) const override;
  bool ApplyAttributes(const CellElementPtr& element, bool refreshOnly) override;
  bool HandleDestroyAnimation(const CellElementPtr&) override { return false; }
};

/// Centres an element that covers several cells.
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
