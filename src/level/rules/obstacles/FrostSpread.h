#pragma once

#include "level/match3/elements/MatchThreeElement.h"

class FrostController;

/// Blocks the piece and the obstacles below it until the frost is hit. Adjacent frost is shown as one zone.
class FrostSpread : public MatchThreeElement {
 public:
  CELL_ELEMENT(FrostSpread, MatchThreeElement)
  FrostSpread();
  std::shared_ptr<CellElement> Copy() const override;
  void LoadAllData() override;
  /// Finds the board's controller, or adds one.
  void Link() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;

  /// Returns the directions without adjacent frost.
  std::vector<int> CalculateBorders(const ICellRelationships& board);

  std::weak_ptr<FrostController> Controller;

 private:
  void DisplayZone(const ICellRelationships& board, LevelSequence& seq);

  bool _isFirstUpdate = true;
  std::vector<int> _previousBorders;
};

/// Marks a cell that will freeze in the next turn unless the player clears frost.
class FrostHint : public MatchThreeElement {
 public:
  CELL_ELEMENT(FrostHint, MatchThreeElement)
  FrostHint();
  void LoadAllData() override;
  void Remove(const std::string& parentId, LevelSequence& seq);
};
