/*
 * Describes one piece of a belt by the neighbours from which it takes elements and to which it
 * passes them on. Both answers come from the directional extension, and CanConnectSection combines
 * them for two sections.
 */
#include "level/rules/obstacles/ConveyorSection.h"

#include "level/match3/elements/DirectionalExtension.h"
#include "level/rules/board/KQBoardFactory.h"

ConveyorSection::ConveyorSection() {
  AppendId("conveyor");
  SetLayer<LayoutEditLayer>();
}

std::vector<CellElementPtr> ConveyorSection::BuildAllPossibleVariants() const {
  return GetExtension<ParallelDirectionalExtension>()->BuildAllPossibleVariants();
}

void ConveyorSection::LoadAllData() {
  AddExtension<ParallelDirectionalExtension>();
  AddAbilityTag<MechanicTag>();
}

// Without a direction the section accepts nothing. ParentCell must be set, since the neighbour's
// direction is measured from it.
bool ConveyorSection::CanEnterFromCell(const ICellRelationships& board, const Cell& cell) const {
  const auto& direction = GetExtension<ParallelDirectionalExtension>()->Direction;
  return direction && board.GetDirectionOfNeighbor(*ParentCell, cell) == direction->H;
}

bool ConveyorSection::CanExitToCell(const ICellRelationships& board, const Cell& cell) const {
  const auto& direction = GetExtension<ParallelDirectionalExtension>()->Direction;
  return direction && board.GetDirectionOfNeighbor(*ParentCell, cell) == direction->K;
}

// The order of the two sections matters. Two sections that each exit towards the other don't
// connect, because neither accepts from that side.
bool ConveyorSection::CanConnectSection(const ICellRelationships& board, const ConveyorSection& next) const {
  return CanExitToCell(board, *next.ParentCell) && next.CanEnterFromCell(board, *ParentCell);
}

ConveyorHood::ConveyorHood() {
  AppendId("conveyor-hood");
  SetLayer<AboveBoardLayer>();
}
