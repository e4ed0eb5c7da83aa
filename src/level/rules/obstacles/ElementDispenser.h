#pragma once

#include "level/match3/elements/MatchThreeElement.h"
#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/hits/ElementFormation.h"
#include "level/match3/powerups/LaunchEvent.h"

/// A dispensed element appears in a free cell.
class DispenserMovingFormElementUpdate : public FormElementUpdatePackage {
 public:
  KIND(DispenserMovingFormElementUpdate, FormElementUpdatePackage)
  void Describe(Fields& fields) override;

  /// Position of the dispenser.
  std::optional<PositionProfile> StartingPosition;
};

/// A dispensed element replaces a piece.
class DispenserMovingTransformUpdate : public TransformElementUpdatePackage {
 public:
  KIND(DispenserMovingTransformUpdate, TransformElementUpdatePackage)
  using TransformElementUpdatePackage::TransformElementUpdatePackage;
  void Describe(Fields& fields) override;

  std::optional<PositionProfile> StartingPosition;
  std::optional<PositionProfile> EndingPosition;
};

/// Counts hits. When full, it dispenses new elements onto the board, together with all other full dispensers.
/// It is then locked until the end of the turn.
class ElementDispenser : public MatchThreeElement, public ILaunchable {
 public:
  KIND(ElementDispenser, MatchThreeElement)
  ElementDispenser() { AppendId("dispenser"); }
  void LoadAllData() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;

  /// May return null to dispense nothing.
  virtual CellElementPtr MakeElementToDispense(IElementCreator& creator) const = 0;
  virtual int GetNumberOfHitsForRelease() const = 0;
  virtual int GetNumberOfElementsToDispenseOnEvent() const = 0;
  /// Unique id of the placement rules for dispensed elements.
  static const std::string& BoardElementLink();

 private:
  bool IsFull() const;
  void SetLayers(int amount);
  void PrepareToDispense(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm);
  /// Removes the used cells from the candidates.
  void Dispense(BoardLayout& board, std::vector<Cell*>& candidates, LevelSequence& seq);
  /// Returns the package for the new element, or null if the cell doesn't accept it.
  std::shared_ptr<UpdatePackage> PlaceOnCell(const CellElementPtr& element, Cell& cell,
                                             const BoardLayout& board) const;
  void LockLayers(bool isLocked, const BoardEvent& boardEvent, LevelSequence& seq) const;

  bool _didDispense = false;
  /// The event that triggered the dispensing. Reset to null at the end of the turn.
  std::shared_ptr<BoardEvent> _originDispense;
};
