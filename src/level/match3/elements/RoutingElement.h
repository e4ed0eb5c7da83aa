#pragma once

#include "framework/values/Point.h"
#include "level/engine/board/ElementVariantConfiguration.h"
#include "level/match3/elements/MatchThreeElement.h"

/// Fills a cell for an element that covers several, and passes what happens here on to it.
class RoutingElement : public MatchThreeElement {
 public:
  CELL_ELEMENT(RoutingElement, MatchThreeElement)
  std::shared_ptr<CellElement> Copy() const override;
  void LoadAllData() override {}
  void Unlink() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;

  /// The element that this one belongs to.
  std::weak_ptr<CellElement> Head;
};

class PhysicalRoutingElement : public RoutingElement {
 public:
  CELL_ELEMENT(PhysicalRoutingElement, RoutingElement)
  PhysicalRoutingElement() { AppendId("routing-physical"); }
};

/// How many cells an element covers, to the right and upwards.
class MultiCellConfiguration : public ElementVariantConfiguration {
 public:
  KIND(MultiCellConfiguration, ElementVariantConfiguration)
  explicit MultiCellConfiguration(Point size = {}) : Size(size) {}
  Point Size;
};

/// Makes its element the head of several cells: on a board, the others hold routing elements.
class MultiCellExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(MultiCellExtension, CellElementExtension)
  std::unique_ptr<CellElementExtension> Copy() const override;
  void LoadConfig(const ElementConfiguration& config) override;
  void LinkBoard(BoardLayout& board) override;
  void UnLinkBoard(BoardLayout& board) override;
  /// Has the cell there route to the head; what else lies on the head's layer goes.
  void RouteOnPosition(BoardLayout& board, CellPosition newPosition);
  Point GetSize() const { return Size; }

  /// Tells which kind of element fills the other cells.
  std::shared_ptr<const RoutingElement> ExampleRoutingElement;
  std::vector<CellElementPtr> TailElements;
  Point Size;
};
