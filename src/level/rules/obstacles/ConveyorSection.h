#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// A section of a conveyor belt. Elements enter at one side of the cell and leave at another.
class ConveyorSection : public MatchThreeElement {
 public:
  CELL_ELEMENT(ConveyorSection, MatchThreeElement)
  ConveyorSection();
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  void LoadAllData() override;
  /// The section accepts elements from this adjacent cell.
  bool CanEnterFromCell(const ICellRelationships& board, const Cell& cell) const;
  /// The section moves elements to this adjacent cell.
  bool CanExitToCell(const ICellRelationships& board, const Cell& cell) const;
  bool CanConnectSection(const ICellRelationships& board, const ConveyorSection& next) const;
};

/// Covers the open end of a belt. Has no effect on the rules.
class ConveyorHood : public MatchThreeElement {
 public:
  CELL_ELEMENT(ConveyorHood, MatchThreeElement)
  ConveyorHood();
  void LoadAllData() override {}
};
