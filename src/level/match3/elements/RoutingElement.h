#pragma once

#include "framework/values/Point.h"
#include "level/engine/board/ElementVariantConfiguration.h"
#include "level/match3/elements/MatchThreeElement.h"

/// Reserves a cell for an element that covers several cells, and forwards events to that element.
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

  /// The element that covers this cell.
  std::weak_ptr<CellElement> Head;
};

class PhysicalRoutingElement : public RoutingElement {
 public:
  CELL_ELEMENT(PhysicalRoutingElement, RoutingElement)
  PhysicalRoutingElement() { AppendId("routing-physical"); }
};

/// Width and height of an element in cells, to the right and upwards.
class MultiCellConfiguration : public ElementVariantConfiguration {
 public:
  KIND(MultiCellConfiguration, ElementVariantConfiguration)
  explicit MultiCellConfiguration(Point size = {}) : Size(size) {}
  Point Size;
};

/// Lets its element cover several cells. The element itself is in one of them; the others contain routing
/// elements.
class MultiCellExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(MultiCellExtension, CellElementExtension)
  std::unique_ptr<CellElementExtension> Copy() const override;
  void LoadConfig(const ElementConfiguration& config) override;
  void LinkBoard(BoardLayout& board) override;
  void UnLinkBoard(BoardLayout& board) override;
  /// Puts a routing element into the cell, replacing any other element on the layer.
  void RouteOnPosition(BoardLayout& board, CellPosition newPosition);
  Point GetSize() const { return Size; }

  /// Its id selects the kind of the routing elements.
  std::shared_ptr<const RoutingElement> ExampleRoutingElement;
  std::vector<CellElementPtr> TailElements;
  Point Size;
};
