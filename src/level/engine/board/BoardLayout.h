#pragma once

#include <memory>
#include <span>
#include <stdexcept>
#include <vector>

#include "level/engine/board/BoardElement.h"
#include "level/engine/board/Cell.h"
#include "level/engine/board/Grid.h"
#include "level/engine/board/ICellRelationships.h"
#include "level/engine/board/IElementCreator.h"

class BoardFactory;
class BoardProfile;
class CellElementFactory;

/// Lets a game add its layers to a board, from bottom to top.
class IBoardCreatorAccess {
 public:
  virtual ~IBoardCreatorAccess() = default;
  virtual void AddLayer(std::shared_ptr<BoardLayer> layer) = 0;
  template <class Layer>
  void AddLayer() {
    AddLayer(std::make_shared<Layer>());
  }
};

/// The board of a level: cells by position, layers, the grid and the board elements. Also creates elements
/// for this board. Subclasses define the shape: neighbours, directions, grid.
class BoardLayout : public ICellRelationships, public IElementCreator, public IBoardCreatorAccess {
 public:
  KIND_ROOT(BoardLayout)
  /// steps[d] is the offset of one step in direction d. Not copied: must outlive the layout.
  BoardLayout(Point size, std::span<const CellPosition> steps);
  ~BoardLayout() override;

  // Implemented by the subclasses for each shape.
  virtual std::shared_ptr<BoardLayout> Make() const = 0;
  virtual std::shared_ptr<::Grid> MakeAGrid() const = 0;
  virtual void LoadGrid(const BoardProfile& profile) = 0;
  virtual const std::vector<ParallelDirectionSet>& GetClockwiseMovementDirections() const = 0;
  virtual std::shared_ptr<BoardLayout> Copy() const = 0;
  virtual int Distance(CellPosition a, CellPosition b) const = 0;

  int GetLastValidDirection() const { return static_cast<int>(_steps.size()) - 1; }
  /// The position one step away, which may be outside the board.
  CellPosition Neighbor(CellPosition position, int direction) const { return position + Step(direction); }
  /// Returns the direction from one position to an adjacent one, or -1 if they aren't adjacent.
  int DirectionTo(CellPosition from, CellPosition to) const;

  void AddFactories(const BoardFactory& factory);
  using IBoardCreatorAccess::AddLayer;
  void AddLayer(std::shared_ptr<BoardLayer> layer) override;
  /// Replaces the grid, board elements and cells. Earlier cells are destroyed.
  virtual void BuildBoard(const BoardProfile& profile);
  /// Assigns a unique id. Once `BuildBoard` has run, also links the element to the board.
  void SetupElement(CellElement& element);
  virtual std::shared_ptr<BoardProfile> MakeProfile() const;
  virtual std::shared_ptr<BoardProfile> ExportProfile() const;
  Cell& AddEmptyCellAtPosition(CellPosition position);
  void RemoveCellAtPosition(CellPosition position);
  void AddBoardElement(std::shared_ptr<BoardElement> element);
  const OrderedMap<std::string, std::shared_ptr<BoardElement>>& GetBoardElements() const;

  std::shared_ptr<CellElement> Make(const CellElementProfile& profile) override;
  std::shared_ptr<CellElement> Make(const CellElement& example) override;
  std::shared_ptr<CellElement> Make(const std::string& classId) override;
  std::shared_ptr<CellElement> MakeOfKind(const Kind& kind) override;
  std::shared_ptr<CellElement> MakeFromSet(const ElementSet& set) override;
  using IElementCreator::Make;

  const std::vector<Cell*>& GetAllCells() const override { return _allCells; }
  /// Cells that listen to board-wide events, in the order of GetAllCells. Cached.
  const std::vector<Cell*>& GetListeningCells() const;
  const std::vector<std::shared_ptr<BoardLayer>>& GetAllLayers() const override { return *Layers; }
  Point GetPointOfPosition(CellPosition position) const override;
  OrderedMap<CellPosition, Point> GetPointMapOfCells() const override;
  int GetDistanceBetweenPositions(std::optional<CellPosition> a,
                                  std::optional<CellPosition> b) const override;
  float GetDistanceBetweenCells(const Cell& startingCell, const Cell& endingCell) const override;
  Point GetSizeOfBoard() const override { return Grid->GetSize(); }
  Point GetConstraintsOfBoard() const override { return MaxGridSize; }
  Cell* GetCellForPosition(std::optional<CellPosition> position) const override {
    return position ? CellAt(*position) : nullptr;
  }
  Cell* GetNeighborFromDirection(const Cell& cell, int direction) const override {
    return CellAt(cell.GetPosition() + Step(direction));
  }
  std::vector<Cell*> GetAllNeighbors(const Cell& cell) const override;
  Cell* GetRandomNeighborFromDirectionSet(const Cell& cell,
                                          const std::vector<int>& directions) const override;
  std::vector<Cell*> GetAllNeighborsFromDirectionSet(const Cell& cell,
                                                     const std::vector<int>& directions) const override;
  std::vector<Cell*> GetAllNeighborsRandomizedFromDirectionSet(
      const Cell& cell, const std::vector<int>& directions) const override;
  CellPosition GetNeighboringPositionFromDirection(CellPosition position, int direction) const override;
  CellPosition GetNeighboringPositionFromDirectionWithDepth(CellPosition position, int direction,
                                                            int depth) const override;
  std::vector<CellPosition> GetAllNeighboringPositionsFromDirectionSet(
      CellPosition position, const std::vector<int>& directions) const override;
  bool AreCellsNeighborsInMatchDirections(const Cell& one, const Cell& two) const override;
  int GetDirectionOfNeighbor(const Cell& lookPoint, const Cell& neighbor) const override;
  int GetDirectionBetweenTwoNonAdjacentCells(const Cell& lookPoint, const Cell& next) const override;
  int FindDirectionBetweenPositions(CellPosition look, CellPosition next, int direction) const;
  std::vector<Cell*> GetAllHitCellsInDirection(const Cell& cell, int direction,
                                               bool includeNull) const override;
  std::vector<Cell*> GetAllHitCellsInDirectionWithDepth(const Cell& cell, int direction, int depth,
                                                        bool includeNull) const override;
  const std::vector<int>& GetAllDirections() const override { return _allDirections; }
  std::vector<int> GetNeighboringDirections(int direction) const override;
  int GetOpposingDirection(int direction) const override;

  Point MaxGridSize;
  BoardElementAccessor BoardElementAccess;
  std::shared_ptr<Cell::Layers> Layers;
  std::shared_ptr<CellElementFactory> Factory;
  std::shared_ptr<::Grid> Grid;
  std::shared_ptr<ICellPositioning> Positioning;

 protected:
  /// Copies the other layout's cells and size, and shares its layers and grid.
  void CopyCellsOf(const BoardLayout& other);

 private:
  CellPosition Step(int direction) const {
    if (static_cast<size_t>(direction) >= _steps.size())
      throw std::out_of_range("no such direction on this board");
    return _steps[static_cast<size_t>(direction)];
  }
  Cell* CellAt(CellPosition position) const {
    const uint32_t a = static_cast<uint32_t>(position.A) - static_cast<uint32_t>(_lowest.A);
    const uint32_t b = static_cast<uint32_t>(position.B) - static_cast<uint32_t>(_lowest.B);
    return a < _spanA && b < _spanB ? _cellTable[a * _spanB + b] : nullptr;
  }
  void FileCell(CellPosition position, std::shared_ptr<Cell> cell);
  void CellsChanged();

  std::span<const CellPosition> _steps;
  std::vector<int> _allDirections;
  OrderedMap<CellPosition, std::shared_ptr<Cell>> _cells;
  std::vector<Cell*> _allCells;
  mutable std::vector<Cell*> _listeningCells;
  /// Layers->ListenerChanges when _listeningCells was cached. Empty if the cache is invalid.
  mutable std::optional<int> _listedAtChange;
  /// Lookup table of the cells by position; null where there is no cell.
  std::vector<Cell*> _cellTable;
  CellPosition _lowest;
  uint32_t _spanA = 0;
  uint32_t _spanB = 0;
  bool _hasLinkedBoard = false;
  int _elementIdCounter = 0;
};
