#pragma once

#include "level/match3/elements/LayeredElement.h"

/// Holds a piece in its place until it is hit. The piece can still be matched, and stays.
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
