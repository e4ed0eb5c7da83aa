#pragma once

#include "level/match3/elements/LayeredElement.h"

/// Blocks its cell; neither falls nor matches.
class Rock : public LayeredElement {
 public:
  CELL_ELEMENT(Rock, LayeredElement)
  Rock() { AppendId("rock"); }
  void LoadAllData() override;
};

/// A rock that falls and can be swapped.
class MovableRock : public Rock {
 public:
  CELL_ELEMENT(MovableRock, Rock)
  MovableRock();
  void LoadAllData() override;
};

/// Covers a piece, which then can't move or match and is protected from hits.
class EncaseObstacle : public LayeredElement {
 public:
  CELL_ELEMENT(EncaseObstacle, LayeredElement)
  EncaseObstacle();
  void LoadAllData() override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
};

/// Lies under the pieces. Collected by direct hits on its cell.
class UnderlayCollectable : public LayeredElement {
 public:
  CELL_ELEMENT(UnderlayCollectable, LayeredElement)
  UnderlayCollectable();
  void LoadAllData() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override {
    return IsReachedBy(boardEvent, false);
  }
};
