/*
 * Turns a layout and a profile into the session's board, then describes that board for the view.
 * The steps have an order: Create hands the layout its factories, Load stores the profile, Build
 * fills the layout from it, and a creation package can be made once there is a grid to measure.
 */
#include "level/engine/board/BoardCommunicator.h"

void BoardCreationUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Size", Size);
  fields("PositionMap", PositionMap);
  fields("Cells", Cells);
}

std::shared_ptr<BoardModule> BoardModule::Copy() const {
  std::shared_ptr<BoardModule> copy = Make();
  // The profile isn't carried over, so BuildLayout on the copy throws until LoadProfile is called
  // on it.
  if (_layout) copy->_layout = _layout->Copy();
  return copy;
}

void BoardModule::CreateLayout(std::shared_ptr<BoardLayout> layout, BoardFactory& factory) {
  _layout = std::move(layout);
  _layout->AddFactories(factory);
}

void BoardModule::BuildLayout() {
  if (!_layout || !_boardProfile) throw std::logic_error("a board is built from a layout and a profile");
  _layout->BuildBoard(*_boardProfile);
}

std::shared_ptr<LevelCommunicator> BoardCommunicator::Copy() const {
  std::shared_ptr<LevelCommunicator> copy = LevelCommunicator::Copy();
  // Replaces the module that the constructor made, so that the two sessions don't share a board.
  // The unchecked cast relies on the base Copy returning a BoardCommunicator.
  static_cast<BoardCommunicator&>(*copy).Module = Module->Copy();
  return copy;
}

void BoardCommunicator::Create(std::shared_ptr<BoardLayout> layout, BoardFactory& factory) {
  Module->CreateLayout(std::move(layout), factory);
}

std::shared_ptr<BoardCreationUpdatePackage> BoardCommunicator::MakeBoardCreationPackage(
    std::shared_ptr<BoardCreationUpdatePackage> package) const {
  // A package passed in may have been used before, so its cells and positions are emptied before
  // they are filled.
  if (!package) package = std::make_shared<BoardCreationUpdatePackage>();
  package->Cells.clear();
  for (const Cell* cell : Layout().GetAllCells()) package->Cells.push_back(cell->ExportProfile());
  package->PositionMap.Clear();
  for (const auto& [position, point] : Layout().GetPointMapOfCells()) {
    package->PositionMap.Set(position.ToString(), point);
  }
  package->Size = Layout().GetSizeOfBoard();
  return package;
}
