#pragma once

#include "level/match3/elements/LayeredElement.h"

/// Lies on the board and neither falls nor matches.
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

/// Lies over a piece, holds it fast and shields it.
class EncaseObstacle : public LayeredElement {
 public:
  CELL_ELEMENT(EncaseObstacle, LayeredElement)
  EncaseObstacle();
  void LoadAllData() override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
};

/// Lies under the pieces and is collected by matches above it.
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
