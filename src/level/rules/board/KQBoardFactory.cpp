/*
 * Builds board layouts and the default boards of a session setup. A layout first gets its layers
 * and then the factories that let it make elements by id or type. MakeDefaultBoardProfile puts a
 * generator controller, cells, random pieces and edge generators on such a layout, as far as the
 * requested type asks for them, and exports the result as a profile.
 */
#include "level/rules/board/KQBoardFactory.h"

#include "level/match3/board/GeneratorLayer.h"
#include "level/match3/cascade/CascadePushExtension.h"
#include "level/match3/cascade/GeneratorController.h"
#include "level/rules/board/KQCellElementFactory.h"
#include "level/rules/elements/GatherGeneratorController.h"
#include "level/rules/modes/GatherModeSessionProfile.h"

// The factories get a raw pointer, so Setup has to keep the object alive while they use it. It is
// read from the member because the parameter is empty after the move.
KQBoardFactory::KQBoardFactory(std::shared_ptr<const KQSessionSetup> setup) : Setup(std::move(setup)) {
  ElementFactory = std::make_shared<KQCellElementFactory>(Setup.get());
  ElementBoardFactory = std::make_shared<KQBoardElementFactory>(Setup.get());
}

// GetNumberOfLayers depends on this list: it returns 8 for the nine layers here, and has to change
// with them.
void KQBoardFactory::AddLayers(IBoardCreatorAccess& layout) {
  layout.AddLayer<OffBoardLayer>();
  layout.AddLayer<GridLayer>();
  layout.AddLayer<GeneratorLayer>();
  layout.AddLayer<LayoutEditLayer>();
  layout.AddLayer<UnderlayLayer>();
  layout.AddLayer<DynamicHintsLayer>();
  layout.AddLayer<MainLayer>();
  layout.AddLayer<OverlayLayer>();
  layout.AddLayer<AboveBoardLayer>();
}

std::shared_ptr<MatchThreeSquareLayout> KQBoardFactory::MakeBaseBoardLayoutWithoutInstance(Point size) {
  auto layout = std::make_shared<MatchThreeSquareLayout>(size);
  AddLayers(*layout);
  return layout;
}

// Unlike the static variant, this layout also knows the factories, which the default board needs
// to make its elements.
std::shared_ptr<BoardLayout> KQBoardFactory::MakeBaseBoardLayout(Point size) const {
  auto layout = MakeBaseBoardLayoutWithoutInstance(size);
  layout->AddFactories(*this);
  return layout;
}

std::shared_ptr<ElementGenerationRules> KQBoardFactory::MakeDefaultGenerationOptions(
    BoardLayout& layout) const {
  auto rules = std::make_shared<ElementGenerationRules>();
  for (const CellElementPtr& tile : ElementFactory->GetAllElementsWithPrefixElementId("element_cell_tile")) {
    rules->Add({layout.MakeFromSet(ElementSet(*tile)), 0});
  }
  return rules;
}

std::shared_ptr<BoardProfile> KQBoardFactory::MakeDefaultBoardProfileWithoutInstance(
    std::shared_ptr<const KQSessionSetup> setup) {
  return KQBoardFactory(std::move(setup)).MakeDefaultBoardProfile(GetDefaultSize(), DefaultType::Filled);
}

std::shared_ptr<BoardProfile> KQBoardFactory::MakeDefaultBoardProfile(Point size, DefaultType type) const {
  const std::shared_ptr<BoardLayout> layout = MakeBaseBoardLayout(size);
  const std::shared_ptr<Grid> grid = layout->MakeAGrid();
  const BoardElementAccessor& registry = layout->BoardElementAccess;
  const bool isGathering = Setup && Setup->Id == GatherModeSessionProfile::SessionId;
  const std::shared_ptr<GeneratorController> controller =
      isGathering ? registry.Make<GatherGeneratorController>() : registry.Make<GeneratorController>();
  if (controller) {
    controller->MakeDefault();
    controller->Weights = *MakeDefaultGenerationOptions(*layout);
    layout->AddBoardElement(controller);
  }
  if (type != DefaultType::Empty) {
    // The cells have to exist before the next step, which fills them and looks for edges among
    // them.
    for (const CellPosition position : grid->Map) layout->AddEmptyCellAtPosition(position);
  }
  if (type == DefaultType::Filled) {
    for (Cell* cell : layout->GetAllCells()) cell->AddElement(layout->Make<RandomPhysicalElementGenerator>());
    AddGeneratorsToDefaultBoard(*layout, *grid);
  }
  return layout->ExportProfile();
}

// Checks each cell for sides that lead out of the grid: all match directions if pushing is
// enabled, otherwise just the top ones. A cell with several open sides still gets a single
// generator, and one with none is skipped. In a full grid of nine columns and eight rows, checking
// only straight up gives nine generators, one for each cell of the top row.
void KQBoardFactory::AddGeneratorsToDefaultBoard(BoardLayout& layout, const Grid& grid) const {
  const std::vector<int>& sides =
      Setup && Setup->IsPushEnabled ? layout.GetAllMatchDirections() : layout.GetTopDirections();
  for (Cell* cell : layout.GetAllCells()) {
    std::vector<int> open;
    for (const int side : sides) {
      if (!grid.HasPosition(layout.Neighbor(cell->GetPosition(), side))) open.push_back(side);
    }
    if (open.empty()) continue;
    const CellElementPtr generator = layout.Make("element_cell_cascade-generator");
    // Only the pushing kind of generator is told its open sides; others are added as they are.
    if (auto* push = As<PushCascadingElementGenerator>(generator.get()))
      push->AllowedGravityDirections = open;
    cell->AddElement(generator);
  }
}
