/*
 * Stores the cells of a board by position and answers questions about neighbours, directions and
 * lines between them. The map of cells owns them; the list of all cells, the lookup table and the
 * cached listeners hold raw pointers derived from it, so a change to the map must be followed by
 * CellsChanged. Directions are indexes into the steps that the subclass supplies, which keeps the
 * searches independent of the board's shape. The layout also makes elements through its factory,
 * giving each an id and, once the board is built, a link to it.
 */
#include "level/engine/board/BoardLayout.h"

#include <algorithm>

#include "level/engine/board/BoardFactory.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/CellElementFactory.h"
#include "level/engine/session/LevelSessionRandomManager.h"

// The number of steps sets the valid directions: six steps give 0 to 5.
BoardLayout::BoardLayout(Point size, std::span<const CellPosition> steps)
    : MaxGridSize(size), Layers(std::make_shared<Cell::Layers>()), _steps(steps) {
  for (int direction = 0; direction <= GetLastValidDirection(); ++direction)
    _allDirections.push_back(direction);
}

BoardLayout::~BoardLayout() = default;

// The index of the matching offset is the direction. If steps[1] is (0, 1), going from (2, 2) to
// (2, 3) gives 1. Equal or distant positions match no single step and give -1.
int BoardLayout::DirectionTo(CellPosition from, CellPosition to) const {
  const auto step = std::find(_steps.begin(), _steps.end(), to - from);
  return step == _steps.end() ? -1 : static_cast<int>(step - _steps.begin());
}

void BoardLayout::AddFactories(const BoardFactory& factory) {
  Factory = factory.ElementFactory;
  BoardElementAccess.AddFactory(factory.ElementBoardFactory);
}

void BoardLayout::AddLayer(std::shared_ptr<BoardLayer> layer) {
  // The size before the insertion is the index of the new layer, so the first gets 0 and the third
  // gets 2.
  layer->Order = static_cast<int>(Layers->size());
  Layers->push_back(std::move(layer));
}

// Loads in three stages: grid and board elements, then the cells with their contents, then the
// links. Elements can depend on neighbours and board elements, so linking has to wait until
// everything is in place.
void BoardLayout::BuildBoard(const BoardProfile& profile) {
  LoadGrid(profile);
  BoardElementAccess.Build(profile, *this);
  _cells.Clear();
  // Drops the raw pointers to the cells just destroyed. Until the call after the loop the lookup
  // table stays empty, so a position lookup during import finds no cell.
  CellsChanged();
  for (const auto& stored : profile.Cells) {
    if (!stored || !stored->Position) throw std::invalid_argument("a cell of the level has no position");
    const CellPosition position = MakePosition(stored->Position->A, stored->Position->B);
    auto cell = std::make_shared<Cell>(position, Layers);
    // Filed before its contents are imported, so that a second cell at the same position throws
    // before any of its elements are made.
    FileCell(position, cell);
    cell->ImportProfile(*stored, *this);
  }
  CellsChanged();
  for (Cell* cell : _allCells) {
    for (CellElement* element : cell->GetElements()) {
      element->BoardLinker = this;
      element->Link();
    }
  }
  // During the first build, SetupElement leaves BoardLinker unset and the loop above supplies it.
  // From here on, new elements get it at once.
  _hasLinkedBoard = true;
}

void BoardLayout::SetupElement(CellElement& element) {
  // Ids start at 1 and keep rising when the board is rebuilt.
  element.UniqueId = ++_elementIdCounter;
  if (_hasLinkedBoard) element.BoardLinker = this;
  element.Link();
}

std::shared_ptr<BoardProfile> BoardLayout::MakeProfile() const {
  return std::make_shared<BoardProfile>();
}

// Writes the cells and board elements only. Grid and size aren't added here.
std::shared_ptr<BoardProfile> BoardLayout::ExportProfile() const {
  std::shared_ptr<BoardProfile> profile = MakeProfile();
  for (const Cell* cell : _allCells) profile->Cells.push_back(cell->ExportProfile());
  profile->BoardElements = BoardElementAccess.Export();
  return profile;
}

// Throws if the position is taken. The reference lasts until the cell is removed or the board is
// rebuilt.
Cell& BoardLayout::AddEmptyCellAtPosition(CellPosition position) {
  auto cell = std::make_shared<Cell>(position, Layers);
  FileCell(position, cell);
  CellsChanged();
  return *cell;
}

void BoardLayout::RemoveCellAtPosition(CellPosition position) {
  // The derived tables are rebuilt only if a cell was really there.
  if (_cells.Remove(position)) CellsChanged();
}

void BoardLayout::AddBoardElement(std::shared_ptr<BoardElement> element) {
  BoardElementAccess.AddBoardElement(std::move(element));
}

const BoardElementMap& BoardLayout::GetBoardElements() const {
  return BoardElementAccess.BoardElements;
}

CellElementPtr BoardLayout::Make(const CellElementProfile& profile) {
  CellElementPtr element = Make(profile.ClassId);
  if (!element) return nullptr;
  // Done before the import, so that the element already has its id while it reads its profile.
  SetupElement(*element);
  element->ImportProfile(profile, *this);
  return element;
}

CellElementPtr BoardLayout::Make(const CellElement& example) {
  CellElementPtr element = Factory->Make(example);
  SetupElement(*element);
  return element;
}

CellElementPtr BoardLayout::Make(const std::string& classId) {
  CellElementPtr element = Factory->Make(classId);
  if (element) SetupElement(*element);
  return element;
}

CellElementPtr BoardLayout::MakeOfKind(const Kind& kind) {
  CellElementPtr element = Factory->MakeOfKind(kind);
  if (element) SetupElement(*element);
  return element;
}

CellElementPtr BoardLayout::MakeFromSet(const ElementSet& set) {
  CellElementPtr element = Factory->MakeFromSet(set);
  if (element) SetupElement(*element);
  return element;
}

const std::vector<Cell*>& BoardLayout::GetListeningCells() const {
  // An empty _listedAtChange differs from every count, so the list is also refilled after
  // CellsChanged. A refill alters the vector that callers hold by reference.
  if (_listedAtChange != Layers->ListenerChanges) {
    _listeningCells.clear();
    std::ranges::copy_if(_allCells, std::back_inserter(_listeningCells), &Cell::ListensToBoardEvents);
    _listedAtChange = Layers->ListenerChanges;
  }
  return _listeningCells;
}

Point BoardLayout::GetPointOfPosition(CellPosition position) const {
  return Positioning->PositionToPixel(position);
}

OrderedMap<CellPosition, Point> BoardLayout::GetPointMapOfCells() const {
  OrderedMap<CellPosition, Point> points;
  for (const Cell* cell : _allCells) points.Set(cell->GetPosition(), GetPointOfPosition(cell->GetPosition()));
  return points;
}

int BoardLayout::GetDistanceBetweenPositions(std::optional<CellPosition> a,
                                             std::optional<CellPosition> b) const {
  // A missing position gives 0, the same as two equal positions.
  return a && b ? Distance(*a, *b) : 0;
}

float BoardLayout::GetDistanceBetweenCells(const Cell& startingCell, const Cell& endingCell) const {
  return static_cast<float>(Point::Distance(GetPointOfPosition(startingCell.GetPosition()),
                                            GetPointOfPosition(endingCell.GetPosition())));
}

std::vector<Cell*> BoardLayout::GetAllNeighbors(const Cell& cell) const {
  return GetAllNeighborsFromDirectionSet(cell, _allDirections);
}

Cell* BoardLayout::GetRandomNeighborFromDirectionSet(const Cell& cell,
                                                     const std::vector<int>& directions) const {
  const std::vector<Cell*> neighbors = GetAllNeighborsFromDirectionSet(cell, directions);
  // Returns before drawing a random number, as there is no index to choose from. The upper bound
  // passed below is exclusive.
  if (neighbors.empty()) return nullptr;
  return neighbors[LevelSessionRandomManager::RandNumber(0, static_cast<int>(neighbors.size()))];
}

std::vector<Cell*> BoardLayout::GetAllNeighborsFromDirectionSet(const Cell& cell,
                                                                const std::vector<int>& directions) const {
  std::vector<Cell*> neighbors;
  neighbors.reserve(directions.size());
  for (int direction : directions) {
    // Missing neighbours are left out, so an index in the result isn't a direction. For directions
    // {0, 1, 2} with no cell in direction 1, the second entry is the cell in direction 2.
    if (Cell* neighbor = GetNeighborFromDirection(cell, direction)) neighbors.push_back(neighbor);
  }
  return neighbors;
}

std::vector<Cell*> BoardLayout::GetAllNeighborsRandomizedFromDirectionSet(
    const Cell& cell, const std::vector<int>& directions) const {
  std::vector<Cell*> neighbors = GetAllNeighborsFromDirectionSet(cell, directions);
  LevelSessionRandomManager::Shuffle(neighbors);
  return neighbors;
}

CellPosition BoardLayout::GetNeighboringPositionFromDirection(CellPosition position, int direction) const {
  return Neighbor(position, direction);
}

CellPosition BoardLayout::GetNeighboringPositionFromDirectionWithDepth(CellPosition position, int direction,
                                                                       int depth) const {
  // The edge of the board isn't checked, so the result may lie outside it. A depth of 0 or less
  // returns the starting position.
  for (int step = 0; step < depth; ++step) position = Neighbor(position, direction);
  return position;
}

std::vector<CellPosition> BoardLayout::GetAllNeighboringPositionsFromDirectionSet(
    CellPosition position, const std::vector<int>& directions) const {
  std::vector<CellPosition> positions;
  positions.reserve(directions.size());
  for (int direction : directions) positions.push_back(Neighbor(position, direction));
  return positions;
}

bool BoardLayout::AreCellsNeighborsInMatchDirections(const Cell& one, const Cell& two) const {
  for (int direction : GetAllMatchDirections()) {
    // Compares addresses, so both cells must belong to this board; a copy of a cell doesn't count
    // as a neighbour.
    if (GetNeighborFromDirection(one, direction) == &two) return true;
  }
  return false;
}

int BoardLayout::GetDirectionOfNeighbor(const Cell& lookPoint, const Cell& neighbor) const {
  return DirectionTo(lookPoint.GetPosition(), neighbor.GetPosition());
}

// Tries a single step first, then follows a straight line in each direction in turn. Gives -1 if
// no line from the first cell meets the second.
int BoardLayout::GetDirectionBetweenTwoNonAdjacentCells(const Cell& lookPoint, const Cell& next) const {
  const int neighboring = GetDirectionOfNeighbor(lookPoint, next);
  if (neighboring != -1) return neighboring;
  for (int direction : _allDirections) {
    if (FindDirectionBetweenPositions(lookPoint.GetPosition(), next.GetPosition(), direction) != -1)
      return direction;
  }
  return -1;
}

int BoardLayout::FindDirectionBetweenPositions(CellPosition look, CellPosition next, int direction) const {
  // A is limited by the height and B by the width. The check comes before the step and includes
  // the limit, so with a height of 7 a line at A = 7 still tests A = 8 before it stops. Gaps
  // between cells don't end the line, and a step must be non-zero for the loop to finish.
  while (look.A >= 0 && look.A <= MaxGridSize.Y && look.B >= 0 && look.B <= MaxGridSize.X) {
    look = Neighbor(look, direction);
    if (look == next) return direction;
  }
  return -1;
}

std::vector<Cell*> BoardLayout::GetAllHitCellsInDirection(const Cell& cell, int direction,
                                                          bool includeNull) const {
  // A depth of -1 means no limit: the line runs until it leaves the grid.
  return GetAllHitCellsInDirectionWithDepth(cell, direction, -1, includeNull);
}

std::vector<Cell*> BoardLayout::GetAllHitCellsInDirectionWithDepth(const Cell& cell, int direction, int depth,
                                                                   bool includeNull) const {
  std::vector<Cell*> cells;
  CellPosition position = cell.GetPosition();
  // Counting up from 0 never meets a depth of -1, so the break below ends that case. Otherwise
  // exactly `depth` positions are tested, even beyond the grid.
  for (int step = 0; step != depth; ++step) {
    position = Neighbor(position, direction);
    Cell* hit = CellAt(position);
    // Comes before the grid check, so with includeNull an unlimited line also records the first
    // position off the grid. Three empty grid positions ahead give four nulls.
    if (hit || includeNull) cells.push_back(hit);
    if (depth < 0 && !Grid->HasPosition(position)) break;
  }
  return cells;
}

std::vector<int> BoardLayout::GetNeighboringDirections(int direction) const {
  const int last = GetLastValidDirection();
  // Wraps around at both ends: with six directions, 0 gives {5, 1} and 5 gives {4, 0}.
  return {direction == 0 ? last : direction - 1, direction == last ? 0 : direction + 1};
}

// Each set pairs two opposite directions. A direction in no pair gives 0, which is itself a valid
// direction.
int BoardLayout::GetOpposingDirection(int direction) const {
  for (const ParallelDirectionSet& set : GetParallelSectionedMatchDirections()) {
    if (direction == set.H) return set.K;
    if (direction == set.K) return set.H;
  }
  return 0;
}

// Meant for a layout without cells, since a position already in use throws. Board elements,
// factory and id counter aren't copied. Because the layers are shared, a layer added to one layout
// appears in the other.
void BoardLayout::CopyCellsOf(const BoardLayout& other) {
  MaxGridSize = other.MaxGridSize;
  Layers = other.Layers;
  Grid = other.Grid;
  Positioning = other.Positioning;
  for (const Cell* cell : other._allCells) FileCell(cell->GetPosition(), cell->Copy());
  CellsChanged();
}

// Changes only the map. The caller must run CellsChanged afterwards, once for a whole batch,
// before the cell can be looked up.
void BoardLayout::FileCell(CellPosition position, std::shared_ptr<Cell> cell) {
  if (!_cells.Add(position, std::move(cell))) {
    throw std::invalid_argument("the board has two cells at " + position.ToString());
  }
}

void BoardLayout::CellsChanged() {
  // Limits the size of the lookup table. Larger than any board.
  constexpr int64_t widestSpan = 256;
  _allCells.clear();
  _listedAtChange.reset();
  _cellTable.clear();
  // With zero spans CellAt returns null for every position, so the emptied table isn't read on an
  // empty board or after the throw below.
  _spanA = _spanB = 0;
  if (_cells.empty()) return;
  // Starts from a real cell rather than from zero, so that the table covers only the occupied
  // range, including negative positions.
  _lowest = _cells.begin()->first;
  CellPosition highest = _lowest;
  for (const auto& [position, cell] : _cells) {
    _lowest = {std::min(_lowest.A, position.A), std::min(_lowest.B, position.B)};
    highest = {std::max(highest.A, position.A), std::max(highest.B, position.B)};
  }
  // Computed in 64 bits, because the difference between extreme coordinates would overflow an int
  // before the limit could reject it.
  const int64_t spanA = int64_t{highest.A} - _lowest.A + 1;
  const int64_t spanB = int64_t{highest.B} - _lowest.B + 1;
  if (spanA > widestSpan || spanB > widestSpan)
    throw std::invalid_argument("a cell of the level lies far off the board");
  _spanA = static_cast<uint32_t>(spanA);
  _spanB = static_cast<uint32_t>(spanB);
  // One slot for each position in the bounding box, row by row. Cells from (2, -1) to (4, 3) give
  // spans 3 and 5, so 15 slots, and (3, 0) is at 1 * 5 + 1 = 6. In CellAt, a position below the
  // lowest wraps to a large unsigned number and fails the span check.
  _cellTable.assign(_spanA * _spanB, nullptr);
  for (const auto& [position, cell] : _cells) {
    // The order of the map becomes the order of GetAllCells, and so of exported and listening
    // cells.
    _allCells.push_back(cell.get());
    _cellTable[static_cast<size_t>(position.A - _lowest.A) * _spanB +
               static_cast<size_t>(position.B - _lowest.B)] = cell.get();
  }
}
