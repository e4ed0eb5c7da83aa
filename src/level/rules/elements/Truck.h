#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// Destination of the truck. No other piece can enter its cell.
class House : public MatchThreeElement {
 public:
  CELL_ELEMENT(House, MatchThreeElement)
  House();
  void LoadAllData() override {}
  bool AllowsElementOnSameCell(const CellElement& element) const override;
};

/// Lets the truck pass along an axis.
class Road : public MatchThreeElement {
 public:
  CELL_ELEMENT(Road, MatchThreeElement)
  Road();
  void LoadAllData() override;
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  bool CanEnterFromCell(const ICellRelationships& board, const Cell& cell) const;
};

/// Falls and can be swapped like a piece, but only moves along its road and onto a house, where it stays.
class Truck : public MatchThreeElement {
 public:
  CELL_ELEMENT(Truck, MatchThreeElement)
  Truck() { AppendId("truck"); }
  void LoadAllData() override;
  bool IsOnAHouse() const { return ParentCell && ParentCell->GetElement<House>(); }
  bool DoesTheRoadAllowMovementToCell(const ICellRelationships& board, const Cell& cell) const;
  bool WillMoveToSameCellAsElements(const ICellRelationships& relations, const Cell& cell,
                                    const std::vector<CellElement*>& elements) const override;
};

/// Walks towards the truck and steals a move on arrival.
class Crow : public MatchThreeElement {
 public:
  CELL_ELEMENT(Crow, MatchThreeElement)
  Crow() { AppendId("crow"); }
  void LoadAllData() override { AddAbilityTag<ClearableTag>(); }
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;

 private:
  /// Returns the crow's own cell if no reachable neighbour is nearer to the truck.
  Cell* FindNextCell(const ICellRelationships& board, const Cell& truck) const;
  void MoveTo(Cell& cell, const BoardEvent& boardEvent, LevelCommunicationAccessor& comm, LevelSequence& seq);
};
