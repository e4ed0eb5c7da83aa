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

bool ConveyorSection::CanConnectSection(const ICellRelationships& board, const ConveyorSection& next) const {
  const auto& out = GetExtension<ParallelDirectionalExtension>()->Direction;
  const auto& in = next.GetExtension<ParallelDirectionalExtension>()->Direction;
  return out && in && board.GetDirectionOfNeighbor(*ParentCell, *next.ParentCell) == out->K &&
         board.GetDirectionOfNeighbor(*next.ParentCell, *ParentCell) == in->H;
}

ConveyorHood::ConveyorHood() {
  AppendId("conveyor-hood");
  SetLayer<AboveBoardLayer>();
}
