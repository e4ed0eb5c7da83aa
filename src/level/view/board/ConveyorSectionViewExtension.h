#pragma once

#include "engine/core/Handle.h"
#include "level/view/board/CellElementViewExtension.h"

class KQCellElementView;

/// Draws a hood over the end of a conveyor belt. Pieces that leave the belt at one end reappear at the other.
class ConveyorSectionViewExtension : public CellElementViewExtension {
 public:
  std::unique_ptr<CellElementViewExtension> Make() const override {
    return std::make_unique<ConveyorSectionViewExtension>();
  }
  bool Supports(const CellElement& element) const override;
  bool ApplyAttributes(const CellElementPtr&, bool) override { return false; }
  bool HandleDestroyAnimation(const CellElementPtr&) override { return false; }
  void RespondToReposition() override;
  void Cleanup() override;

 private:
  /// Call it once the neighbouring sections exist.
  void CloseEndOnBoard();
  bool IsJoinedTo(CellPosition neighbor, CellPosition position) const;
  void SetupHood(CellPosition position, int direction);

  Handle<KQCellElementView> _hood;
};
