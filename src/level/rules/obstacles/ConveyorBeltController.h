#pragma once

#include <memory>
#include <vector>

#include "level/engine/board/BoardElement.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/session/UpdatePackage.h"

class Cell;
class CellElement;
class ICellRelationships;

class ConveyorBeltControllerProfile : public BoardElementProfile {
 public:
  KIND(ConveyorBeltControllerProfile, BoardElementProfile)
  void Describe(Fields& fields) override;

  std::vector<PositionProfile> BeltPositions;
};

/// An element that a belt moved to another cell.
struct ConveyorMoveItem {
  void Describe(Fields& fields);

  int ElementMovedId = 0;
  PositionProfile LocationMovedFrom;
  PositionProfile LocationMovedTo;
};

class ConveyorMoveUpdatePackage : public UpdatePackage {
 public:
  KIND(ConveyorMoveUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  std::vector<ConveyorMoveItem> ElementsMoved;
};

/// Moves the elements on its sections forwards by one section. Elements that leave the last section return at
/// the first one.
class ConveyorBeltController : public BoardElement {
 public:
  BOARD_ELEMENT(ConveyorBeltController, BoardElement)
  ConveyorBeltController() { AppendId("conveyor-belt-controller"); }
  std::shared_ptr<BoardElement> Copy() const override;
  void ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<BoardElementProfile> MakeProfile() const override;
  std::shared_ptr<BoardElementProfile> ExportProfile() const override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;

  /// Ordered in the direction of movement.
  std::vector<PositionProfile> BeltPositions;

 private:
  using Cells = std::vector<Cell*>;
  /// Empty if the positions don't form a belt.
  Cells FindBelt(const ICellRelationships& board) const;
  static std::vector<CellElement*> FindCarried(const Cell& cell);

  /// Cached on first use.
  std::optional<Cells> _belt;
};
