#pragma once

#include "level/match3/elements/MatchThreeElement.h"
#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/hits/ElementFormation.h"
#include "level/match3/powerups/LaunchEvent.h"

/// A dispenser's element appears in a free cell.
class DispenserMovingFormElementUpdate : public FormElementUpdatePackage {
 public:
  KIND(DispenserMovingFormElementUpdate, FormElementUpdatePackage)
  void Describe(Fields& fields) override;

  /// Of the dispenser.
  std::optional<PositionProfile> StartingPosition;
};

/// It takes the place of a piece.
class DispenserMovingTransformUpdate : public TransformElementUpdatePackage {
 public:
  KIND(DispenserMovingTransformUpdate, TransformElementUpdatePackage)
  using TransformElementUpdatePackage::TransformElementUpdatePackage;
  void Describe(Fields& fields) override;

  std::optional<PositionProfile> StartingPosition;
  std::optional<PositionProfile> EndingPosition;
};

/// Fills with hits; once full it throws new elements onto the board, all ready dispensers together. Then it
/// is locked until the turn ends.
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

  /// May be null: then nothing is dispensed.
  virtual CellElementPtr MakeElementToDispense(IElementCreator& creator) const = 0;
  virtual int GetNumberOfHitsForRelease() const = 0;
  virtual int GetNumberOfElementsToDispenseOnEvent() const = 0;
  /// Id of the placement rules that a level file may give its dispensers.
  static const std::string& BoardElementLink();

 private:
  bool IsFull() const;
  void SetLayers(int amount);
  void PrepareToDispense(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm);
  /// Takes the cells that got an element off the candidates.
  void Dispense(BoardLayout& board, std::vector<Cell*>& candidates, LevelSequence& seq);
  /// The package that tells of it; none when the cell doesn't take the element.
  std::shared_ptr<UpdatePackage> PlaceOnCell(const CellElementPtr& element, Cell& cell,
                                             const BoardLayout& board) const;
  void LockLayers(bool isLocked, const BoardEvent& boardEvent, LevelSequence& seq) const;

  bool _didDispense = false;
  /// What filled it; none while it isn't ready.
  std::shared_ptr<BoardEvent> _originDispense;
};
