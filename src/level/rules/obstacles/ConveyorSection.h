#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// A piece of a conveyor belt: things come in over one side of the cell and leave over another.
class ConveyorSection : public MatchThreeElement {
 public:
  CELL_ELEMENT(ConveyorSection, MatchThreeElement)
  ConveyorSection();
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  void LoadAllData() override;
  /// The section takes things in from this neighbouring cell.
  bool CanEnterFromCell(const ICellRelationships& board, const Cell& cell) const;
  /// The section moves things on to this neighbouring cell.
  bool CanExitToCell(const ICellRelationships& board, const Cell& cell) const;
  bool CanConnectSection(const ICellRelationships& board, const ConveyorSection& next) const;
};

/// Covers the open end of a belt. It has no rules.
class ConveyorHood : public MatchThreeElement {
 public:
  CELL_ELEMENT(ConveyorHood, MatchThreeElement)
  ConveyorHood();
  void LoadAllData() override {}
};
