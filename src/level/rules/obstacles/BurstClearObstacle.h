#pragma once

#include "level/match3/elements/LayeredElement.h"

/// Explodes when a hit removes it, and then hits its own cell and all surrounding ones.
class BurstClearObstacle : public LayeredElement {
 public:
  CELL_ELEMENT(BurstClearObstacle, LayeredElement)
  BurstClearObstacle() { AppendId("mochi-bomb"); }
  void LoadAllData() override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;

 private:
  void Burst(Cell& cell, const std::string& parentId, LevelCommunicationAccessor& comm, LevelSequence& seq);
};
