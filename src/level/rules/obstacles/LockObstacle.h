#pragma once

#include "level/match3/elements/LayeredElement.h"

/// Prevents a piece from falling and from being swapped until the lock is hit. The piece can still be
/// matched, but the match then hits the lock instead of removing the piece.
class LockObstacle : public LayeredElement {
 public:
  CELL_ELEMENT(LockObstacle, LayeredElement)
  LockObstacle();
  void LoadAllData() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override {
    return IsReachedBy(boardEvent, false);
  }
};
